import { memo } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';

import { type AccountRecord, AccountType } from '@/services/model/types';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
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
  /** Look for a picture in the name service; never on a signer, which stays offline. */
  useIlumoAvatar?: boolean;
  /** Without a picture draw the pattern made from the address, else a plain disc. */
  fallbackToGenerated?: boolean;
  /** The wallet's record of the address, when there is one. */
  account?: AccountRecord;
  showRekeyIndicator?: boolean;
  style?: StyleProp<ViewStyle>;
}

// The same in every theme: they tell whether the wallet can sign
const canSignColor = '#10B981';
const cannotSignColor = '#F59E0B';
const badgeIconColor = '#FFFFFF';

/** The round picture that stands for an address. Screen readers pass it over. */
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
  const canSign = account?.type === AccountType.REKEYED ? account.canSign : undefined;
  const bounds = { width: size, height: size };

  return (
    <View style={[bounds, style]} aria-hidden importantForAccessibility="no-hide-descendants">
      {/* On a slow line the picture's place is seen before the picture */}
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
