import { type ComponentRef, memo, useState } from 'react';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon } from '@/components/ui/Icon';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import { lastSlot } from './phraseSlots';

interface WordSlotProps {
  slot: number;
  text: string;
  isWrong: boolean;
  fontSize: number;
  attach: (slot: number, field: ComponentRef<typeof TextInput> | null) => void;
  onChange: (slot: number, text: string) => void;
  onFocus: (slot: number) => void;
  onBlur: () => void;
  onSubmit: (slot: number) => void;
}

/** The field for one word of a recovery phrase. It is memoised, so that typing renders only the changed field. */
export const WordSlot = memo(function WordSlot({
  slot,
  text,
  isWrong,
  fontSize,
  attach,
  onChange,
  onFocus,
  onBlur,
  onSubmit,
}: WordSlotProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(false);
  const isValid = BIP39Utils.isValidWord(text);

  return (
    <View
      style={[
        styles.slot,
        isValid && styles.valid,
        isFocused && styles.focused,
        isWrong && styles.invalid,
      ]}
    >
      <Text
        aria-hidden
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[styles.number, isWrong && styles.wrong]}
      >
        {slot + 1}
      </Text>
      <TextInput
        ref={(field) => attach(slot, field)}
        accessibilityLabel={`Word ${slot + 1}`}
        accessibilityHint={isWrong ? 'Not a word of the list' : undefined}
        aria-invalid={isWrong}
        placeholder={`Word ${slot + 1}`}
        placeholderTextColor={colors.placeholder}
        selectionColor={colors.primary}
        autoCapitalize="none"
        autoComplete="off"
        autoCorrect={false}
        spellCheck={false}
        importantForAutofill="no"
        returnKeyType={slot === lastSlot ? 'done' : 'next'}
        submitBehavior="submit"
        value={text}
        onChangeText={(changed) => onChange(slot, changed)}
        onFocus={() => {
          setIsFocused(true);
          onFocus(slot);
        }}
        onBlur={() => {
          setIsFocused(false);
          onBlur();
        }}
        onSubmitEditing={() => onSubmit(slot)}
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[styles.field, { fontSize }, isWrong && styles.wrong]}
      />
      {isValid && <Icon name="checkmark-circle" size={MARK} color={colors.success} />}
      {isWrong && <Icon name="close-circle" size={MARK} color={colors.error} />}
    </View>
  );
});

const MARK = 16;

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    slot: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.xs,
      height: 48,
      paddingHorizontal: spacing.sm,
      borderRadius: borderRadius.md,
      borderWidth: 1,
      borderColor: colors.inputBorder,
      backgroundColor: colors.inputBackground,
    },
    valid: { borderColor: colors.success },
    // Less padding makes up for the thicker border, so that the text doesn't move
    focused: {
      paddingHorizontal: spacing.sm - 1,
      borderWidth: 2,
      borderColor: colors.primary,
    },
    invalid: {
      paddingHorizontal: spacing.sm - 1,
      borderWidth: 2,
      borderColor: colors.error,
      backgroundColor: withAlpha(colors.error, 0.1),
    },
    number: { ...typography.caption, minWidth: 18, textAlign: 'right', color: colors.textMuted },
    field: {
      flex: 1,
      minWidth: 0,
      alignSelf: 'stretch',
      padding: 0,
      color: colors.text,
      outlineWidth: 0,
      outlineStyle: 'solid',
    },
    wrong: { color: colors.error },
  });
