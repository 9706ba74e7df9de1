import { approveToken } from '~/devnet/contractActions';
import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { generalStorage } from '@/platform/storage/generalStorage';

const [DUST, PEARL] = [40200001, 40200077];
const { running, injectFault } = networkOnDevnet();
let store: typeof import('./claimableStore').useClaimableStore.getState;

beforeAll(async () => {
  store = (await import('./claimableStore')).useClaimableStore.getState;
});
afterEach(() => store().clearCache());

const item = (id: string) => store().claimableItems.find((found) => found.id === id);

test.each([
  [100_000_000n, true],
  [100_000_001n, false],
  [0n, undefined],
])('an allowance of %s of an owner with 100000000 is claimable: %s', async (amount, expected) => {
  approveToken(running.devnet.world.chains.zun, PEARL, bob, carol, amount);
  await store().fetchApprovals(carol);
  expect(item(`${PEARL}_${bob}`)?.isClaimable).toBe(expected);
});

test('names of owners are also loaded while the name service is disabled', async () => {
  const ilumo = (await import('@/services/network/names/ilumo')).IlumoService.getInstance();
  ilumo.setEnabled(false);
  await store().fetchApprovals(alice);
  expect(item(`${DUST}_${bob}`)).toMatchObject({ ownerIlumoName: 'bob.zun', tokenDecimals: 18 });
  expect(ilumo.isServiceEnabled()).toBe(false);
});

test('without token data the decimals are unknown; a failed load keeps the list', async () => {
  await injectFault({ path: '/lodan/arc200/tokens', kind: 'status', status: 503 });
  await store().fetchApprovals(alice);
  const bare = { tokenName: `Token ${DUST}`, decimalsUnknown: true, isClaimable: true };
  expect(item(`${DUST}_${bob}`)).toMatchObject(bare);

  await injectFault({ path: '/lodan/arc200/approvals', kind: 'status', status: 503 });
  await store().fetchApprovals(alice);
  expect(store().lastError).toMatch('Failed to fetch ARC-200 approvals');
  expect(store().claimableItems).toHaveLength(4);
});

const unknownDecimals = { tokenDecimals: 0, decimalsUnknown: true };

test.each([
  ['an unreadable amount', { decimals: -1 }, unknownDecimals],
  ['an unreadable amount', { decimals: 1e9 }, unknownDecimals],
  ['the symbol of a coin', { decimals: 6, symbol: 'ZUN™' }, { tokenSymbol: `ZUN™ #${DUST}` }],
])('a token cannot have %s: %j', async (_, token, expected) => {
  const { LodanApiService } = await import('@/services/network/api/lodan');
  jest
    .spyOn(LodanApiService.getInstance(), 'getArc200TokensMetadata')
    .mockResolvedValueOnce({ tokens: [{ contractId: DUST, ...token }] } as never);
  await store().fetchApprovals(alice);
  expect(item(`${DUST}_${bob}`)).toMatchObject(expected);
});

test('each account has its own allowances and hidden ones, also when loads overlap', async () => {
  await generalStorage.setItem(`@claimable/hidden/${bob}`, '{no');
  await store().fetchApprovals(alice);
  await store().hideApproval('one');

  const loads = [store().fetchApprovals(alice), store().fetchApprovals(bob)];
  expect(store().claimableItems).toEqual([]);
  await Promise.all(loads);
  expect(store()).toMatchObject({ claimableItems: [], hiddenApprovals: new Set() });

  await store().fetchApprovals(alice);
  expect([...store().hiddenApprovals]).toEqual(['one']);
});

test.each([
  ['the first load answers after the second has failed', [1, 0], [false, true], 4, null],
  ['the first load fails after the second has answered', [1, 0], [true, false], 4, null],
  ['the second load fails after the first has answered', [0, 1], [false, true], 4, '503'],
] as const)('%s', async (_, order, fails, count, lastError) => {
  const { LodanApiService } = await import('@/services/network/api/lodan');
  const lodan = LodanApiService.getInstance();
  const response = await lodan.getArc200ApprovalsForSpender(alice);
  const responses = [
    Promise.withResolvers<typeof response>(),
    Promise.withResolvers<typeof response>(),
  ];
  const getApprovals = jest.spyOn(lodan, 'getArc200ApprovalsForSpender');
  for (const { promise } of responses) getApprovals.mockReturnValueOnce(promise);
  const loads = [store().fetchApprovals(alice), store().fetchApprovals(alice)];
  for (const place of order) {
    const { resolve, reject } = responses[place]!;
    if (fails[place]) reject(new Error('503'));
    else resolve(response);
    await loads[place];
  }
  expect(store()).toMatchObject({ isLoading: false, lastError });
  expect(store().claimableItems).toHaveLength(count);
});

test('a claimed allowance is not claimable again while the indexer still lists it', async () => {
  const { zun } = running.devnet.world.chains;
  await store().fetchApprovals(alice);
  const pearl = item(`${PEARL}_${bob}`)!;
  store().markClaimed([pearl], 'ID');
  await store().fetchApprovals(alice);
  expect(item(pearl.id)).toMatchObject({ isClaimable: false, isWaiting: true });

  const { LodanApiService } = await import('@/services/network/api/lodan');
  const { approvals } = store();
  approveToken(zun, PEARL, bob, alice, 0n); // a claim uses up the allowance
  const lag = jest
    .spyOn(LodanApiService.getInstance(), 'getArc200ApprovalsForSpender')
    .mockResolvedValue({ approvals } as never);
  await store().fetchApprovals(alice);
  expect(item(pearl.id)).toBeUndefined();

  lag.mockRestore();
  approveToken(zun, PEARL, bob, alice, 5n);
  await store().fetchApprovals(alice);
  expect(item(pearl.id)).toMatchObject({ amount: 5n, isClaimable: true });
  approveToken(zun, PEARL, bob, alice, BigInt(pearl.amount));
});

test('what a claim has not brought after all is claimable again at once', async () => {
  const { lateOutcomes } = await import('@/services/transactions/lateOutcomes');
  await store().fetchApprovals(alice);
  const pearl = item(`${PEARL}_${bob}`)!;
  store().markClaimed([pearl], 'CLAIM');
  await store().fetchApprovals(alice);
  const fetching = jest.spyOn(store(), 'fetchApprovals');
  const correct = async (transactionId: string) => {
    lateOutcomes.emit('corrected', { transactionId, address: alice, status: 'expired' });
    await Promise.all(fetching.mock.results.map(({ value }) => value));
  };
  await correct('ANOTHER');
  expect(item(pearl.id)).toMatchObject({ isWaiting: true });
  await correct('CLAIM');
  expect(item(pearl.id)).toMatchObject({ isClaimable: true });
});

test('a reset clears the store, also if a load was running', async () => {
  const { runCleanups } = await import('@/services/reset/cleanups');
  await Promise.all([store().fetchApprovals(alice), runCleanups()]);
  expect(store()).toMatchObject({ claimableItems: [], currentAccountAddress: null });
});
