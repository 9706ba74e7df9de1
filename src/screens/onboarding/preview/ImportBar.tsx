import { StyleSheet, Text } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Footer } from '@/components/shell/Footer';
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
    <Footer
      hasWideEnd
      notice={
        isSeveral && (
          <Text style={styles.hint}>{`${selectedCount} accounts selected. ${hint}`}</Text>
        )
      }
    >
      {onContinue && (
        <GlassButton
          variant="secondary"
          fullWidth
          label="Continue"
          disabled={isImporting}
          onPress={onContinue}
        />
      )}
      <GlassButton
        fullWidth
        label={isSeveral ? `Import ${selectedCount} ${noun}s` : `Import ${noun}`}
        loading={isImporting}
        disabled={importDisabled || selectedCount === 0}
        onPress={onImport}
      />
    </Footer>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    hint: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
  });
