import { View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { RemotePicture } from '@/components/ui/RemotePicture';

interface ContactPictureProps {
  address: string;
  avatar?: string;
  size: number;
}

/** Shows the given avatar, or else a pattern generated from the address. Doesn't use the name service. */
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
