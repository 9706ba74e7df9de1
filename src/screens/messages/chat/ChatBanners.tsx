import { StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { Icon, type IconName } from '@/components/ui/Icon';
import type { MessagingAbility } from '@/services/messaging/ability';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface ChatBannersProps {
  title: string;
  /** These two are absent until they are known. */
  ability?: MessagingAbility;
  hasFriendKey?: boolean | 'unknown';
  lookAgain: () => void;
  needsRegistration: boolean;
  isRegistering: boolean;
  register: () => void;
}

/** Why nothing can be written here. */
export function ChatBanners({ title, ability, hasFriendKey, lookAgain, ...own }: ChatBannersProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <>
      {ability?.refusal && <Obstacle icon="alert-circle" text={ability.refusal} />}
      {hasFriendKey === false && (
        <Obstacle icon="warning" text={`${title} hasn't enabled encrypted messaging yet`} />
      )}
      {hasFriendKey === 'unknown' && (
        <View style={styles.failure}>
          <RetryNotice
            text={`The messaging key of ${title} could not be loaded. Check your connection.`}
            onRetry={lookAgain}
          />
        </View>
      )}
      {own.needsRegistration && (
        <View style={[styles.banner, styles.offer]}>
          <Icon name="key" size={20} color={primary} />
          <View style={styles.texts}>
            <Text style={styles.title}>Enable Messaging</Text>
            <Text style={styles.text}>Register your key to send and receive messages</Text>
          </View>
          <GlassButton
            size="sm"
            label="Enable"
            loading={own.isRegistering}
            onPress={own.register}
          />
        </View>
      )}
    </>
  );
}

function Obstacle({ icon, text }: { icon: IconName; text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View role="alert" style={[styles.banner, styles.obstacle]}>
      <Icon name={icon} size={20} color={white} />
      <Text style={[styles.texts, styles.text, { color: white }]}>{text}</Text>
    </View>
  );
}

const white = '#FFFFFF';

const createStyles = ({ colors, gradients, spacing, typography }: Theme) =>
  StyleSheet.create({
    banner: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: 12,
      paddingHorizontal: spacing.md,
      paddingVertical: 10,
    },
    obstacle: { backgroundColor: gradients.danger[1] },
    failure: { paddingHorizontal: spacing.md, paddingBottom: spacing.sm },
    offer: { backgroundColor: colors.surface },
    texts: { flex: 1, minWidth: 0 },
    title: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
