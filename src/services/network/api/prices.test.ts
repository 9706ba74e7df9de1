import { startDevnet, type Devnet } from '~/devnet/devnet';
import { endpoints } from '@/platform/environment';
import { AlgorandPriceService, ZunPriceService } from './prices';

const MINUTE = 60_000;
const USDC = 31566704;
const once = { timeout: 1000, retryAttempts: 1, retryDelay: 0 };

let devnet: Devnet;
let clock: number;

beforeAll(async () => {
  devnet = await startDevnet();
  endpoints.zunPrices = `${devnet.url}/prices/zun`;
  endpoints.algorandPrices = `${devnet.url}/prices/algorand`;
});
afterAll(() => devnet.close());

beforeEach(() => {
  clock = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => clock);
  jest.spyOn(globalThis, 'fetch');
  jest.spyOn(console, 'warn').mockReturnValue();
});
afterEach(() => jest.restoreAllMocks());

const failures: [string, () => Response | Promise<never>][] = [
  ['an error status', () => new Response('{}', { status: 500 })],
  ['a garbled answer', () => new Response('<html>')],
  ['another form', () => new Response('{"aggregates": {"weightedAveragePrice": "1"}}')],
  ['a price below nothing', () => new Response('{"aggregates": {"weightedAveragePrice": -7}}')],
  ['a price without end', () => new Response('{"aggregates": {"weightedAveragePrice": 1e999}}')],
  ['a lost connection', () => Promise.reject(new Error('offline'))],
];

test("asks for ZUN's price once in five minutes", async () => {
  const prices = new ZunPriceService(once);
  expect(await prices.getZunPrice()).toBe(0.0042);
  clock += 4 * MINUTE;
  await prices.getZunPrice();
  expect(fetch).toHaveBeenCalledTimes(1);
  clock += 2 * MINUTE;
  await prices.getZunPrice();
  expect(fetch).toHaveBeenCalledTimes(2);
});

test.each(failures)('answers the last known prices after %s', async (_name, answer) => {
  const zun = new ZunPriceService(once);
  const algorand = new AlgorandPriceService(once);
  jest.mocked(fetch).mockImplementationOnce(async () => answer());
  expect(await zun.getZunPrice()).toBe(0);
  await zun.getZunPrice();
  await algorand.getAssetPrices([0]);

  clock += 20 * MINUTE;
  jest.mocked(fetch).mockImplementation(async () => answer());
  expect(await zun.getZunPrice()).toBe(0.0042);
  expect(await algorand.getAssetPrices([0, USDC])).toEqual(new Map([[0, 0.21]]));
});

test("asks for ALGO's price with every list, and once for assets without a price", async () => {
  const prices = new AlgorandPriceService(once);
  expect(await prices.getAssetPrices([USDC, 5])).toEqual(new Map([[USDC, 1]]));
  expect(await prices.getAssetPrices([0, 5])).toEqual(new Map([[0, 0.21]]));
  expect(fetch).toHaveBeenCalledTimes(1);
  expect(jest.mocked(fetch).mock.calls[0]![0]).toContain(`asset_ids=0%2C${USDC}%2C5&network_id=0`);
  await prices.getAssetPrices([0, 7]);
  expect(fetch).toHaveBeenCalledTimes(2);
});

test('prices a thousand assets', async () => {
  const ids = Array.from({ length: 1000 }, (_, i) => 3_000_000_000 + i);
  const prices = await new AlgorandPriceService(once).getAssetPrices([...ids, USDC]);
  expect(prices).toEqual(new Map([[USDC, 1]]));
});
