import { StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface AddressInputProps {
  value: string;
  isValid: boolean;
  onChangeText: (text: string) => void;
  onPaste: () => void;
}

/** A field for an address. The colour of its border shows whether the address is valid. */
export function AddressInput({ value, isValid, onChangeText, onPaste }: AddressInputProps) {
  const styles = useThemedStyles(createStyles);
  const { success, error } = useThemeColors();
  const isWrong = value !== '' && !isValid;
  return (
    <View>
      <GlassInput
        label="Algorand Address *"
        placeholder="Enter address (58 characters)"
        multiline
        autoCapitalize="none"
        autoCorrect={false}
        spellCheck={false}
        value={value}
        onChangeText={onChangeText}
        error={isWrong}
        errorMessage="Invalid Algorand address"
        borderColor={value === '' ? undefined : isValid ? success : error}
        inputStyle={styles.field}
      />
      <GlassButton
        variant="secondary"
        size="sm"
        icon="clipboard-outline"
        label="Paste"
        onPress={onPaste}
        style={styles.paste}
      />
    </View>
  );
}

/** The height of the label above the field. */
const LABEL_HEIGHT = 22;
const PASTE_BUTTON_WIDTH = 96;

const createStyles = ({ spacing, typography }: Theme) =>
  StyleSheet.create({
    field: {
      ...typography.mono,
      minHeight: 80,
      paddingVertical: spacing.sm,
      marginRight: PASTE_BUTTON_WIDTH,
      fontFamily: monospace,
      textAlignVertical: 'top',
    },
    paste: { position: 'absolute', top: LABEL_HEIGHT + spacing.xs, right: spacing.xs },
  });
