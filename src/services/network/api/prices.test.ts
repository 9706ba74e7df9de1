import { startDevnet, type Devnet } from '~/devnet/devnet';
import { endpoints } from '@/platform/environment';
import { AlgorandPriceService, ZunPriceService } from './prices';

const MINUTE = 60_000;
const USDC = 31566704;
const withoutRetry = { timeout: 60_000, retryAttempts: 1, retryDelay: 0 };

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
  ['invalid JSON', () => new Response('<html>')],
  ['a price as text', () => new Response('{"aggregates": {"weightedAveragePrice": "1"}}')],
  ['a price of 0', () => new Response('{"aggregates": {"weightedAveragePrice": 0}}')],
  ['a negative price', () => new Response('{"aggregates": {"weightedAveragePrice": -7}}')],
  ['an infinite price', () => new Response('{"aggregates": {"weightedAveragePrice": 1e999}}')],
  ['a lost connection', () => Promise.reject(new Error('offline'))],
];

test("caches ZUN's price for five minutes", async () => {
  const prices = new ZunPriceService(withoutRetry);
  expect(await prices.getZunPrice()).toBe(0.0042);
  clock += 4 * MINUTE;
  await prices.getZunPrice();
  expect(fetch).toHaveBeenCalledTimes(1);
  clock += 2 * MINUTE;
  await prices.getZunPrice();
  expect(fetch).toHaveBeenCalledTimes(2);
});

test.each(failures)('returns the last known prices after %s', async (_name, respond) => {
  const zun = new ZunPriceService(withoutRetry);
  const algorand = new AlgorandPriceService(withoutRetry);
  jest.mocked(fetch).mockImplementationOnce(async () => respond());
  expect(await zun.getZunPrice()).toBe(0);
  await zun.getZunPrice();
  await algorand.getAssetPrices([0]);

  clock += 20 * MINUTE;
  jest.mocked(fetch).mockImplementation(async () => respond());
  expect(await zun.getZunPrice()).toBe(0.0042);
  expect(await algorand.getAssetPrices([0, USDC])).toEqual(new Map([[0, 0.21]]));
});

test('every request includes ALGO, and assets without a price are not requested again', async () => {
  const prices = new AlgorandPriceService(withoutRetry);
  expect(await prices.getAssetPrices([USDC, 5])).toEqual(new Map([[USDC, 1]]));
  expect(await prices.getAssetPrices([0, 5])).toEqual(new Map([[0, 0.21]]));
  expect(fetch).toHaveBeenCalledTimes(1);
  expect(jest.mocked(fetch).mock.calls[0]![0]).toContain(`asset_ids=0%2C${USDC}%2C5&network_id=0`);
  await prices.getAssetPrices([0, 7]);
  expect(fetch).toHaveBeenCalledTimes(2);
});

test('fetches the prices of a thousand assets', async () => {
  const ids = Array.from({ length: 1000 }, (_, i) => 3_000_000_000 + i);
  const prices = await new AlgorandPriceService(withoutRetry).getAssetPrices([...ids, USDC]);
  expect(prices).toEqual(new Map([[USDC, 1]]));
});
