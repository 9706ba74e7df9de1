import { ActivityIndicator, StyleSheet, Text } from 'react-native';

import { ModalCard } from '@/components/signing/card/ModalCard';
import { SLOW_NETWORK_TEXT, useIsSlow } from '@/components/signing/card/useIsSlow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface WaitingForConfirmationModalProps {
  visible: boolean;
  title?: string;
  message?: string;
  subMessage?: string;
  onStopWaiting: () => void;
}

/** Covers the screen while a transaction is being submitted and confirmed. Only its parent can close it. */
export function WaitingForConfirmationModal({
  visible,
  title = 'Waiting for confirmation',
  message = 'Your transaction has been submitted to the network.',
  subMessage = 'This may take a few seconds.',
  onStopWaiting,
}: WaitingForConfirmationModalProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const isSlow = useIsSlow(visible ? 'waiting' : 'idle');
  if (!visible) return null;
  return (
    <ModalCard>
      <Icon name="time-outline" size={40} color={primary} />
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <Text style={styles.message}>{message}</Text>
      <Text style={styles.subMessage}>{isSlow ? SLOW_NETWORK_TEXT : subMessage}</Text>
      <ActivityIndicator size="large" color={primary} accessibilityLabel={title} />
      {isSlow && (
        <GlassButton variant="secondary" label="Stop Waiting" fullWidth onPress={onStopWaiting} />
      )}
    </ModalCard>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.heading3, textAlign: 'center', color: colors.text },
    message: { ...typography.body, textAlign: 'center', color: colors.text },
    subMessage: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
