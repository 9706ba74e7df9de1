/*
 * Pairs a multiline address field with a Paste button laid over it. It keeps no state and checks
 * nothing: the parent holds the text, decides whether it is valid and handles both typing and
 * pasting.
 */
import { StyleSheet, View } from 'react-native';

import { GlassButton } from '../../components/GlassButton';
import { GlassInput } from '../../components/GlassInput';
import { monospace } from '../../theme/monospace';
import type { Theme } from '../../theme/theme';
import { useThemeColors, useThemedStyles } from '../../theme/useTheme';

interface AddressInputProps {
  value: string;
  isValid: boolean;
  onChangeText: (text: string) => void;
  /**
   * Passes on the press alone. The parent has to read the clipboard and hand the result back
   * through value.
   */
  onPaste: () => void;
}

/** Takes an address, and shows with its border whether it is one. */
export function AddressInput({ value, isValid, onChangeText, onPaste }: AddressInputProps) {
  const styles = useThemedStyles(createStyles);
  const { success, error } = useThemeColors();
  // An empty field is neither right nor wrong, so it has no coloured border and no error. Any
  // other text is marked at once, so a half-typed address shows as invalid until it is complete.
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
        containerStyle={value !== '' && { borderColor: isValid ? success : error }}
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

/**
 * The top padding keeps the text clear of the label and of the Paste button, which is positioned
 * absolutely and takes no room in the layout.
 */
const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    field: {
      minHeight: 96,
      paddingTop: 40,
      paddingBottom: spacing.sm,
      fontFamily: monospace,
      textAlignVertical: 'top',
    },
    paste: { position: 'absolute', top: 28, right: spacing.sm },
  });
