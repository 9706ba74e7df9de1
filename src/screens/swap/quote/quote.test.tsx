import { render, screen } from '@testing-library/react-native';

import type { RoutePool, SwapQuote, SwapRoute } from '@/services/swap/types';
import { setLocaleSource } from '@/utils/numbers/formatting';
import { RouteStepCard } from './RouteStepCard';
import { getRouteLabel, routeSteps } from './routeSteps';
import { SwapQuoteDisplay } from './SwapQuoteDisplay';

const pool = (dex: string): RoutePool => ({
  poolId: 'p',
  dex,
  inputAmount: '567',
  outputAmount: '890',
});
const tickets = { id: 1, symbol: 'TICKET', name: '', decimals: 0 };
const cents = { id: 2, symbol: 'USD', name: '', decimals: 2 };
const twoHops: SwapRoute = {
  type: 'multi-hop',
  hops: [{ pools: [pool('b')] }, { pools: [pool('a')] }],
  totalPools: 2,
};

test.each<[SwapRoute, string]>([
  [{ type: 'direct', pools: [pool('a')], totalPools: 1 }, 'Direct (A)'],
  [{ type: 'direct', pools: ['a', 'b', 'a'].map(pool), totalPools: 3 }, '3 pools via A, B'],
  [twoHops, '2 pools via B, A'],
  [{ type: 'multi-hop', totalPools: 1 }, '1 pool'],
  [{ type: 'direct', pools: [], totalPools: 0 }, '-'],
])('the label of route %#', (route, label) => expect(getRouteLabel(route)).toBe(label));

test('hides the amount of a token between two hops, because its decimals are unknown', async () => {
  const [first] = routeSteps(twoHops, tickets, cents);
  await render(<RouteStepCard step={first!} position={1} networkId="zun-mainnet" />);
  expect(screen.getByText('567')).toBeTruthy();
  expect(screen.queryByText(/USD|89|8\.9/)).toBeNull();
});

test.each([
  [undefined, 'en-US', ['0.00%', '0.5%', '5.67 USD'], false],
  [0.005, 'en-US', ['<0.01%'], false],
  [2.999, 'en-US', ['3.00%'], false],
  [3, 'en-US', ['3.00%'], true],
  [0.87, 'de-DE', ['0,87%', '0,5%', '5,67 USD'], false],
])('a price impact of %s in %s is shown as %j', async (priceImpact, locale, texts, warns) => {
  setLocaleSource(() => locale);
  const quote: SwapQuote = {
    priceImpact,
    route: twoHops,
    outputAmount: '600',
    minimumOutputAmount: '567',
    unsignedTransactions: [],
  };
  const handlers = { onRefresh() {}, onSlippagePress() {}, onRouteDetailPress() {} };
  await render(
    <SwapQuoteDisplay
      quote={quote}
      inputToken={tickets}
      outputToken={cents}
      loading={false}
      slippage={0.5}
      {...handlers}
    />,
  );
  for (const shown of [...texts, '-']) expect(screen.getByText(shown)).toBeTruthy();
  expect(screen.queryByText(/High price impact/) !== null).toBe(warns);
});
