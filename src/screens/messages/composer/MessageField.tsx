import { type ComponentRef, type Ref, useState } from 'react';
import { StyleSheet, Text, TextInput, type TextInputProps, View } from 'react-native';

import { MAX_MESSAGE_BYTES, MAX_MESSAGE_LENGTH } from '@/services/model/messagingConstants';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface MessageFieldProps extends TextInputProps {
  ref: Ref<ComponentRef<typeof TextInput>>;
  /** The length of the message in bytes. */
  bytes: number;
}

/** A text field that grows up to five lines, and shows the number of bytes when it comes close to the limit. */
export function MessageField({ bytes, ...input }: MessageFieldProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [isFocused, setIsFocused] = useState(false);
  const isOverLimit = bytes > MAX_MESSAGE_BYTES;
  const borderColor = isOverLimit ? colors.error : isFocused ? colors.primary : colors.inputBorder;
  return (
    <View style={[styles.frame, { borderColor }]}>
      <TextInput
        {...input}
        multiline
        maxLength={MAX_MESSAGE_LENGTH + 50}
        accessibilityLabel="Message"
        aria-invalid={isOverLimit}
        placeholderTextColor={colors.placeholder}
        selectionColor={colors.primary}
        onFocus={(event) => {
          setIsFocused(true);
          input.onFocus?.(event);
        }}
        onBlur={() => setIsFocused(false)}
        style={[styles.field, growsInBrowsers]}
      />
      {bytes > MAX_MESSAGE_BYTES - 100 && (
        <Text style={[styles.counter, isOverLimit && { color: colors.error }]}>
          {bytes}/{MAX_MESSAGE_BYTES}
        </Text>
      )}
    </View>
  );
}

/** Only needed in browsers. On phones, multiline fields grow by themselves. */
const growsInBrowsers = { fieldSizing: 'content' } as object;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    frame: {
      flex: 1,
      minHeight: 44,
      marginRight: spacing.xs,
      borderWidth: 1,
      borderRadius: 22,
      backgroundColor: colors.inputBackground,
    },
    // Its padding opens the keyboard, too
    field: {
      maxHeight: 130,
      paddingHorizontal: 14,
      paddingTop: 10, // iOS has a default of its own for multiline fields
      paddingBottom: 10,
      outlineWidth: 0,
      outlineStyle: 'solid',
      fontSize: typography.body.fontSize,
      lineHeight: 22,
      color: colors.text,
    },
    counter: {
      ...typography.caption,
      alignSelf: 'flex-end',
      paddingHorizontal: 14,
      paddingBottom: spacing.sm,
      color: colors.textSecondary,
    },
  });
