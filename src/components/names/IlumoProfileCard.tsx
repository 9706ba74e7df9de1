import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import type { NameInfo } from '@/services/network/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { ProfileDescription } from './ProfileDescription';
import { RemotePicture } from '@/components/ui/RemotePicture';

const AVATAR_SIZE = 64;

export interface IlumoProfileCardProps {
  address: string;
  /** For when the profile has no name. */
  name?: string;
  ilumoProfile?: NameInfo | null;
  title?: string;
  /** Leaves out the person's own text and links, which `ProfileDescription` can show elsewhere. */
  isBrief?: boolean;
  isLoading?: boolean;
  showVerifiedBadge?: boolean;
}

/** An account's profile in the name service. */
export function IlumoProfileCard({
  address,
  name,
  ilumoProfile,
  title = 'Sending to',
  isBrief = false,
}: IlumoProfileCardProps) {
  const styles = useThemedStyles(createStyles);
  const isLow = useIsLowScreen();
  const heading = !!title && (
    <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={[styles.title, !isBrief && styles.above]}>
      {title}
    </Text>
  );
  return (
    <GlassCard variant="medium" padding={isBrief && isLow ? 'sm' : 'md'}>
      {!isBrief && heading}
      <View style={styles.identity}>
        <Avatar address={address} picture={ilumoProfile?.avatar} />
        <View style={styles.names}>
          {isBrief && heading}
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.name}>
            {ilumoProfile?.name || name || formatAddress(address)}
          </Text>
          <CopyableAddress address={address} />
        </View>
      </View>
      {!isBrief && <ProfileDescription profile={ilumoProfile} />}
    </GlassCard>
  );
}

function Avatar({ address, picture }: { address: string; picture?: string }) {
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <RemotePicture
        source={normalizeAssetImageUrl(picture)}
        style={avatarStyle}
        fallback={
          <AccountAvatar
            address={address}
            size={AVATAR_SIZE}
            useIlumoAvatar
            fallbackToGenerated
            showActiveIndicator={false}
            showRekeyIndicator={false}
          />
        }
      />
    </View>
  );
}

function CopyableAddress({ address }: { address: string }) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Copy address ${formatAddress(address)}`}
      hitSlop={12}
      onPress={() => copyAddressToClipboard(address)}
      style={styles.address}
    >
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.addressText}>
        {formatAddress(address)}
      </Text>
      <Icon name="copy-outline" size={16} color={colors.textSecondary} />
    </Pressable>
  );
}

const avatarStyle = { width: AVATAR_SIZE, height: AVATAR_SIZE, borderRadius: AVATAR_SIZE / 2 };

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.bodySmall, color: colors.textSecondary },
    above: { marginBottom: spacing.sm },
    identity: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    names: { flex: 1, gap: spacing.xs / 2 },
    name: { ...typography.heading3, color: colors.text },
    address: {
      flexDirection: 'row',
      alignItems: 'center',
      alignSelf: 'flex-start',
      gap: spacing.sm,
      maxWidth: '100%',
    },
    addressText: {
      ...typography.mono,
      letterSpacing: 0,
      flexShrink: 1,
      minWidth: 0,
      fontFamily: monospace,
      color: colors.textSecondary,
    },
  });
