import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { useEndSpace } from '@/components/shell/useEndSpace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface ImportBarProps {
  /** What one account of these is called, as in "Import Account". */
  noun: string;
  selectedCount: number;
  /** What becomes of several accounts. */
  hint: string;
  isImporting: boolean;
  importDisabled: boolean;
  onImport: () => void;
  /** Leaves without importing more. */
  onContinue?: () => void;
}

/** The import stays in reach below a list of accounts, however long it is. */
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
  const endSpace = useEndSpace();
  return (
    <View style={[styles.bar, { paddingBottom: endSpace }]}>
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
      backgroundColor: colors.background,
    },
    hint: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
    buttons: { flexDirection: 'row', gap: spacing.sm },
    import: { flex: 1 },
  });
