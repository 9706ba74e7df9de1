import { type StyleProp, Text, type TextStyle } from 'react-native';

import { formatAddress, formatAddressSync } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { useAddressName } from '@/components/names/useAddressName';

interface TransactionAddressDisplayProps {
  address: string;
  /** Only one that has a name service knows names. */
  networkId: NetworkId;
  isOutgoing: boolean;
  style?: StyleProp<TextStyle>;
  nameStyle?: StyleProp<TextStyle>;
  /** When given, the address stands behind a name too. */
  addressStyle?: StyleProp<TextStyle>;
  showDirection?: boolean;
}

/** With whom a transaction was made, in one line. */
export function TransactionAddressDisplay({
  address,
  networkId,
  isOutgoing,
  style,
  nameStyle,
  addressStyle,
  showDirection = true,
}: TransactionAddressDisplayProps) {
  const name = useAddressName(address, networkId);
  return (
    <Text numberOfLines={1} style={style}>
      {showDirection && (isOutgoing ? 'To: ' : 'From: ')}
      {name ? (
        <>
          <Text style={nameStyle}>{name}</Text>
          {addressStyle && <Text style={addressStyle}>{` (${formatAddress(address)})`}</Text>}
        </>
      ) : (
        <Text style={addressStyle}>{formatAddressSync(address).displayText}</Text>
      )}
    </Text>
  );
}
