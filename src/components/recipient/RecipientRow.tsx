import type { ReactNode } from 'react';
import { ListRow } from '@/components/ui/rows/ListRow';
import { formatAddress } from '@/services/network/names/addressDisplay';

interface RecipientRowProps {
  picture: ReactNode;
  title: string;
  address: string;
  onPress: () => void;
}

/** Somebody who can be paid. */
export function RecipientRow({ picture, title, address, onPress }: RecipientRowProps) {
  return (
    <ListRow
      picture={picture}
      title={title}
      subtitle={formatAddress(address)}
      isCode
      onPress={onPress}
    />
  );
}
