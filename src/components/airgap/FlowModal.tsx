import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { AppModal } from '@/components/modals/AppModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import type { ButtonVariant } from '@/components/ui/buttons/buttonStyles';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface FlowModalProps {
  title: string;
  subtitle?: string;
  onClose: () => void;
  canClose?: boolean;
  /** Called for the system's back button. Defaults to what the close button does. */
  onBack?: () => void;
  /** The buttons of the current step, each with `fullWidth`. */
  buttons?: ReactNode[];
  /** Puts the buttons below each other, for long labels. */
  stacksButtons?: boolean;
  children: ReactNode;
}

/** A full-screen modal for exchanging QR codes with the other phone in several steps. */
export function FlowModal(props: FlowModalProps) {
  const { title, subtitle, onClose, canClose = true, onBack, buttons, children } = props;
  const styles = useThemedStyles(createStyles);
  const { top, bottom } = useSafeAreaInsets();
  return (
    <AppModal
      animationType="slide"
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={onBack ?? (() => canClose && onClose())}
    >
      <View
        accessibilityViewIsModal
        style={[styles.screen, { paddingTop: top, paddingBottom: bottom }]}
      >
        <View style={styles.header}>
          <SheetHeader title={title} onClose={onClose} canClose={canClose} />
          {subtitle !== undefined && <Text style={styles.subtitle}>{subtitle}</Text>}
        </View>
        <ScrollView contentContainerStyle={styles.content}>{children}</ScrollView>
        {buttons && (
          <View style={styles.buttons}>
            {props.stacksButtons ? buttons : <ButtonRow>{buttons}</ButtonRow>}
          </View>
        )}
      </View>
    </AppModal>
  );
}

export const flowButton = (label: string, onPress: () => void, variant?: ButtonVariant) => (
  <GlassButton key={label} size="lg" label={label} variant={variant} onPress={onPress} fullWidth />
);

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1, backgroundColor: colors.background },
    header: { paddingTop: spacing.md },
    subtitle: {
      ...typography.bodySmall,
      paddingHorizontal: spacing.md,
      color: colors.textSecondary,
    },
    content: { flexGrow: 1, justifyContent: 'center', gap: spacing.lg, padding: spacing.md },
    buttons: { gap: spacing.sm, padding: spacing.md },
  });
