import { Pressable, ScrollView, StyleSheet, Text } from 'react-native';
import { KeyboardStickyView } from '@/platform/input/keyboard';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import type { WordSuggestion } from '@/utils/codecs/BIP39Utils';

export const suggestionBarHeight = 56;

interface SuggestionBarProps {
  suggestions: WordSuggestion[];
  /** How many letters of the word the user has typed. */
  typedLength: number;
  /** The distance between the bottom of this screen and the bottom of the window. */
  bottomInset: number;
  onPressIn: () => void;
  onChoose: (word: string) => void;
}

/** Suggested completions of the current word, shown above the keyboard. */
export function SuggestionBar({
  suggestions,
  typedLength,
  bottomInset,
  onPressIn,
  onChoose,
}: SuggestionBarProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <KeyboardStickyView offset={{ opened: bottomInset }} style={styles.bar}>
      <ScrollView
        horizontal
        keyboardShouldPersistTaps="always"
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={styles.chips}
      >
        {suggestions.map(({ word }) => (
          <Pressable
            key={word}
            accessibilityRole="button"
            accessibilityLabel={word}
            onPressIn={onPressIn}
            onPress={() => onChoose(word)}
            style={({ pressed }) => [styles.chip, pressed && styles.pressed]}
          >
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.word}>
              <Text style={styles.typed}>{word.slice(0, typedLength)}</Text>
              {word.slice(typedLength)}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </KeyboardStickyView>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    bar: {
      position: 'absolute',
      left: 0,
      right: 0,
      bottom: 0,
      height: suggestionBarHeight,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
      backgroundColor: colors.surfaceElevated,
    },
    chips: { alignItems: 'center', gap: spacing.sm, paddingHorizontal: spacing.md },
    chip: {
      minHeight: 44,
      justifyContent: 'center',
      paddingHorizontal: spacing.md,
      borderRadius: borderRadius.pill,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.6 },
    word: { ...typography.body, color: colors.text },
    typed: { fontWeight: '700', textDecorationLine: 'underline' },
  });
