import { type StyleProp, Text, type TextStyle } from 'react-native';

import { formatAddress, formatAddressSync } from '@/services/network/names/addressDisplay';
import type { NetworkId } from '@/services/network/networks';
import { useAddressName } from '@/components/names/useAddressName';
import { MAX_LABEL_SCALE } from '@/theme/tokens';

interface TransactionAddressDisplayProps {
  address: string;
  /** Names are only looked up if this network has a name service. */
  networkId: NetworkId;
  isOutgoing: boolean;
  style?: StyleProp<TextStyle>;
  nameStyle?: StyleProp<TextStyle>;
  /** If set, the address is also shown after a name. */
  addressStyle?: StyleProp<TextStyle>;
  showDirection?: boolean;
}

/** The name or address of a transaction's sender or recipient. */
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
    <Text numberOfLines={2} maxFontSizeMultiplier={MAX_LABEL_SCALE} style={style}>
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
