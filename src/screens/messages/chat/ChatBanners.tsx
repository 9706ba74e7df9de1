import { ScrollView, StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { Icon, type IconName } from '@/components/ui/Icon';
import { LiveText } from '@/components/ui/content/LiveText';
import type { MessagingAbility } from '@/services/messaging/ability';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface ChatBannersProps {
  title: string;
  /** This and `hasFriendKey` are undefined until they have loaded. */
  ability?: MessagingAbility;
  hasFriendKey?: boolean | 'unknown';
  reloadStatus: () => void;
  needsRegistration: boolean;
  isRegistering: boolean;
  register: () => void;
}

/** Explains why no messages can be sent, and offers to register the account's own key. */
export function ChatBanners(props: ChatBannersProps) {
  const { title, ability, hasFriendKey } = props;
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <ScrollView keyboardShouldPersistTaps="handled" scrollsToTop={false} style={styles.banners}>
      {ability?.refusal && <ErrorBanner icon="alert-circle" text={ability.refusal} />}
      {hasFriendKey === false && (
        <ErrorBanner icon="warning" text={`${title} hasn't enabled encrypted messaging yet`} />
      )}
      {hasFriendKey === 'unknown' && (
        <View style={styles.failure}>
          <RetryNotice
            text={`The messaging key of ${title} could not be loaded. Check your connection.`}
            onRetry={props.reloadStatus}
          />
        </View>
      )}
      {props.needsRegistration && (
        <View style={[styles.banner, styles.registration]}>
          <Icon name="key" size={20} color={primary} />
          <View style={styles.texts}>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.title}>
              Enable Messaging
            </Text>
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.text}>
              Register your key to send and receive messages
            </Text>
          </View>
          <GlassButton
            size="sm"
            label="Enable"
            loading={props.isRegistering}
            onPress={props.register}
          />
        </View>
      )}
    </ScrollView>
  );
}

function ErrorBanner({ icon, text }: { icon: IconName; text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={[styles.banner, styles.error]}>
      <Icon name={icon} size={20} color={white} />
      <LiveText
        accessibilityRole="alert"
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[styles.texts, styles.text, { color: white }]}
      >
        {text}
      </LiveText>
    </View>
  );
}

const white = '#FFFFFF';

const createStyles = ({ colors, gradients, spacing, typography }: Theme) =>
  StyleSheet.create({
    // Large texts scroll, so that they leave the messages their place
    banners: { flexGrow: 0, flexShrink: 0, maxHeight: '50%' },
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: spacing.md,
      paddingVertical: 10,
    },
    error: { backgroundColor: gradients.danger[1] },
    failure: { paddingHorizontal: spacing.md, paddingBottom: spacing.sm },
    registration: { backgroundColor: colors.surface },
    texts: { flex: 1, minWidth: 0 },
    title: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
