import { setLocaleSource } from '@/utils/numbers/formatting';
import type { SendAssetOption } from './assetOptions';
import { describeMissingAsset } from './assetNotice';
import type { Draft } from './draft';
import { feeLines, maxAmount, titleOf } from './paymentTexts';
import { emptyForm } from './sendForm';

const networks = ['zun-mainnet', 'algorand-mainnet'] as const;
const [zun, algorand] = networks;

const algo: SendAssetOption = {
  networkId: algorand,
  assetId: 0,
  balance: 5_000_000n,
  assetType: 'asa',
  symbol: 'ALGO',
  name: 'ALGO',
  decimals: 6,
};
const usdc: SendAssetOption = { ...algo, assetId: 31566704, symbol: 'USDC', name: 'USDC' };
const nft = {
  contractId: 404,
  tokenId: '1',
  owner: '',
  networkId: zun,
  metadata: { name: '' },
  isBurned: false,
};
const draft = { option: algo, amount: 1_500_000n, fee: 1000n } as Draft;

beforeEach(() => setLocaleSource(() => 'en-US'));

test.each<[what: string, changes: Partial<Draft>, lines: string[]]>([
  ['a coin', {}, ['Estimated Fee: 0.001 ALGO', 'Total: 1.501000 ALGO']],
  [
    'a token',
    { option: usdc },
    ['Estimated Fee: 0.001 ALGO', 'Amount: 1.50 USDC (ID: 31566704) + Fee: 0.001000 ALGO'],
  ],
  [
    'an NFT',
    { nft, option: undefined },
    ['Estimated Fee: 0.001 ZUN', 'NFT Transfer + Fee: 0.001000 ZUN'],
  ],
  ['nothing yet', { amount: undefined }, ['Estimated Fee: 0.001 ALGO']],
  ['an unknown fee', { fee: 0n }, []],
])('the cost of %s', (_, changes, lines) => {
  expect(feeLines({ ...draft, ...changes }, zun)).toEqual(lines);
});

test('all amounts use the number format of the locale', () => {
  setLocaleSource(() => 'de-DE');
  expect(feeLines(draft, zun)).toEqual(['Estimated Fee: 0,001 ALGO', 'Total: 1,501000 ALGO']);
  expect(feeLines({ ...draft, option: usdc }, zun)[1]).toMatch(/1,50 USDC .* 0,001000 ALGO/);
});

test('the maximum of a coin leaves the fee and the minimum balance', () => {
  expect(maxAmount({ ...draft, option: { ...algo, minBalance: 300_000n } })).toBe(4_699_000n);
  expect(maxAmount(draft)).toBe(4_999_000n);
  expect(maxAmount({ ...draft, option: usdc })).toBe(5_000_000n);
  expect(maxAmount({ ...draft, option: { ...algo, balance: 500n } })).toBe(0n);
});

test.each([
  ['Send', {}],
  ['Send', { requested: { assetId: 0, name: 'ALGO' } }],
  ['Send USD Coin', { requested: { assetId: usdc.assetId, name: 'USD Coin' } }],
  ['Send USDC', { requested: { assetId: usdc.assetId } }],
  ['Send NFT', { nft }],
])('the title "%s" for %j', (title, asked) => {
  expect(titleOf({ ...emptyForm(zun), token: asked }, usdc)).toBe(title);
});

const requested = { assetId: 77, networkId: algorand };
const nothing = {
  networkId: zun,
  loadedNetworks: networks,
  hasUnknownDecimals: false,
  options: [],
} as const;

test.each<
  [text: string | undefined, situation: Partial<Parameters<typeof describeMissingAsset>[0]>]
>([
  [undefined, { options: [algo], selected: algo }],
  ['Your balance could not be loaded. Check your connection.', { loadedNetworks: undefined }],
  [
    'Your balance could not be updated. What was last known is shown.',
    { loadedNetworks: undefined, options: [algo], selected: algo },
  ],
  ['Algorand did not answer.', { loadedNetworks: [zun], selected: algo }],
  [undefined, { loadedNetworks: [algorand], requested, selected: usdc }],
  ['The details of asset 77 could not be read.', { requested, hasUnknownDecimals: true }],
  ['This account does not hold the requested asset 77 on Algorand.', { requested }],
  [
    'This account does not hold the requested asset 77 on Algorand. You can send another token instead.',
    { requested, options: [usdc] },
  ],
])('what is missing: %s', (text, situation) => {
  expect(describeMissingAsset({ ...nothing, ...situation })?.text).toBe(text);
});
