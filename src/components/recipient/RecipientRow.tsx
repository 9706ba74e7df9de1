import type { ReactNode } from 'react';
import { ListRow } from '@/components/ui/rows/ListRow';
import { formatAddress } from '@/services/network/names/addressDisplay';

interface RecipientRowProps {
  picture: ReactNode;
  title: string;
  address: string;
  caption?: string;
  onPress: () => void;
}

export function RecipientRow({ picture, title, address, caption, onPress }: RecipientRowProps) {
  return (
    <ListRow
      picture={picture}
      title={title}
      subtitle={formatAddress(address)}
      caption={caption}
      isCode
      onPress={onPress}
    />
  );
}
