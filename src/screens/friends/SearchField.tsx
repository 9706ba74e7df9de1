/*
 * Lays out a search input with optional content beside it. The text belongs to the parent: changes
 * go out through onChange and come back as the text prop, so the field shows only what the parent
 * accepts.
 */
import { type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';

import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { useFieldWithHint } from '@/components/ui/inputs/useFieldWithHint';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface SearchFieldProps {
  placeholder: string;
  text: string;
  onChange: (text: string) => void;
  onSubmit?: () => void;
  /** Shows a spinner in the field. */
  isBusy?: boolean;
  autoFocus?: boolean;
  /** Shown beside the field. */
  children?: ReactNode;
}

export function SearchField({
  placeholder,
  text,
  onChange,
  onSubmit,
  isBusy,
  autoFocus,
  children,
}: SearchFieldProps) {
  const styles = useThemedStyles(createStyles);
  const field = useFieldWithHint(240);
  // The placeholder is also the accessibility label, so the field keeps a spoken name once typed
  // text covers the hint. Capitals and corrections are off because they would alter names and
  // addresses.
  return (
    <View style={styles.row}>
      <View style={field}>
        <GlassInput
          leftIcon="search"
          placeholder={placeholder}
          accessibilityLabel={placeholder}
          autoCapitalize="none"
          autoCorrect={false}
          autoFocus={autoFocus}
          clearButton
          busyLabel={isBusy ? 'Searching...' : undefined}
          returnKeyType="search"
          value={text}
          onChangeText={onChange}
          onSubmitEditing={onSubmit}
        />
      </View>
      {children}
    </View>
  );
}

/**
 * Wrapping moves the children below the field when the row is too narrow for both.
 */
const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      gap: spacing.sm,
      padding: spacing.md,
      paddingBottom: spacing.sm,
    },
  });
