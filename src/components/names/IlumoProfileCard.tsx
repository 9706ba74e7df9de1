import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { normalizeAssetImageUrl } from '@/services/network/tokens/assetImages';
import type { NameInfo } from '@/services/network/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { copyAddressToClipboard } from '@/platform/sharing/copyToClipboard';
import { SocialLinkButton } from './SocialLinkButton';
import { socialLinksOf } from './socialLinks';
import { RemotePicture } from '@/components/ui/RemotePicture';

const AVATAR_SIZE = 64;

export interface IlumoProfileCardProps {
  address: string;
  /** For when the profile has no name. */
  name?: string;
  ilumoProfile?: NameInfo | null;
  title?: string;
  /** Shortens the profile's text, so that what is below the card stays in sight. */
  bioLines?: number;
  isLoading?: boolean;
  showVerifiedBadge?: boolean;
}

/** An account's profile in the name service. */
export function IlumoProfileCard({
  address,
  name,
  ilumoProfile,
  title = 'Sending to',
  bioLines,
}: IlumoProfileCardProps) {
  const styles = useThemedStyles(createStyles);
  const bio = ilumoProfile?.bio?.trim();
  const links = socialLinksOf(ilumoProfile?.socialLinks);
  return (
    <GlassCard variant="medium">
      {!!title && <Text style={styles.title}>{title}</Text>}
      <View style={styles.identity}>
        <Avatar address={address} picture={ilumoProfile?.avatar} />
        <View style={styles.names}>
          <Text style={styles.name}>{ilumoProfile?.name || name || formatAddress(address)}</Text>
          <CopyableAddress address={address} />
        </View>
      </View>
      {!!bio && (
        <View style={styles.section}>
          <Text numberOfLines={bioLines} style={styles.bio}>
            {bio}
          </Text>
        </View>
      )}
      {links.length > 0 && (
        <View style={styles.section}>
          <Text style={styles.title}>Social Links</Text>
          <View style={styles.links}>
            {links.map((link) => (
              <SocialLinkButton key={link.platform} {...link} />
            ))}
          </View>
        </View>
      )}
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
      <Text style={styles.addressText}>{formatAddress(address)}</Text>
      <Icon name="copy-outline" size={16} color={colors.textSecondary} />
    </Pressable>
  );
}

const avatarStyle = { width: AVATAR_SIZE, height: AVATAR_SIZE, borderRadius: AVATAR_SIZE / 2 };

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    title: { ...typography.bodySmall, color: colors.textSecondary, marginBottom: spacing.sm },
    identity: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    names: { flex: 1, gap: spacing.xs },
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
      flexShrink: 1,
      minWidth: 0,
      fontFamily: monospace,
      color: colors.textSecondary,
    },
    section: {
      marginTop: spacing.md,
      paddingTop: spacing.md,
      borderTopWidth: StyleSheet.hairlineWidth,
      borderTopColor: colors.border,
    },
    bio: { ...typography.body, color: colors.text },
    links: { flexDirection: 'row', gap: spacing.md },
  });
