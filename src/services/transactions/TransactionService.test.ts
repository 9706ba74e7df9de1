import type { SuggestedParams } from 'algosdk';

import { collectionNfts, collections } from '~/devnet/nfts';
import { approveToken, mintToken } from '~/devnet/contractActions';
import { mintCoins } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { giveManyAssets } from '~/devnet/seed/manyAssets';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { AccountRecord } from '@/services/model/types';
import type { SingleTransaction, TransactionRequest } from './types';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

const { running, account, injectFault, loseFirstRequests } = walletOnDevnet('alice', 'savings');
const [alice, bob, carol, dave, savings] = ['alice', 'bob', 'carol', 'dave', 'savings'].map(
  (name) => person(name).address,
) as [string, string, string, string, string];
const UNIT = 420069;
const PEARL = 40200077;
const AUSDC_ASA = 302190;

type Services = typeof import('./TransactionService') &
  typeof import('./create/Arc200TransactionService') &
  typeof import('./create/transfers') &
  typeof import('./send/journal/journal');
let services: Services;
beforeAll(async () => {
  services = {
    ...(await import('./TransactionService')),
    ...(await import('./create/Arc200TransactionService')),
    ...(await import('./create/transfers')),
    ...(await import('./send/journal/journal')),
  };
});

type NodeParams = Partial<SuggestedParams> & Pick<TransactionRequest, 'maxCost'>;

const payment: TransactionRequest = { from: alice, to: bob, amount: 5000n };

test.each([
  ['zun', {}],
  ['zun', { assetId: 0 }],
  ['asa', { assetId: 7 }],
  ['arc200', { contractId: 7 }],
  ['arc72', { contractId: 7, tokenId: 0n }],
  ['asa', { assetType: 'asa', contractId: 7 }],
] as const)('%s is sent for %j', (kind, fields) => {
  expect(services.determineAssetType({ ...payment, ...fields })).toBe(kind);
});

const nft = { ...payment, assetType: 'arc72', contractId: 7, tokenId: 1n } as const;
const asset = { ...payment, assetType: 'asa', assetId: 7 } as const;

// If the key ignored one of these fields, a payment could be replaced by an earlier one that was cached for the same
// key
test.each<[string, TransactionRequest, Partial<TransactionRequest>]>([
  ['sender', payment, { from: savings }],
  ['recipient', payment, { to: carol }],
  ['amount', payment, { amount: 5001n }],
  ['note', payment, { note: 'again' }],
  ['network', payment, { networkId: 'algorand-mainnet' }],
  ['asset', asset, { assetId: 8 }],
  ['contract', nft, { contractId: 8 }],
  ['NFT', nft, { tokenId: 0n }],
  ['kind', nft, { assetType: 'arc200' }],
])('requests with a different %s have different keys', (_, request, change) => {
  const { getTransactionCacheKey: keyOf } = services;
  expect(keyOf({ ...request })).toBe(keyOf(request));
  expect(keyOf({ ...request, ...change })).not.toBe(keyOf(request));
});

test('a repeated request returns the same transaction, unless it costs more than the user has seen', async () => {
  const build = async (request: TransactionRequest) =>
    ((await services.TransactionService.buildTransaction(request)) as SingleTransaction).txn;
  const { zun } = running.devnet.world.chains;
  zun.feePerByte = 12n;
  const expensive = await build(payment);
  zun.feePerByte = 0n;
  expect((await build({ ...payment })).txID()).toBe(expensive.txID());
  const { fee } = await build({ ...payment, maxCost: 1000n });
  expect([expensive.fee > 1000n, fee]).toEqual([true, 1000n]);
});

test.each([
  ['fee', { fee: 300 }, 'unusually high fee'],
  ['fee that the user has not seen', { fee: 20 }, 'unusually high fee'],
  [
    'fee above the one that the user has seen',
    { fee: 2, maxCost: 1000n },
    'higher fee than the one shown',
  ],
  ['minimum fee', { minFee: 2_000_000 }, 'unusually high fee'],
  ['network', { genesisHash: new Uint8Array(32) }, 'belongs to another network'],
  ['round', { firstValid: 10n ** 9n }, 'at another round than the network'],
])(
  'parameters of a node with a wrong %s are refused',
  async (_, { maxCost, ...nodeParams }: NodeParams, message) => {
    const usual = await running.NetworkService.getInstance().getSuggestedParams();
    jest
      .spyOn(running.NetworkService.prototype, 'getSuggestedParams')
      .mockResolvedValue({ ...usual, ...nodeParams });
    const request = { ...payment, maxCost, note: 'from a strange node'.repeat(50) };
    await expect(services.TransactionService.buildTransaction(request)).rejects.toThrow(message);
  },
);

test('a token balance that can’t be read is not reported as missing', async () => {
  const request = { ...payment, assetType: 'arc200', contractId: UNIT, amount: 3n } as const;
  const check = () => services.TransactionService.validateTransaction(request, account('alice'));
  await injectFault({ path: '/lodan/*', kind: 'status', status: 404 });
  expect(await check()).toEqual([]); // the balance is read from the contract itself
  await injectFault({ path: '/zun/algod/*/simulate', kind: 'status', status: 400 });
  expect(await check()).toContain('Your token balance could not be checked. Try again later.');
});

describe('while the network is busy', () => {
  const zun = () => running.devnet.world.chains.zun;
  afterEach(() => void (zun().feePerByte = 0n));

  const ownNft = () => {
    const nfts = collections(zun()).flatMap((collection) => collectionNfts(zun(), collection));
    const { contractId, tokenId } = nfts.find(({ owner }) => owner === alice)!;
    return { assetType: 'arc72', amount: 0n, contractId, tokenId } as const;
  };

  test.each<[string, () => Partial<TransactionRequest>]>([
    ['a payment', () => ({})],
    ['a payment that another key signs', () => ({ from: savings, note: 'a'.repeat(900) })],
    ['an asset', () => ({ assetType: 'asa', assetId: AUSDC_ASA, amount: 1n })],
    ['a token', () => ({ assetType: 'arc200', contractId: UNIT, amount: 1n, to: dave })],
    ['an NFT', ownNft],
  ])('%s pays the current fee, but never more than the user has seen', async (_, fields) => {
    const { TransactionService } = services;
    const request = { ...payment, amount: 7000n, ...fields() };
    zun().feePerByte = 12n;
    const { fee: maxCost } = await TransactionService.estimateTransactionCost(request);
    const shown = { ...request, maxCost };
    const signer = { address: request.from };

    const before = await running.NetworkService.getInstance().getCoinAmount(request.from);
    zun().feePerByte = 30n;
    await expect(TransactionService.sendTransaction(shown, signer, PIN)).rejects.toThrow(
      'higher fee than the one shown',
    );
    expect(await running.NetworkService.getInstance().getCoinAmount(request.from)).toBe(before);

    zun().feePerByte = 12n;
    const outcome = await TransactionService.sendTransaction(shown, signer, PIN);
    expect(outcome).toMatchObject({ status: 'confirmed' });
    const after = await running.NetworkService.getInstance().getCoinAmount(request.from);
    const cost = before - after - (request.assetType ? 0n : request.amount);
    expect(cost).toBeGreaterThan(2000n);
    expect(cost).toBeLessThanOrEqual(maxCost);
  });

  test.each<[string, Partial<TransactionRequest>]>([
    ['a payment', { assetType: 'zun' }],
    ['a token', { assetType: 'arc200', contractId: UNIT }],
  ])(
    'if the fee of %s is too high, the balance is not reported as the reason',
    async (_, fields) => {
      zun().feePerByte = 300n;
      const request = { ...payment, ...fields };
      const check = services.TransactionService.validateTransaction(request, account('alice'));
      expect(await check).toEqual([expect.stringContaining('unusually high fee')]);
    },
  );
});

test("the check before a transfer refuses somebody else's NFT", async () => {
  const { zun } = running.devnet.world.chains;
  const nfts = collections(zun).flatMap((collection) => collectionNfts(zun, collection));
  const check = (isOwn: boolean) => {
    const { contractId, tokenId } = nfts.find(({ owner }) => (owner === alice) === isOwn)!;
    const request = { ...payment, assetType: 'arc72', amount: 0n, contractId, tokenId } as const;
    return services.TransactionService.validateTransaction(request, account('alice'));
  };
  expect(await check(false)).toEqual(['This NFT belongs to another account']);
  expect(await check(true)).toEqual([]);
});

test('a group of claims pays the minimum balance of the contract once for a new holder', async () => {
  const { zun } = running.devnet.world.chains;
  mintToken(zun, UNIT, carol, 900n);
  for (const owner of [bob, carol]) approveToken(zun, UNIT, owner, savings, 500n);
  const claims = [bob, carol].map((from) => ({
    contractId: UNIT,
    from,
    to: savings,
    amount: 400n,
    sender: savings,
  }));
  const group = await services.Arc200TransactionService.buildBatchClaimTransactionGroup(claims);
  expect(group.transactions.map(({ type }) => type)).toEqual(['pay', 'appl', 'appl']);

  const { SecureKeyManager } = await import('@/services/secure/SecureKeyManager');
  const signed = await SecureKeyManager.signTransactions(group.transactions, savings, PIN);
  await running.NetworkService.getInstance().submitTransaction(signed);
  const { assets } = await running.NetworkService.getInstance().getAccountBalance(savings);
  expect(assets.find(({ assetId }) => assetId === UNIT)?.amount).toBe(800n);

  // By now the spender and the owner hold the token, but the recipient doesn't
  const forAnother = { ...claims[0]!, to: person('erin').address, amount: 1n };
  for (const { transactions } of [
    await services.Arc200TransactionService.buildArc200TransferFromGroup(forAnother),
    await services.Arc200TransactionService.buildBatchClaimTransactionGroup([forAnother]),
  ])
    expect(transactions.map(({ type }) => type)).toEqual(['pay', 'appl']);

  await expect(
    services.Arc200TransactionService.buildArc200TransferFromGroup(claims[0]!),
  ).rejects.toThrow('The contract refused it.'); // the remaining allowance is 100

  const [spent, fine] = claims.map((claim, i) => ({ ...claim, amount: i ? 1n : 400n }));
  await expect(
    services.Arc200TransactionService.buildBatchClaimTransactionGroup([fine!, spent!]),
  ).rejects.toMatchObject({ claims: [spent] });

  const many = Array.from({ length: 17 }, () => ({ ...claims[0]!, amount: 1n }));
  await expect(
    services.Arc200TransactionService.buildBatchClaimTransactionGroup(many),
  ).rejects.toThrow('at most 16 can go together');
});

test('claims that exceed the allowance or the balance only together are refused before they are signed', async () => {
  const { zun } = running.devnet.world.chains;
  const erin = person('erin').address;
  const holder = person('holder').address;
  mintToken(zun, UNIT, holder, 1n); // the first tokens would need another transaction
  approveToken(zun, UNIT, bob, erin, 100n);
  const claim = { contractId: UNIT, from: bob, to: holder, amount: 60n, sender: erin };
  const build = (...claims: (typeof claim)[]) =>
    services.Arc200TransactionService.buildBatchClaimTransactionGroup(claims);
  mintCoins(zun, erin, 10_000_000n);
  expect((await build(claim)).transactions).toHaveLength(1);
  const second = { ...claim, amount: 50n };
  await expect(build(claim, second)).rejects.toMatchObject({ claims: [second] });

  // Enough for the minimum balance of one contract, but not of two
  const spare = 40_000n;
  zun.ledger.changeAccount(erin, { balance: zun.ledger.minBalance(erin) + spare });
  approveToken(zun, PEARL, bob, erin, 100n);
  const newHolder = person('newcomer').address;
  const claimsOfTwoTokens = [UNIT, PEARL].map((contractId) => ({
    ...claim,
    contractId,
    to: newHolder,
  }));
  await expect(build(claimsOfTwoTokens[0]!)).resolves.toBeDefined();
  await expect(build(...claimsOfTwoTokens)).rejects.toThrow('lacks 0.021 ZUN for this');
});

test.each<[string, Partial<TransactionRequest>]>([
  ['coins', {}],
  ['an asset', { assetId: AUSDC_ASA }],
  ['a token', { contractId: UNIT }],
])('a payment of %s can be signed although requests were lost', async (_, fields) => {
  const { TransactionService } = services;
  const request = { ...payment, networkId: 'zun-mainnet', ...fields } as const;
  loseFirstRequests();
  expect(await TransactionService.validateTransaction(request, account('alice'))).toEqual([]);
  await expect(TransactionService.buildTransaction(request)).resolves.toBeDefined();
});

test('a claim can be signed although requests were lost', async () => {
  const claim = { contractId: UNIT, from: bob, to: alice, amount: 1n, sender: alice };
  approveToken(running.devnet.world.chains.zun, UNIT, bob, alice, 1n);
  loseFirstRequests();
  const building = services.Arc200TransactionService.buildBatchClaimTransactionGroup([claim]);
  await expect(building).resolves.toBeDefined();
});

test.each(['zun-mainnet', undefined] as const)(
  'a payment stays on its network (%s) if the user switches to another one meanwhile',
  async (networkId) => {
    const active = running.NetworkService.getInstance();
    const amount = networkId ? 8001n : 8002n;
    const path = '/zun/algod/v2/transactions';
    await injectFault({ path, method: 'POST', kind: 'responseLost', times: 1 });
    await injectFault({ path: `${path}/pending/*`, kind: 'dropped', times: 2 });
    try {
      const request = { ...payment, amount, networkId };
      const sending = services.TransactionService.sendTransaction(request, account('alice'), PIN, {
        onNetworkSubmit: () => void active.switchNetwork('algorand-mainnet'),
      });
      await active.switchNetwork(networkId ? 'zun-mainnet' : 'algorand-mainnet');
      const { transactionId: id } = await sending;
      const { history } = running.devnet.world.chains.zun;
      expect(history.of(alice).find((sent) => sent.id === id)?.txn.payment?.amount).toBe(amount);
    } finally {
      await active.switchNetwork('zun-mainnet');
    }
  },
);

test.each<[string, Partial<TransactionRequest>, string[]]>([
  ['a valid payment', {}, []],
  ['dust', { amount: 999n }, ['Minimum transaction amount is 0.001 ZUN']],
  [
    'more than the balance',
    { amount: 10n ** 30n, networkId: 'algorand-mainnet' },
    [
      'Insufficient ALGO balance',
      'Transaction would violate minimum balance requirement',
      expect.stringContaining('minimum balance of 0.70 ALGO'),
    ],
  ],
  [
    'an asset to which the recipient has not opted in',
    { assetType: 'asa', assetId: AUSDC_ASA, to: dave, amount: 1n },
    [
      `Recipient must opt-in to receive Aramid USDC (Asset ID: ${AUSDC_ASA}). The recipient needs to add this asset to their account before they can receive it.`,
    ],
  ],
  [
    'more than the token balance',
    { assetType: 'arc200', contractId: UNIT, amount: 10n ** 30n },
    ['Insufficient ARC-200 token balance'],
  ],
  [
    'a note that is too long for nodes',
    { note: '€'.repeat(334) },
    ['Note is too long: 1002 bytes, and at most 1000 are possible'],
  ],
  ['an invalid address', { to: 'BOB', assetType: 'zun' }, ['Invalid recipient address']],
])('%s is checked before it is sent', async (_, fields, messages) => {
  const request = { ...payment, assetType: 'zun' as const, ...fields };
  expect(await services.TransactionService.validateTransaction(request, account('alice'))).toEqual(
    messages,
  );
});

test.each([
  ['asa', { assetId: AUSDC_ASA }, 999n, 'Insufficient ZUN balance for transaction fee'],
  [
    'arc200',
    { contractId: UNIT },
    999n,
    'Insufficient ZUN balance for ARC-200 transfer fees and MBR',
  ],
] as const)(
  'the minimum balance can’t be used for the fee of an %s transfer',
  async (assetType, token, spare, message) => {
    const known = await running.NetworkService.getInstance().getNodeAccount(alice);
    const check = (amount: bigint) => {
      jest
        .spyOn(running.NetworkService.prototype, 'getNodeAccount')
        .mockResolvedValue({ ...known, amount: known.minBalance + amount });
      const request = { ...payment, assetType, ...token, amount: 1n };
      return services.TransactionService.validateTransaction(request, account('alice'));
    };
    const missing = expect.stringContaining('lacks 0.000001 ZUN for this');
    expect(await check(spare)).toEqual([message, missing]);
    expect(await check(1_000_000n)).toEqual([]);
  },
);

test('the check of a payment loads neither the amounts nor the names of the thousand assets of its recipient', async () => {
  const { zun } = running.devnet.world.chains;
  giveManyAssets(running.devnet.world, zun, bob, 1000);
  const fetch = jest.spyOn(globalThis, 'fetch');
  const request = {
    ...payment,
    assetType: 'asa',
    assetId: AUSDC_ASA,
    to: bob,
    amount: 1n,
  } as const;
  expect(await services.TransactionService.validateTransaction(request, account('alice'))).toEqual(
    [],
  );
  const asked = fetch.mock.calls.map(([url]) => new URL(String(url)).pathname);
  expect(asked.filter((path) => /\/v2\/assets\//.test(path) || path.endsWith(bob))).toEqual([]);
});

test('a payment with an unknown outcome can be repeated, although the balance is too low for a second one', async () => {
  const { TransactionService } = services;
  const { zun } = running.devnet.world.chains;
  const spare = zun.ledger.balance(alice) - zun.ledger.minBalance(alice);
  const request = { ...payment, assetType: 'zun' as const, amount: (spare * 2n) / 3n };
  const check = () => TransactionService.validateTransaction(request, account('alice'));
  const send = () => TransactionService.sendTransaction(request, account('alice'), PIN);
  await TransactionService.buildTransaction(request);
  await injectFault({ path: '/zun/algod/v2/transactions', method: 'POST', kind: 'responseLost' });
  await injectFault({ path: '/zun/*/transactions/*', method: 'GET', kind: 'status', status: 503 });
  expect(await send()).toMatchObject({ status: 'unknown' });
  await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });

  expect(await check()).toEqual([]);
  expect(await send()).toMatchObject({ status: 'confirmed', isEarlier: true });
  expect(await check()).toContain('Insufficient ZUN balance');
});

test('a transfer from an account without its key is refused with an explanation', async () => {
  const watched = { ...account('alice'), address: carol, type: 'watch' } as AccountRecord;
  const request = { ...payment, from: carol, assetType: 'zun' as const };
  await injectFault({ path: '/zun/algod/v2/accounts/*', kind: 'status', status: 503 });
  expect(await services.TransactionService.validateTransaction(request, watched)).toEqual([
    'The network is not answering properly at the moment. Try again in a while.',
    'You do not have the necessary signing authority for this account. This account is not in the wallet.',
  ]);
});

test('a rekeying is refused if nobody could sign afterwards', async () => {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { TransactionService } = services;
  const wallet = (await MultiAccountWalletService.getCurrentWallet())!;
  const check = (from: string, to: string, accounts = wallet.accounts) =>
    TransactionService.validateRekeyTransaction(from, to, { ...wallet, accounts });

  expect(await check(alice, savings)).toEqual([]);
  expect(await check(alice, alice)).toEqual(['Cannot rekey an account to itself']);
  expect(await check(savings, alice)).toEqual(['Account is already rekeyed to this address']);
  expect(await check(alice, bob)).toEqual([
    'Target address must be a standard, Ledger, or airgap signer account in your wallet',
  ]);

  // Alice's key signs for the savings account. She may give it back to its own key, wherever that is
  expect(await check(savings, savings)).toEqual([]);
  const onlyWatched = wallet.accounts.map((own) =>
    own.address === savings ? ({ ...own, type: 'watch', source: 'x' } as AccountRecord) : own,
  );
  expect(await check(savings, savings, onlyWatched)).toEqual([]);
});
