import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { messageFeeText } from '@/screens/messages/shared/messageFeeText';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface RegistrationPromptProps {
  /** Why this account can't use messaging. */
  refusal?: string;
  isRegistering: boolean;
  onRegister: () => void;
}

export function RegistrationPrompt({
  refusal,
  isRegistering,
  onRegister,
}: RegistrationPromptProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  if (refusal)
    return <PageNotice icon="key-outline" title="Messaging Unavailable" text={refusal} />;
  return (
    <PageNotice
      icon="key-outline"
      title="Enable Encrypted Messaging"
      text="To receive encrypted messages, you need to publish your messaging key to the blockchain. This is a one-time setup."
    >
      <View style={styles.column}>
        <Text style={styles.text}>Transaction fee: {messageFeeText()}</Text>
        <GlassButton
          label={isRegistering ? 'Registering...' : 'Enable Messaging'}
          icon={isRegistering ? undefined : 'shield-checkmark'}
          disabled={isRegistering}
          onPress={onRegister}
        />
        <ActivityIndicator animating={isRegistering} color={primary} aria-hidden />
      </View>
    </PageNotice>
  );
}

export function NoMessages({ onNewMessage }: { onNewMessage: () => void }) {
  return (
    <PageNotice
      icon="chatbubbles-outline"
      title="No messages yet"
      text="Start a conversation with someone on the Zun Network"
    >
      <GlassButton label="New Message" icon="create-outline" onPress={onNewMessage} />
    </PageNotice>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    column: { alignItems: 'center', gap: spacing.md },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
