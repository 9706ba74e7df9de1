import { View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { OutsidePicture } from '@/components/ui/OutsidePicture';

interface ContactPictureProps {
  address: string;
  avatar?: string;
  size: number;
}

/** The picture that is known of somebody, else the pattern of their address. The name service isn't asked. */
export function ContactPicture({ address, avatar, size }: ContactPictureProps) {
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <OutsidePicture
        source={avatar}
        style={{ width: size, height: size, borderRadius: size / 2 }}
        contentFit="cover"
        fallback={<AccountAvatar address={address} size={size} useIlumoAvatar={false} />}
      />
    </View>
  );
}
