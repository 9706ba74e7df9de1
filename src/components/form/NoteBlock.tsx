import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { FormBlock } from './FormBlock';

const IS_PUBLIC = 'Everyone can read it on the blockchain.';

interface NoteBlockProps {
  note: string;
  onChange: (note: string) => void;
  /** A payment link requires this note, so it can't be edited. */
  isFixed: boolean;
  disabled: boolean;
}

export function NoteBlock({ note, onChange, isFixed, disabled }: NoteBlockProps) {
  const styles = useThemedStyles(createStyles);
  const [isEditing, setIsEditing] = useState(false);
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
        accessibilityHint={isFixed ? undefined : IS_PUBLIC}
        // Not longer than while it is being written, as it moves the total down
        helperText={isEditing ? IS_PUBLIC : undefined}
        onFocus={() => setIsEditing(true)}
        onBlur={() => setIsEditing(false)}
        inputStyle={styles.note}
      />
    </FormBlock>
  );
}

const createStyles = ({ spacing, typography }: Theme) =>
  StyleSheet.create({
    note: { height: 3 * typography.body.lineHeight, paddingVertical: spacing.sm },
  });
