/*
 * Draws the restore page and the three modals that lie over it. The hook holds the whole state:
 * its stage decides which modal is open, and the callbacks passed to the button and the modals
 * move that stage on. The usual path is the file picker, the password form, the confirmation and
 * then the progress display. Cancelling the password form or the confirmation drops the file and
 * leads back to the plain page.
 */
import { type NavigationProp, type ParamListBase, useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { Icon } from '@/components/ui/Icon';
import { InputIconButton } from '@/components/ui/inputs/InputIconButton';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { BackupProgressModal } from '@/screens/backup/modals/BackupProgressModal';
import { PasswordInputModal } from '@/screens/backup/modals/PasswordInputModal';
import { RestoreConfirmationModal } from '@/screens/backup/modals/RestoreConfirmationModal';
import { BackupPage } from '@/screens/backup/parts/BackupPage';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { useRestore } from './useRestore';

/**
 * The texts also serve as React keys, so no two steps may be equal. Their numbers come from their
 * position: index 0 is shown as 1.
 */
const steps = [
  'Select your .zunbackup file from your device or cloud storage',
  'Enter the password you used to create the backup',
  'Review and confirm the accounts to be restored',
  'Set up a new PIN for your restored wallet',
];

/** Replaces the whole wallet with the content of a backup file. */
export function RestoreWalletScreen() {
  const navigation = useNavigation<NavigationProp<ParamListBase>>();
  const styles = useThemedStyles(createStyles);
  const { primary, textMuted } = useThemeColors();
  // Here "restore" is an object with the remaining values and callbacks of the hook, not the
  // function that starts the restore.
  const { file, stage, ...restore } = useRestore();

  // The main button is disabled during any stage, so a new file can't be picked in the middle of a
  // restore. The card with the file's name needs a summary, so it appears only after the password
  // was accepted. It stays when a restore fails, because that clears the stage but not the file.
  // Its round button opens the picker again and doesn't clear the choice: if the user leaves the
  // picker without a file, the old one remains.
  return (
    <>
      <BackupPage
        header="Restore from Backup"
        onBack={() => navigation.goBack()}
        icon="cloud-download-outline"
        title="Restore Your Wallet"
        text="Select a Zun Wallet backup file (.zunbackup) to restore your accounts, settings, and preferences. You will need the password you used when creating the backup."
        action={
          <GlassButton
            label="Select Backup File"
            size="lg"
            fullWidth
            disabled={stage !== undefined}
            onPress={restore.selectFile}
          />
        }
      >
        <Note icon="warning" color="error">
          Restoring from a backup will replace ALL existing accounts and settings. Make sure you
          have backed up your current wallet if needed.
        </Note>
        {file?.summary && (
          <GlassCard>
            <View style={styles.row}>
              <Icon name="document-outline" size={24} color={primary} />
              <View style={styles.fill}>
                <Text style={styles.name}>{file.name}</Text>
                <Text style={styles.text}>{file.summary.accountCount} account(s)</Text>
              </View>
              <InputIconButton
                icon="close-circle"
                label="Select another file"
                size={24}
                color={textMuted}
                onPress={restore.selectFile}
              />
            </View>
          </GlassCard>
        )}
        <DetailCard title="How to Restore">
          {steps.map((step, index) => (
            <View key={step} style={styles.row}>
              <View style={styles.mark}>
                <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.number}>
                  {index + 1}
                </Text>
              </View>
              <Text style={[styles.text, styles.fill]}>{step}</Text>
            </View>
          ))}
        </DetailCard>
      </BackupPage>
      <PasswordInputModal
        visible={restore.needsPassword}
        mode="enter"
        isSubmitting={restore.isChecking}
        error={restore.passwordError}
        onCancel={restore.cancel}
        onConfirm={restore.checkPassword}
      />
      <RestoreConfirmationModal
        visible={stage === 'confirmation'}
        backupInfo={file?.summary}
        onCancel={restore.cancel}
        onConfirm={restore.confirm}
      />
      <BackupProgressModal
        visible={stage === 'working'}
        mode="restore"
        progress={restore.progress}
      />
    </>
  );
}

/**
 * Half of it is the radius, so each step number stands in a circle: 28 wide with a radius of 14.
 */
const MARK = 28;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    fill: { flex: 1, minWidth: 0 },
    name: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    mark: {
      width: MARK,
      height: MARK,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: MARK / 2,
      backgroundColor: colors.buttonBackground,
    },
    number: { ...typography.bodySmall, fontWeight: '600', color: colors.buttonText },
  });
