import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { FadeIn } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AppModal } from './AppModal';

interface CardModalProps {
  title: string;
  text?: string;
  children: ReactNode;
  /** Doesn't scroll with the rest. Only for cards without text fields, as it doesn't avoid the keyboard. */
  footer?: ReactNode;
  /** Called for the system's back button and the Escape key. Without it, neither closes the card. */
  onRequestClose?: () => void;
}

/** A card with a title above the dimmed screen. It avoids the keyboard and scrolls if it is too high. */
export function CardModal(props: CardModalProps) {
  const { title, text, children, footer, onRequestClose } = props;
  const styles = useThemedStyles(createStyles);
  const { top, bottom } = useSafeAreaInsets();
  const content = (
    <View style={styles.content}>
      <View style={styles.texts}>
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        {text !== undefined && <Text style={styles.text}>{text}</Text>}
      </View>
      {children}
    </View>
  );
  return (
    <AppModal transparent statusBarTranslucent onRequestClose={onRequestClose}>
      {footer ? (
        <View style={[styles.overlay, styles.middle]}>
          <EnteringView
            entering={FadeIn.duration(150)}
            accessibilityViewIsModal
            style={[styles.card, styles.limited]}
          >
            <ScrollView showsVerticalScrollIndicator={false}>{content}</ScrollView>
            <View style={styles.footer}>{footer}</View>
          </EnteringView>
        </View>
      ) : (
        <View style={[styles.overlay, { paddingTop: top, paddingBottom: bottom }]}>
          <KeyboardAwareScrollView
            extraScrollHeight={100} // also shows the buttons below the last field
            contentContainerStyle={styles.middle}
          >
            <EnteringView
              entering={FadeIn.duration(150)}
              accessibilityViewIsModal
              style={styles.card}
            >
              {content}
            </EnteringView>
          </KeyboardAwareScrollView>
        </View>
      )}
    </AppModal>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    overlay: { flex: 1, backgroundColor: colors.overlay },
    middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.md },
    card: {
      width: '100%',
      maxWidth: 420,
      borderRadius: borderRadius.xl,
      backgroundColor: colors.surfaceElevated,
    },
    limited: { maxHeight: '85%' },
    content: { gap: spacing.md, padding: spacing.lg },
    footer: {
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    texts: { gap: spacing.xs },
    title: { ...typography.heading3, color: colors.text },
    text: { ...typography.body, color: colors.textSecondary },
  });
