import { useState } from 'react';
import { StyleSheet, Text } from 'react-native';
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
        onFocus={() => setIsEditing(true)}
        onBlur={() => setIsEditing(false)}
        inputStyle={styles.note}
      />
      {/* Not longer, as it would push the total off the screen */}
      {isEditing && <Text style={styles.hint}>Everyone can read it on the blockchain.</Text>}
    </FormBlock>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    note: { height: 3 * typography.body.lineHeight, paddingVertical: spacing.sm },
    hint: { ...typography.bodySmall, color: colors.textSecondary },
  });
