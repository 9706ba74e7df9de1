import { person } from '~/devnet/people';
import { balanceOf } from '~/tests/support/walletFixture';
import { combineBalances } from '@/services/network/balances/combineBalances';
import type { NetworkId } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { AssetBalance } from '@/services/network/types';
import type { SendRouteParams } from '@/navigation/routes';
import { assetKey, keyOf, listOptions } from './assetOptions';
import { applyRouteParams, applyNewRouteParams } from './applyRouteParams';
import {
  chooseAsset,
  emptyForm,
  readAmount,
  selectOption,
  type SendForm,
  typeAmount,
} from './sendForm';

const zun = 'zun-mainnet';
const algorand = 'algorand-mainnet';
const [alice, bob] = [person('alice').address, person('bob').address];
const mappings = TokenMappingService.getInstance().getCachedMappings();

const asset = (assetId: number, unitName: string, decimals: number): AssetBalance => ({
  ...{ assetId, unitName, decimals, amount: 5_000n, assetType: 'asa' },
});
const blapu = { [algorand]: 401752010, [zun]: 40266627 };
const assets: Record<NetworkId, AssetBalance[]> = {
  [zun]: [asset(302189, 'aALGO', 6), asset(blapu[zun], 'BLAPU', 6), asset(77, 'LOST', 6)],
  // The first has the same id as an unrelated asset on the Zun network
  [algorand]: [asset(302189, 'OTHER', 2), asset(blapu[algorand], 'BLAPU', 0)],
};

/** What the screen shows for this form if the account holds these assets. */
async function show(form: SendForm, held: Partial<typeof assets> = assets) {
  const networks = Object.keys(held) as NetworkId[];
  const answers = networks.map((networkId) => ({
    networkId,
    balance: balanceOf(alice, 500_000_000n, held[networkId]),
  }));
  const { assets: rows } = await combineBalances(alice, answers, mappings);
  const { options } = listOptions(form.requested, form.networkId, { rows, mappings });
  const selected = selectOption(form, options);
  return {
    offered: options.map(keyOf),
    selected: selected && keyOf(selected),
    amount: readAmount(form, selected),
    option: selected,
  };
}

const opened = (params: SendRouteParams, network: NetworkId = zun) =>
  applyRouteParams(emptyForm(network), params, network);

test.each<{
  name: string;
  params: SendRouteParams;
  network?: NetworkId;
  held?: Partial<typeof assets>;
  selected?: string;
  amount?: string;
}>([
  { name: 'no parameters', params: {}, selected: `${zun}-0` },
  { name: 'the same on Algorand', params: {}, network: algorand, selected: `${algorand}-0` },
  {
    name: 'an asset of the other network than the current one',
    params: { assetId: blapu[algorand], networkId: algorand },
    selected: `${algorand}-${blapu[algorand]}`,
  },
  {
    name: 'an id that exists on both networks',
    params: { assetId: 302189, networkId: algorand },
    selected: `${algorand}-302189`,
  },
  {
    name: 'a coin, whose id is 0 on both networks',
    params: { assetId: 0, networkId: zun },
    network: algorand,
    selected: `${zun}-0`,
  },
  {
    name: 'an asset without a network, held only on the other one',
    params: { assetId: 77 },
    network: algorand,
    selected: `${zun}-77`,
  },
  {
    name: 'an asset with unknown decimals',
    params: { assetId: 77, networkId: zun },
    held: { [zun]: [{ ...asset(77, 'LOST', 0), decimalsUnknown: true }] },
  },
  {
    name: 'a link for the coin',
    params: { amount: '28500' },
    selected: `${zun}-0`,
    amount: '0.0285',
  },
  {
    name: 'a link for the coin of a network that did not respond',
    params: { amount: '28500' },
    network: algorand,
    held: { [zun]: assets[zun] },
  },
  {
    name: 'a link for an asset',
    params: { asset: String(blapu[zun]), amount: '150' },
    selected: `${zun}-${blapu[zun]}`,
    amount: '0.00015',
  },
  {
    name: 'a link for an asset of which only a twin with other decimals is held',
    params: { asset: String(blapu[algorand]), amount: '150' },
    network: algorand,
    held: { [zun]: assets[zun], [algorand]: [] },
  },
  {
    name: 'a link for an id that is held only on the other network',
    params: { asset: '77', amount: '150' },
    network: algorand,
  },
  {
    name: 'a link with an invalid asset id',
    params: { asset: '0x4d', amount: '150' },
    selected: `${zun}-0`,
  },
  { name: 'an invalid amount', params: { amount: '1.5' }, selected: `${zun}-0` },
  {
    name: 'an amount above the largest safe integer',
    params: { amount: '12345678901234567890123456' },
    selected: `${zun}-0`,
    amount: '12345678901234567890.123456',
  },
])('$name', async ({ params, network, held, selected, amount = '' }) => {
  expect(await show(opened(params, network), held)).toMatchObject({ selected, amount });
});

test('offers the twins of the requested token, but no other asset with the same id', async () => {
  const form = opened({ assetId: 302189, networkId: zun });
  expect((await show(form)).offered).toEqual([`${zun}-302189`, `${algorand}-0`]);
});

describe('an amount', () => {
  const typeInto = async (form: SendForm, text: string) =>
    typeAmount(form, (await show(form)).option, text);

  test('stays with its asset when the options are built again, also for another network', async () => {
    const chosen = chooseAsset(opened({}), assetKey(algorand, 0));
    const form = await typeInto(chosen, '500');
    expect(await show(form)).toMatchObject({ selected: `${algorand}-0`, amount: '500' });
    const onOtherNetwork = applyNewRouteParams(form, { recipient: bob }, algorand);
    expect(await show(onOtherNetwork)).toMatchObject({ selected: `${algorand}-0`, amount: '500' });
  });

  test('is emptied if another asset is selected because its own is no longer held', async () => {
    const form = await typeInto(chooseAsset(opened({}), assetKey(algorand, 0)), '500');
    expect(await show(form, { [zun]: assets[zun] })).toMatchObject({
      selected: `${zun}-0`,
      amount: '',
    });
  });

  test('and the fee are reset by choosing an asset, even the same one again', async () => {
    const form = await typeInto(opened({ fee: '2000' }), '5');
    const again = chooseAsset(form, assetKey(zun, 0));
    expect(await show(again)).toMatchObject({ selected: `${zun}-0`, amount: '' });
    expect(again.fee).toBeUndefined();
  });

  test('is kept if it was typed before the balance was loaded', async () => {
    const form = typeAmount(opened({}), undefined, '5');
    expect(readAmount(form, undefined)).toBe('5');
    expect(await show(form)).toMatchObject({ selected: `${zun}-0`, amount: '5' });
  });
});

describe('new route parameters while the screen is open', () => {
  const usdc = opened({ assetId: blapu[zun], networkId: zun, note: 'Lunch' });

  test('after a scan, only the recipient changes', async () => {
    const form = typeAmount(usdc, (await show(usdc)).option, '100');
    for (const others of [{}, { recipient: alice, assetId: 0, note: 'Dinner', amount: '5' }]) {
      const scanned = applyNewRouteParams(form, { ...others, qrResult: bob }, zun);
      expect(scanned).toEqual({
        ...form,
        recipient: { text: bob, known: { address: bob, unverifiedName: undefined } },
      });
    }
    expect(applyNewRouteParams(form, { qrResult: 'BOB' }, zun)).toEqual(form);
  });

  test('from a link with only a recipient, only the recipient changes', async () => {
    const form = typeAmount(usdc, (await show(usdc)).option, '100');
    for (const link of [{}, { amount: '0' }]) {
      const params = { ...link, recipient: bob, networkId: algorand } as const;
      const { recipient, ...others } = applyNewRouteParams(form, params, algorand);
      expect(recipient).toMatchObject({ text: bob, known: { networkId: algorand } });
      expect({ ...others, recipient: form.recipient }).toEqual(form);
    }
  });

  test('from a link with an amount, the fixed note of an earlier link is removed', () => {
    const open = opened({ recipient: alice, amount: '5', note: 'Invoice 7', isXnote: true });
    const next = applyNewRouteParams(open, { recipient: bob, amount: '6' }, zun);
    expect(next).toMatchObject({ note: '', isNoteFixed: false });
  });

  test('from a friend’s profile, the whole form is replaced', () => {
    const open = opened({ recipient: alice, amount: '5', note: 'Invoice 7', isXnote: true });
    for (const link of [{ recipient: bob }, { asset: '302189' }]) {
      expect(applyNewRouteParams(open, { ...link, resetsForm: true }, zun)).toEqual(opened(link));
    }
  });

  test('with an amount, the asset is replaced too', async () => {
    const form = applyNewRouteParams(usdc, { recipient: bob, amount: '1000000' }, algorand);
    expect(form).toMatchObject({ note: 'Lunch', networkId: algorand });
    expect(await show(form)).toMatchObject({ selected: `${algorand}-0`, amount: '1' });
  });
});

test('texts from links are shortened and validated', () => {
  const form = opened({
    recipient: bob,
    label: 'x'.repeat(120),
    note: 'y'.repeat(1200),
    isXnote: true,
    fee: '1000',
  });
  expect(form.recipient.known?.unverifiedName).toHaveLength(40);
  expect(form).toMatchObject({ note: 'y'.repeat(1000), isNoteFixed: true, fee: 1000n });
  expect(opened({ recipient: `${bob}A`, label: 'Bob', fee: '999' })).toEqual(emptyForm(zun));
});
