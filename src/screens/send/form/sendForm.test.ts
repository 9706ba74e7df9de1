import { person } from '~/devnet/people';
import { balanceOf } from '~/tests/support/walletFixture';
import { combineBalances } from '@/services/network/balances/combineBalances';
import type { NetworkId } from '@/services/network/networks';
import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import type { AssetBalance } from '@/services/network/types';
import type { SendRouteParams } from '@/navigation/routes';
import { assetKey, keyOf, listOptions } from './assetOptions';
import { applyRouteParams } from './applyRouteParams';
import {
  changeRecipient,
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
  assetId,
  unitName,
  decimals,
  amount: 5_000n,
  assetType: 'asa',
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
  const { options } = listOptions(form.token.requested, form.networkId, { rows, mappings });
  const selected = selectOption(form, options);
  return {
    offered: options.map(keyOf),
    selected: selected && keyOf(selected),
    amount: readAmount(form, selected),
    option: selected,
  };
}

const link = (params: SendRouteParams) => ({ ...params, source: 'link' }) as const;
const scanned = (params: SendRouteParams) => ({ ...params, source: 'scan' }) as const;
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
    name: 'an amount so long that the JavaScript engine of phones throws an error',
    params: { amount: '9'.repeat(20_000) },
    selected: `${zun}-0`,
  },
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
    const onOtherNetwork = applyRouteParams(form, scanned({ recipient: bob }), zun);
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

describe('what a code has filled in', () => {
  const invoice = { recipient: bob, amount: '5000000', note: 'Invoice A', isXnote: true };
  const summary = async (form: SendForm) => {
    const { selected, amount } = await show(form);
    return [form.recipient.text, amount, form.note.text, selected];
  };
  const zunCoin = `${zun}-0`;

  test.each<[string, (form: SendForm) => SendForm]>([
    ['another code', (form) => applyRouteParams(form, scanned({ recipient: alice }), zun)],
    ['a link', (form) => applyRouteParams(form, link({ recipient: alice }), zun)],
    ['a scanned address', (form) => applyRouteParams(form, { qrResult: alice }, zun)],
    ['a typed address', (form) => changeRecipient(form, { text: alice })],
    ['a friend', (form) => changeRecipient(form, { text: alice, known: { address: alice } })],
  ])('goes with its recipient, and what was entered stays: %s', async (_name, change) => {
    const asked = applyRouteParams(opened({}), scanned(invoice), zun);
    expect(await summary(asked)).toEqual([bob, '5', 'Invoice A', zunCoin]);
    expect(await summary(change(asked))).toEqual([alice, '', '', zunCoin]);
    const edited = typeAmount(asked, (await show(asked)).option, '7');
    expect(await summary(change(edited))).toEqual([alice, '7', '', zunCoin]);
  });

  test('stays if only the name of its recipient changes', async () => {
    const asked = applyRouteParams(opened({}), scanned({ ...invoice, networkId: zun }), zun);
    const renamed = changeRecipient(asked, { text: bob });
    expect(await summary(renamed)).toEqual(await summary(asked));
    expect(renamed.recipient.known).toEqual({ address: bob, networkId: zun });
  });

  test('stays if it came without a recipient, until the next payment', async () => {
    const asked = opened(link({ asset: String(blapu[zun]), amount: '150', networkId: zun }));
    const other = applyRouteParams(asked, scanned({ recipient: bob, networkId: zun }), zun);
    const token = `${zun}-${blapu[zun]}`;
    expect(await summary(other)).toEqual([bob, '0.00015', '', token]);
    expect(await summary(applyRouteParams(other, { qrResult: alice }, zun))).toEqual([
      alice,
      '0.00015',
      '',
      token,
    ]);
    expect(await summary(applyRouteParams(other, scanned(invoice), zun))).toEqual([
      bob,
      '5',
      'Invoice A',
      zunCoin,
    ]);
  });

  test.each([
    ['a link replaces a payment to somebody else, with its amount', link({ recipient: alice }), ''],
    [
      'a code scanned in the form replaces only the recipient',
      scanned({ recipient: alice }),
      '500',
    ],
  ])('%s', async (_name, code, amount) => {
    const begun = { ...changeRecipient(opened({}), { text: bob }), accountId: 'chosen' };
    const typed = typeAmount(begun, (await show(begun)).option, '500');
    const next = applyRouteParams(typed, code, zun);
    expect(await summary(next)).toEqual([alice, amount, '', zunCoin]);
    expect(next.accountId).toBe('chosen');
  });

  test('never brings back what it has replaced', async () => {
    const typed = typeAmount(opened({}), (await show(opened({}))).option, '100');
    const replaced = applyRouteParams(typed, link(invoice), zun);
    expect(await summary(applyRouteParams(replaced, link({ recipient: alice }), zun))).toEqual([
      alice,
      '',
      '',
      zunCoin,
    ]);
  });
});

describe('a code with only a recipient', () => {
  const code = scanned({ recipient: bob, networkId: algorand });

  test('leads to the coin of its network if nobody has chosen another one', async () => {
    const typed = typeAmount(opened({}), (await show(opened({}))).option, '100');
    for (const form of [opened({}), typed]) {
      expect(await show(applyRouteParams(form, code, algorand))).toMatchObject({
        selected: `${algorand}-0`,
        amount: '',
      });
    }
  });

  test('suggests no coin of another network if its own did not respond', async () => {
    const form = applyRouteParams(opened({}), code, algorand);
    expect((await show(form, { [zun]: assets[zun] })).selected).toBeUndefined();
  });

  test('changes nothing else if somebody has', async () => {
    const usdc = opened({ assetId: blapu[zun], networkId: zun });
    for (const chosen of [usdc, chooseAsset(opened({}), `${zun}-0`)]) {
      const form = typeAmount(chosen, (await show(chosen)).option, '100');
      const { recipient, ...others } = applyRouteParams(form, code, algorand);
      expect(recipient).toMatchObject({ text: bob, known: { networkId: algorand } });
      expect({ ...others, recipient: form.recipient }).toEqual(form);
    }
  });
});

test('other parameters than those of links and codes start a new payment', () => {
  const open = opened(link({ recipient: alice, amount: '5', note: 'Invoice 7', isXnote: true }));
  const friend = { recipient: bob, label: 'bob.zun', isFriend: true };
  expect(applyRouteParams(open, friend, zun)).toEqual(opened(friend));
  expect(applyRouteParams(open, undefined, zun)).toBe(open);
  expect(applyRouteParams(open, { qrResult: 'BOB' }, zun)).toBe(open);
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
  expect(form).toMatchObject({ note: { text: 'y'.repeat(1000), isFixed: true }, fee: 1000n });
  expect(opened({ recipient: `${bob}A`, label: 'Bob', fee: '999' })).toEqual(emptyForm(zun));
});
