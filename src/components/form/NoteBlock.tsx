import { StyleSheet } from 'react-native';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { FormBlock } from './FormBlock';

interface NoteBlockProps {
  note: string;
  onChange: (note: string) => void;
  /** A payment link requires this note, so it can't be edited. */
  isFixed: boolean;
  disabled: boolean;
}

export function NoteBlock({ note, onChange, isFixed, disabled }: NoteBlockProps) {
  const styles = useThemedStyles(createStyles);
  const title = `Note (Optional)${isFixed ? ' - Fixed' : ''}`;
  return (
    <FormBlock title={title}>
      <GlassInput
        accessibilityLabel={title}
        placeholder="Add a note..."
        multiline
        numberOfLines={3}
        editable={!disabled && !isFixed}
        value={note}
        onChangeText={onChange}
        inputStyle={styles.note}
      />
    </FormBlock>
  );
}

const createStyles = ({ spacing, typography }: Theme) =>
  StyleSheet.create({
    note: { height: 3 * typography.body.lineHeight, paddingVertical: spacing.sm },
  });
