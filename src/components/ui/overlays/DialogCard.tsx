/*
 * Draws a dialog as a card over a backdrop, highlights its default button and keeps the keyboard
 * focus among the buttons. `defaultButton` makes one choice that serves both the highlight and the
 * first focus. The card neither focuses a button when it mounts nor closes itself: its owner calls
 * `focusDefault` through the ref, and reacts to the button passed to `onPress`.
 */
import { useImperativeHandle, useRef, type ComponentRef, type Ref } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import type { Dialog } from '@/platform/dialogs/dialogQueue';
import type { DialogButton } from '@/platform/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** Two buttons are side by side if neither text is longer than this. */
const MAX_SIDE_BY_SIDE_LENGTH = 12;

interface DialogCardProps {
  dialog: Dialog;
  onPress: (button: DialogButton) => void;
  ref?: Ref<{ focusDefault(): void }>;
}

/**
 * The highlighted button, which Enter presses. Destructive buttons and equal choices are never highlighted by
 * default.
 */
function defaultButton(buttons: DialogButton[]): DialogButton | undefined {
  // Cancel buttons count as harmless, so that one can be the default if there is no other choice.
  const harmless = buttons.filter((button) => button.style !== 'destructive');
  const choices = harmless.filter((button) => button.style !== 'cancel');
  // For "Cancel" and a destructive "Delete", `choices` is empty and Cancel is taken. For "Cancel"
  // and "Save", it is Save.
  const [only] = choices.length > 0 ? choices : harmless;
  // An explicit `isPreferred` wins, even on a destructive button. Otherwise two or more choices
  // leave the dialog without a highlight.
  return buttons.find((button) => button.isPreferred) ?? (choices.length > 1 ? undefined : only);
}

export function DialogCard({ dialog, onPress, ref }: DialogCardProps) {
  const styles = useThemedStyles(createStyles);
  const { title, message, buttons } = dialog;
  const preferred = defaultButton(buttons);
  // A button without a text counts as short, which fits the "OK" that it shows.
  const isShort = ({ text = '' }: DialogButton) => text.length <= MAX_SIDE_BY_SIDE_LENGTH;
  // "Cancel" and "Delete", with 6 characters each, share a row. A single text of 13 characters
  // puts the buttons below each other.
  const isSideBySide = buttons.length === 2 && buttons.every(isShort);
  // The buttons' views, at the same indexes as in `buttons`. The ref callbacks below fill it.
  const views = useRef<(ComponentRef<typeof View> | null)[]>([]);
  // `at` also takes -1, which counts from the end: the focus trap before the card uses it to wrap
  // around. Without a view at the index, nothing happens.
  const focus = (index: number) => views.current.at(index)?.focus();
  useImperativeHandle(ref, () => ({
    // `indexOf` compares by identity, which works because the default is an element of this same
    // array. Without a default, the first button gets the focus but no highlight.
    focusDefault: () => focus(preferred ? buttons.indexOf(preferred) : 0),
  }));

  return (
    <View style={styles.overlay}>
      {/* Keeps the focus inside: tabbing past one end of the dialog continues at the other */}
      <View tabIndex={0} onFocus={() => focus(-1)} />
      <View role="alertdialog" aria-label={title} style={styles.card}>
        <ScrollView style={styles.texts} contentContainerStyle={styles.textsContent}>
          <Text role="heading" style={styles.title}>
            {title}
          </Text>
          {message ? <Text style={styles.message}>{message}</Text> : null}
        </ScrollView>
        <View style={[styles.buttons, isSideBySide && styles.sideBySide]}>
          {buttons.map((button, index) => (
            <Pressable
              key={index}
              ref={(view) => {
                // In braces, so that the callback returns nothing: React takes a returned value
                // for a cleanup function.
                views.current[index] = view;
              }}
              role="button"
              onPress={() => onPress(button)}
              style={({ pressed }) => [
                styles.button,
                isSideBySide && styles.half,
                button === preferred && styles.preferred,
                pressed && styles.pressed,
              ]}
            >
              <Text
                style={[
                  styles.label,
                  button === preferred && styles.preferredLabel,
                  button.style === 'destructive' && styles.destructive,
                ]}
              >
                {button.text ?? 'OK'}
              </Text>
            </Pressable>
          ))}
        </View>
      </View>
      <View tabIndex={0} onFocus={() => focus(0)} />
    </View>
  );
}

/**
 * The texts may shrink but not grow. A long message therefore scrolls within the card's maximum
 * height while the buttons stay visible, and a short one leaves no gap. In the label's style list,
 * `destructive` comes last, so its colour also wins on a highlighted button.
 */
const createStyles = ({ colors, spacing, borderRadius, typography, shadows }: Theme) =>
  StyleSheet.create({
    overlay: {
      ...StyleSheet.absoluteFill,
      alignItems: 'center',
      justifyContent: 'center',
      padding: spacing.lg,
      backgroundColor: colors.overlay,
    },
    card: {
      width: '100%',
      maxWidth: 340,
      maxHeight: '90%',
      padding: spacing.lg,
      gap: spacing.lg,
      borderRadius: borderRadius.xl,
      backgroundColor: colors.surfaceElevated,
      boxShadow: `0 16px ${shadows.lg.shadowRadius}px rgba(0, 0, 0, ${shadows.lg.shadowOpacity})`,
    },
    texts: { flexGrow: 0, flexShrink: 1 },
    textsContent: { gap: spacing.sm },
    title: { ...typography.heading3, color: colors.text },
    message: { ...typography.body, color: colors.textSecondary },
    buttons: { gap: spacing.sm },
    sideBySide: { flexDirection: 'row' },
    button: {
      minHeight: 48,
      alignItems: 'center',
      justifyContent: 'center',
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm,
      borderRadius: borderRadius.lg,
      backgroundColor: colors.surfacePressed,
    },
    half: { flex: 1 },
    preferred: { backgroundColor: colors.buttonBackground },
    pressed: { opacity: 0.7 },
    label: { ...typography.body, fontWeight: '600', textAlign: 'center', color: colors.text },
    preferredLabel: { color: colors.buttonText },
    destructive: { color: colors.error },
  });
