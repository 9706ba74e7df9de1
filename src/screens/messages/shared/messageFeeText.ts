import { MESSAGE_FEE_MICRO, MESSAGING_NETWORK } from '@/services/model/messagingConstants';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { formatExactCoins } from '@/utils/numbers/formatting';

export const messageFeeText = (): string =>
  formatCoinsWithSymbol(MESSAGE_FEE_MICRO, MESSAGING_NETWORK, formatExactCoins);
