import type { ReactNode } from 'react';
import { ListRow } from '@/components/ui/rows/ListRow';
import { formatAddress } from '@/services/network/names/addressDisplay';

interface RecipientRowProps {
  picture: ReactNode;
  title: string;
  address: string;
  caption?: string;
  wraps?: boolean;
  onPress: () => void;
}

export function RecipientRow({ address, ...row }: RecipientRowProps) {
  return <ListRow subtitle={formatAddress(address)} isCode {...row} />;
}
