import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { type AccountRecord, AccountType } from '@/services/model/types';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useControl } from '@/stores/walletStore';
import { useThemeColors } from '@/theme/useTheme';
import { AvatarBadge } from './AvatarBadge';
import { GeneratedAvatar } from './GeneratedAvatar';
import { useAvatarPicture } from './useAvatarPicture';
import { Icon } from '@/components/ui/Icon';
import { RemotePicture } from '@/components/ui/RemotePicture';

export interface AccountAvatarProps {
  address?: string;
  /** Diameter in points. */
  size?: number;
  showActiveIndicator?: boolean;
  /** Look up the picture in the name service. Ignored in signer mode, which is offline. */
  useIlumoAvatar?: boolean;
  /** If there is no picture, show a pattern generated from the address. Otherwise a plain circle. */
  fallbackToGenerated?: boolean;
  /** The account, if the address is in the wallet. */
  account?: AccountRecord;
  showRekeyIndicator?: boolean;
  style?: StyleProp<ViewStyle>;
}

// The same in all themes
const canSignColor = '#10B981';
const cannotSignColor = '#F59E0B';
const badgeIconColor = '#FFFFFF';

/** The round picture of an address. Hidden from screen readers. */
export const AccountAvatar = memo(function AccountAvatar({
  address,
  size = 32,
  showActiveIndicator = false,
  useIlumoAvatar = true,
  fallbackToGenerated = true,
  account,
  showRekeyIndicator = true,
  style,
}: AccountAvatarProps) {
  const { primary, buttonText, surfacePressed } = useThemeColors();
  const isSigner = useIsSignerMode();
  const lookupAddress = useIlumoAvatar && !isSigner ? address : undefined;
  const url = useAvatarPicture({ address: lookupAddress, size, account });
  const control = useControl(account?.id);
  let canSign = account?.type === AccountType.REKEYED ? account.canSign : undefined;
  if (account?.type !== AccountType.WATCH && Object.values(control).includes('lost'))
    canSign = false;
  const bounds = { width: size, height: size };

  return (
    <View style={[bounds, style]} aria-hidden importantForAccessibility="no-hide-descendants">
      {/* The background is visible while the picture is loading */}
      <View
        style={[
          styles.circle,
          bounds,
          { borderRadius: size / 2, backgroundColor: url && surfacePressed },
        ]}
      >
        <RemotePicture
          source={url}
          style={bounds}
          contentFit="cover"
          fallback={<GeneratedAvatar address={address} size={size} plain={!fallbackToGenerated} />}
        />
      </View>
      {showActiveIndicator && (
        <AvatarBadge corner="bottom" diameter={0.3 * size} color={primary}>
          <Icon name="checkmark" size={0.2 * size} color={buttonText} />
        </AvatarBadge>
      )}
      {showRekeyIndicator && canSign !== undefined && (
        <AvatarBadge
          corner="top"
          diameter={0.35 * size}
          color={canSign ? canSignColor : cannotSignColor}
        >
          <Icon name={canSign ? 'key' : 'lock-closed'} size={0.2 * size} color={badgeIconColor} />
        </AvatarBadge>
      )}
    </View>
  );
});

const styles = StyleSheet.create({ circle: { overflow: 'hidden' } });
