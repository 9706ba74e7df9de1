import type { ReactNode } from 'react';
import { Modal, ScrollView, StyleSheet, View } from 'react-native';

import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';

interface ModalCardProps {
  children: ReactNode;
  /** The system's back, or Escape. */
  onRequestClose: () => void;
}

/** A card in the middle of the dimmed screen. It scrolls when it is higher than the phone. */
export function ModalCard({ children, onRequestClose }: ModalCardProps) {
  const styles = useThemedStyles(createStyles);
  return (
    <Modal
      transparent
      animationType="fade"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onRequestClose}
    >
      <View style={styles.overlay}>
        <View accessibilityViewIsModal style={styles.card}>
          <ScrollView contentContainerStyle={styles.content} bounces={false}>
            {children}
          </ScrollView>
        </View>
      </View>
    </Modal>
  );
}

const createStyles = ({ colors, spacing, borderRadius, shadows }: Theme) =>
  StyleSheet.create({
    overlay: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      padding: spacing.md,
      backgroundColor: colors.overlay,
    },
    card: {
      width: '100%',
      maxWidth: 400,
      maxHeight: '100%',
      borderRadius: borderRadius.xl,
      backgroundColor: colors.surfaceElevated,
      boxShadow: `0 16px ${shadows.lg.shadowRadius}px rgba(0, 0, 0, ${shadows.lg.shadowOpacity})`,
    },
    content: {
      alignItems: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.lg,
      paddingVertical: spacing.md,
    },
  });
