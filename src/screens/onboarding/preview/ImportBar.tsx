import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface ImportBarProps {
  /** The name of one such account on the button, as in "Import Account". */
  noun: string;
  selectedCount: number;
  /** Shown when several accounts are selected. */
  hint: string;
  isImporting: boolean;
  importDisabled: boolean;
  onImport: () => void;
  /** Continues without importing more accounts. */
  onContinue?: () => void;
}

/** The import button, which stays visible below a scrolling list of accounts. */
export function ImportBar({
  noun,
  selectedCount,
  hint,
  isImporting,
  importDisabled,
  onImport,
  onContinue,
}: ImportBarProps) {
  const styles = useThemedStyles(createStyles);
  const isSeveral = selectedCount > 1;
  return (
    <BottomBar hint={isSeveral ? `${selectedCount} accounts selected. ${hint}` : undefined}>
      <View style={styles.buttons}>
        {onContinue && (
          <GlassButton
            variant="secondary"
            label="Continue"
            disabled={isImporting}
            onPress={onContinue}
          />
        )}
        <GlassButton
          label={isSeveral ? `Import ${selectedCount} ${noun}s` : `Import ${noun}`}
          loading={isImporting}
          disabled={importDisabled || selectedCount === 0}
          onPress={onImport}
          style={styles.import}
        />
      </View>
    </BottomBar>
  );
}

export function BottomBar({ hint, children }: { hint?: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  return (
    <View style={[styles.bar, { paddingBottom: bottomPadding }]}>
      {hint && <Text style={styles.hint}>{hint}</Text>}
      {children}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    bar: {
      gap: spacing.sm,
      paddingHorizontal: spacing.md,
      paddingTop: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    hint: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
    buttons: { flexDirection: 'row', gap: spacing.sm },
    import: { flex: 1 },
  });
