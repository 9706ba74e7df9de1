import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { FadeInUp, FadeOutUp } from 'react-native-reanimated';

import { Icon } from '@/components/ui/Icon';
import { PulsingIcon } from '@/components/ui/content/PulsingIcon';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { useUpdateStore } from '@/stores/updateStore';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface UpdateBannerProps {
  onInstall: () => void;
  onDismiss: () => void;
  isDownloaded?: boolean;
  isDownloading?: boolean;
  isInstalling?: boolean;
}

/** Shows the banner while an update is available. */
export function UpdateOffer() {
  const store = useUpdateStore();
  if (!store.isUpdateAvailable) return null;
  return (
    <UpdateBanner
      onInstall={store.downloadAndInstall}
      onDismiss={store.dismissUpdate}
      isDownloaded={store.isDownloaded}
      isDownloading={store.isDownloading}
      isInstalling={store.isInstalling}
    />
  );
}

function UpdateBanner({
  onInstall,
  onDismiss,
  isDownloaded,
  isDownloading,
  isInstalling,
}: UpdateBannerProps) {
  const styles = useThemedStyles(createStyles);
  const { success, textSecondary } = useThemeColors();
  const isBusy = Boolean(isDownloading || isInstalling);
  const [title, subtitle] = isDownloading
    ? ['Downloading update...', 'Please wait']
    : isInstalling
      ? ['Installing update...', 'Restarting app']
      : isDownloaded
        ? ['Update ready', 'Tap to restart the app']
        : ['Update available', 'Tap to download and install'];
  return (
    <EnteringView
      entering={FadeInUp.duration(400).springify()}
      exiting={FadeOutUp.duration(300)}
      style={styles.banner}
    >
      <GlassCard padding="none" borderGlow glowColor={success}>
        <View style={styles.row}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${title}, ${subtitle}`}
            aria-busy={isBusy}
            disabled={isBusy}
            onPress={onInstall}
            style={({ pressed }) => [styles.row, styles.install, pressed && styles.pressed]}
          >
            {isBusy ? (
              <View style={styles.badge}>
                <ActivityIndicator color={success} />
              </View>
            ) : (
              <PulsingIcon
                name="download"
                color={success}
                size={BADGE}
                scale={1.1}
                duration={800}
              />
            )}
            <View style={styles.texts}>
              <Text style={styles.title}>{title}</Text>
              <Text style={styles.subtitle}>{subtitle}</Text>
            </View>
          </Pressable>
          {!isBusy && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="Dismiss update"
              hitSlop={10}
              onPress={onDismiss}
              style={({ pressed }) => [styles.close, pressed && styles.pressed]}
            >
              <Icon name="close" size={20} color={textSecondary} />
            </Pressable>
          )}
        </View>
      </GlassCard>
    </EnteringView>
  );
}

const BADGE = 40;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    banner: { marginTop: spacing.sm }, // otherwise the edge of the list cuts off the glow
    row: { flexDirection: 'row', alignItems: 'center' },
    install: { flex: 1, gap: spacing.sm + spacing.xs, padding: spacing.md, paddingRight: 0 },
    pressed: { opacity: 0.7 },
    badge: {
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: BADGE / 2,
      backgroundColor: withAlpha(colors.success, 0.15),
    },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    subtitle: { ...typography.caption, color: colors.textSecondary },
    close: { marginRight: spacing.sm, padding: spacing.sm },
  });
