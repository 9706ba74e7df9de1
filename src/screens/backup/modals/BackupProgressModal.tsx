import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import { CardModal } from '@/components/modals/CardModal';
import { Icon } from '@/components/ui/Icon';
import type { BackupProgress } from '@/services/backup/BackupService';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface BackupProgressModalProps {
  visible: boolean;
  progress?: BackupProgress;
  mode: 'backup' | 'restore';
}

const steps = {
  backup: { collecting: 'Collecting data', encrypting: 'Encrypting', saving: 'Saving file' },
  restore: {
    reading: 'Reading file',
    decrypting: 'Decrypting',
    validating: 'Validating',
    clearing: 'Clearing data',
    restoring: 'Restoring',
  },
};

/** Covers the screen while the work runs, and can't be closed. */
export function BackupProgressModal({ visible, progress, mode }: BackupProgressModalProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, warning } = useThemeColors();
  if (!visible) return null;
  const current = Object.keys(steps[mode]).indexOf(progress?.step ?? '');
  return (
    <CardModal title={mode === 'backup' ? 'Creating Backup' : 'Restoring Wallet'}>
      <ActivityIndicator aria-hidden size="large" color={primary} />
      {progress && <LiveText style={styles.message}>{progress.message}</LiveText>}
      {Object.values(steps[mode]).map((label, index) => (
        <Step key={label} label={label} index={index} current={current} />
      ))}
      <View style={[styles.row, styles.footer]}>
        <Icon name="warning-outline" size={18} color={warning} />
        <Text style={styles.hint}>Please do not close the app or navigate away.</Text>
      </View>
    </CardModal>
  );
}

function Step({ label, index, current }: { label: string; index: number; current: number }) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const isDone = index < current;
  const isRunning = index === current;
  const backgroundColor = isDone ? colors.success : isRunning ? colors.primary : colors.unfilled;
  return (
    <View style={styles.row}>
      <View style={[styles.mark, { backgroundColor }]}>
        {isDone && <Icon name="checkmark" size={16} color="white" />}
        {isRunning && <ActivityIndicator aria-hidden size="small" color="white" />}
        {index > current && <Text style={styles.number}>{index + 1}</Text>}
      </View>
      <Text style={[styles.label, isDone && styles.done, isRunning && styles.running]}>
        {label}
      </Text>
    </View>
  );
}

const MARK = 28;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    message: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    mark: {
      width: MARK,
      height: MARK,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: MARK / 2,
    },
    number: { ...typography.caption, color: colors.textSecondary },
    label: { ...typography.body, flex: 1, color: colors.textMuted },
    done: { color: colors.success },
    running: { fontWeight: '700', color: colors.text },
    footer: {
      paddingTop: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    hint: { ...typography.bodySmall, flex: 1, color: colors.textSecondary },
  });
