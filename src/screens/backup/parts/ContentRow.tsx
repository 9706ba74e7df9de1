/*
 * Draws one line of a backup's content, with an icon and label on the left and a number or check
 * mark on the right. The table of account kinds supplies icons and labels for such lines, but the
 * row doesn't read it: the caller passes the values in. The table is constant, so its types and
 * keys are literals that the compiler can check.
 */
import { StyleSheet, Text, View } from 'react-native';

import { Icon, type IconName } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** `summaryKey` is the name of the account type in the summary of a backup. */
export const accountKinds = [
  { type: 'standard', summaryKey: 'standard', icon: 'key-outline', label: 'Standard Accounts' },
  { type: 'watch', summaryKey: 'watch', icon: 'eye-outline', label: 'Watch Accounts' },
  {
    type: 'rekeyed',
    summaryKey: 'rekeyed',
    icon: 'swap-horizontal-outline',
    label: 'Rekeyed Accounts',
  },
  { type: 'ledger', summaryKey: 'ledger', icon: 'hardware-chip-outline', label: 'Ledger Accounts' },
  {
    type: 'remote_signer',
    summaryKey: 'remoteSigner',
    icon: 'qr-code-outline',
    label: 'Air-gapped Accounts',
  },
] as const;

interface ContentRowProps {
  icon: IconName;
  label: string;
  /** If absent, the row shows a check mark. */
  count?: number;
  /**
   * Left out only when undefined. An empty string would still add an empty line of text.
   */
  note?: string;
}

/** One part of a backup's content. */
export function ContentRow({ icon, label, count, note }: ContentRowProps) {
  const styles = useThemedStyles(createStyles);
  const { primary, success } = useThemeColors();
  // The count is compared with undefined, so 0 appears as a number and not as a check mark. The
  // row is a single accessible element, so a screen reader reads its texts together.
  return (
    <View accessible style={styles.row}>
      <Icon name={icon} size={20} color={primary} />
      <View style={styles.texts}>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
          {label}
        </Text>
        {note !== undefined && <Text style={styles.note}>{note}</Text>}
      </View>
      {count === undefined ? (
        <Icon name="checkmark-circle" size={20} color={success} />
      ) : (
        <Text style={styles.count}>{count}</Text>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    texts: { flex: 1 },
    label: { ...typography.body, color: colors.text },
    note: { ...typography.caption, color: colors.textSecondary },
    count: {
      ...typography.body,
      minWidth: 20,
      fontWeight: '600',
      textAlign: 'center',
      color: colors.text,
    },
  });
