import type { AssetBalance } from '@/services/network/types';
import { sanitizeSymbol } from '@/utils/sanitizeText';

type Names = Pick<AssetBalance, 'symbol' | 'unitName' | 'name'>;

/** What stands beside an asset's amounts. Some assets have only a name, and some not even that. */
export const symbolOf = ({ symbol, unitName, name }: Names, fallback = 'TOKEN'): string =>
  symbol || unitName || sanitizeSymbol(name) || fallback;
