import { formatNativeBalance } from '@/utils/numbers/formatting';
import { formatCoinsWithSymbol } from './formatCoinsWithSymbol';

test.each([
  [formatCoinsWithSymbol(1500, 'zun-mainnet'), '0.001500 ZUN'],
  [formatCoinsWithSymbol(Number.MAX_SAFE_INTEGER, 'zun-mainnet'), '9,007,199,254.740991 ZUN'],
  [formatCoinsWithSymbol(1_500_000n, 'algorand-mainnet', formatNativeBalance), '1.50 ALGO'],
  [formatCoinsWithSymbol('--', 'algorand-mainnet'), '-- ALGO'],
  [formatCoinsWithSymbol(1n), '0.000001 TOKEN'],
])('%s is %s', (text, expected) => expect(text).toBe(expected));
