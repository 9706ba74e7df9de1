import { TransactionType } from 'algosdk';

import { createAsset, mintCoins, giveAsset, transaction } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';

const { running, account, injectFault } = walletOnDevnet('alice');

type Services = typeof import('./asaOptIn') &
  typeof import('./asaOptOut') &
  typeof import('@/services/secure/SecureKeyManager');
let services: Services;
beforeAll(async () => {
  services = {
    ...(await import('./asaOptIn')),
    ...(await import('./asaOptOut')),
    ...(await import('@/services/secure/SecureKeyManager')),
  };
});

const algorand = 'algorand-mainnet';
const chain = () => running.devnet.world.chains.algorand;
const holding = (id: number) => chain().ledger.holdings.of(account('alice').address).get(id);
const newAsset = () =>
  createAsset(chain(), { name: 'Thing', unitName: 'THG', decimals: 2, total: 1000n });

test('opt-in and opt-out use the network of the asset, not the active one', async () => {
  const { submitAsaOptIn, submitAsaOptOut, validateAsaOptIn, validateAsaOptOut } = services;
  const { address } = account('alice');
  const id = newAsset();
  await expect(validateAsaOptIn(address, id, algorand)).resolves.toEqual({
    valid: true,
    mbrCost: 100_000n,
  });
  await submitAsaOptIn(id, address, algorand, PIN);
  expect(holding(id)).toMatchObject({ amount: 0n });
  await expect(submitAsaOptIn(id, address, algorand, PIN)).resolves.toMatchObject({
    status: 'inEffect',
  });

  await expect(validateAsaOptOut(address, id, algorand)).resolves.toEqual({
    valid: true,
    amount: 0n,
  });
  await submitAsaOptOut(id, address, algorand, PIN);
  expect(holding(id)).toBeUndefined();
  await expect(validateAsaOptOut(address, id, algorand)).resolves.toMatchObject({
    valid: false,
    error: 'Not opted into this asset',
  });
});

test('an asset that was destroyed can still be removed', async () => {
  const { address } = account('alice');
  const sender = person('bob').address;
  const thing = { name: 'Gone', unitName: 'GONE', decimals: 0, total: 1n };
  const id = createAsset(chain(), { ...thing, creator: sender, manager: sender });
  giveAsset(chain(), id, address, 0n);
  const assetConfigParams = { assetIndex: id };
  chain().apply([transaction(chain(), { type: TransactionType.acfg, sender, assetConfigParams })]);
  await services.submitAsaOptOut(id, address, algorand, PIN);
  expect(holding(id)).toBeUndefined();
});

test('an opt-in that a node has accepted but that is not confirmed is not reported as confirmed', async () => {
  jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValueOnce(new Error('Transaction not confirmed after 10 rounds'));
  await expect(
    services.submitAsaOptIn(newAsset(), account('alice').address, algorand, PIN),
  ).resolves.toMatchObject({ status: 'pending' });
});

test('an opt-in that has to wait for an opt-out says so', async () => {
  const task = [newAsset(), account('alice').address, algorand, PIN] as const;
  await services.submitAsaOptIn(...task);
  jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValueOnce(new Error('Transaction not confirmed after 10 rounds'));
  chain().isCongested = true;
  await services.submitAsaOptOut(...task);
  const outcome = await services.submitAsaOptIn(...task);
  chain().isCongested = false;
  expect(outcome).toMatchObject({ status: 'overtaken', summary: 'remove Thing on Algorand' });
});

test('whoever keeps an asset after all is only told so once its removal can’t arrive any more', async () => {
  const { submitAsaOptIn, submitAsaOptOut } = services;
  const task = [newAsset(), account('alice').address, algorand, PIN] as const;
  await submitAsaOptIn(...task);
  let removal: Uint8Array | Uint8Array[] = [];
  const node = jest
    .spyOn(running.NetworkService.prototype, 'sendRawTransaction')
    .mockImplementation(async (signed) => {
      removal = signed;
      throw new Error('The connection was lost');
    });
  expect(await submitAsaOptOut(...task)).toMatchObject({ status: 'unknown' });
  node.mockRestore();
  expect(await submitAsaOptIn(...task)).toMatchObject({ status: 'confirmed' });
  const network = running.NetworkService.getInstance(algorand);
  await expect(network.sendRawTransaction(removal)).rejects.toThrow();
  expect(holding(task[0])).toBeDefined();
});

test('an opt-in is sent again if an earlier one with unknown outcome was reversed since', async () => {
  const { submitAsaOptIn, submitAsaOptOut } = services;
  const task = [newAsset(), account('alice').address, algorand, PIN] as const;
  await injectFault({ path: '*/algod/v2/transactions', kind: 'responseLost', times: 1 });
  await injectFault({ path: '*/pending/*', kind: 'dropped', times: 4 });
  await expect(submitAsaOptIn(...task)).resolves.toMatchObject({ status: 'unknown' });
  await submitAsaOptOut(...task);
  await expect(submitAsaOptIn(...task)).resolves.toMatchObject({ status: 'confirmed' });
  expect(holding(task[0])).toBeDefined();
});

test('an opt-in with unknown outcome holds back no other one, not even while the indexer is down', async () => {
  const task = [newAsset(), account('alice').address, algorand, PIN] as const;
  await injectFault({
    path: '*/algod/v2/transactions',
    method: 'POST',
    kind: 'status',
    status: 503,
    times: 1,
  });
  await injectFault({ path: '*/indexer/*', kind: 'status', status: 503 });
  await expect(services.submitAsaOptIn(...task)).resolves.toMatchObject({ status: 'unknown' });
  await expect(services.submitAsaOptIn(...task)).resolves.toMatchObject({ status: 'confirmed' });
  await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
});

test('an opt-out never gives away more than the user agreed to', async () => {
  const { SecureKeyManager, submitAsaOptOut, validateAsaOptOut } = services;
  const { address } = account('alice');
  const id = newAsset();
  giveAsset(chain(), id, address, 5n);
  await expect(validateAsaOptOut(address, id, algorand)).resolves.toMatchObject({
    warning: 'You have a balance of 5 units. This will be sent back to the asset creator.',
    amount: 5n,
  });
  // More is received while the Ledger waits for the confirmation, or the node reported an old balance
  const sign = SecureKeyManager.signTransactions.bind(SecureKeyManager);
  jest.spyOn(SecureKeyManager, 'signTransactions').mockImplementationOnce(async (...task) => {
    const signed = await sign(...task);
    giveAsset(chain(), id, address, 1n);
    return signed;
  });
  await expect(submitAsaOptOut(id, address, algorand, PIN, 5n)).rejects.toThrow(
    'holds more of this asset than was shown',
  );
  expect(holding(id)).toMatchObject({ amount: 6n });
  await expect(submitAsaOptOut(id, address, algorand, PIN, 5n)).rejects.toThrow(
    'You have received more',
  );
  await submitAsaOptOut(id, address, algorand, PIN, 6n);
  expect(holding(id)).toBeUndefined();
});

test.each([
  [201_000n, { valid: true, mbrCost: 100_000n }],
  [
    200_999n,
    {
      valid: false,
      mbrCost: 100_000n,
      error:
        'Insufficient balance for opt-in. Need 0.1 ALGO for minimum balance requirement and 0.001 ALGO for the fee. Your account lacks 0.000001 ALGO for this and for the minimum balance of 0.10 ALGO that it has to keep.',
    },
  ],
])(
  'the check considers the minimum balance of an account with %p base units',
  async (amount, expected) => {
    const { address, mnemonic } = person(`owner of ${amount}`);
    const { MultiAccountWalletService } =
      await import('@/services/accounts/MultiAccountWalletService');
    await MultiAccountWalletService.importStandardAccount({ mnemonic });
    mintCoins(chain(), address, amount);
    await expect(services.validateAsaOptIn(address, newAsset(), algorand)).resolves.toEqual(
      expected,
    );
  },
);
