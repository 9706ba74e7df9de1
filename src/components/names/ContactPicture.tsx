import { View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { RemotePicture } from '@/components/ui/RemotePicture';

interface ContactPictureProps {
  address: string;
  avatar?: string;
  size: number;
}

/** The picture that is known of somebody, else the pattern of their address. The name service isn't asked. */
export function ContactPicture({ address, avatar, size }: ContactPictureProps) {
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <RemotePicture
        source={avatar}
        style={{ width: size, height: size, borderRadius: size / 2 }}
        contentFit="cover"
        fallback={<AccountAvatar address={address} size={size} useIlumoAvatar={false} />}
      />
    </View>
  );
}
