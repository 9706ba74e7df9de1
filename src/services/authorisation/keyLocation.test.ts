import {
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';

import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { SigningRequest } from '@/services/transactions/types';

const { running, account } = walletOnDevnet('key', 'to signer', 'to key', 'to stranger', 'lost');
const at = (name: string) => person(name).address;
/** The accounts are rekeyed on the inactive network, so their records don't contain it. */
const networkId = 'algorand-mainnet';

async function load() {
  return {
    ...(await import('@/services/accounts/MultiAccountWalletService')),
    ...(await import('@/services/keyStore/AccountSecureStorage')),
    ...(await import('@/services/transactions/TransactionService')),
    ...(await import('./TransactionAuthController')),
    ...(await import('./unifiedSigner')),
  };
}
let app: Awaited<ReturnType<typeof load>>;

beforeAll(async () => {
  app = await load();
  const accounts = app.MultiAccountWalletService;
  const device = { publicKey: '', signerDeviceId: 'signer', signerDeviceName: 'Old phone' };
  for (const name of ['signer', 'signer to key'])
    await accounts.addRemoteSignerAccount({ address: at(name), ...device });
  for (const name of ['watched', 'watched to key'])
    await accounts.addWatchAccount({ address: at(name) });
  const { secureStorage } = await import('@/platform/adapters');
  const { secretKeyOf } = await import('@/services/keyStore/records/accountStore');
  await secureStorage.deleteItem(secretKeyOf(account('lost').id));

  const { algorand } = running.devnet.world.chains;
  for (const { address } of await accounts.getAllAccounts())
    mintCoins(algorand, address, 5_000_000n);
  for (const name of ['to signer', 'to key', 'to stranger', 'signer to key', 'watched to key'])
    rekey(algorand, at(name), at(name.split(' ').at(-1)!));
});

async function payment(name: string) {
  const account = (await app.MultiAccountWalletService.findAccountByAddress(at(name)))!;
  const transferParams = { from: at(name), to: at('alice'), amount: 1000n, networkId } as const;
  const request: SigningRequest = { type: 'zun_transfer', account, transferParams };
  const controller = new app.TransactionAuthController();
  await controller.initializeSigningFlow(request);
  const state = controller.getState();
  controller.cleanup();
  const messages = await app.TransactionService.validateTransaction(transferParams, account);
  return { request, state, messages };
}

test.each(['key', 'to key', 'signer to key', 'watched to key'])(
  '"%s" needs the PIN, and can pay',
  async (name) => {
    const { request, state, messages } = await payment(name);
    expect(messages).toEqual([]);
    expect(state).toMatchObject({ state: 'authenticating', requiresPin: true });
    const { error } = await app.unifiedSigner.signTransaction({ ...request, pin: PIN });
    expect(error).toBeUndefined();
  },
);

test.each(['signer', 'to signer'])('"%s" shows a QR code for the signer phone', async (name) => {
  const { state, messages } = await payment(name);
  expect(messages).toEqual([]);
  expect(state).toMatchObject({ remoteSignerStatus: 'displaying_request' });
});

test.each([
  ['watched', 'Watch accounts cannot sign transactions'],
  ['to stranger', 'whose key is not in this wallet'],
  ['lost', 'is missing on this phone'],
])('"%s" cannot sign, and says why before any authorisation', async (name, reason) => {
  const { state, messages } = await payment(name);
  expect(messages).toEqual([
    expect.stringMatching(/^You do not have the necessary signing authority for this account\. /),
  ]);
  expect(messages[0]).toContain(reason);
  expect(state.state).toBe('error');
  expect(state.error?.message).toContain(reason);
});

test('what keeps the wallet from telling how to authorise is named', async () => {
  const broken = new Error('The storage is locked');
  jest.spyOn(app.AccountSecureStorage, 'isBiometricEnabled').mockRejectedValueOnce(broken);
  const { error } = (await payment('key')).state;
  expect(error?.message).toBe('Failed to determine auth requirements: The storage is locked');
});

test.each([
  [networkId, at('key')],
  ['zun-mainnet', undefined],
] as const)(
  'a batch for %s is signed with the key for that network',
  async (network, authAddress) => {
    const txn = makePaymentTxnWithSuggestedParamsFromObject({
      sender: at('to key'),
      receiver: at('alice'),
      amount: 5,
      suggestedParams: await running.NetworkService.getInstance(network).getSuggestedParams(),
    });
    const transactions = [{ txn: bytesToBase64(txn.toByte()) }];
    const { signedTransactions } = await app.unifiedSigner.signTransaction({
      type: 'batch_transaction',
      account: account('to key'),
      pin: PIN,
      walletConnectParams: { transactions, accountAddress: at('to key') },
    });
    const { sgnr } = decodeSignedTransaction(base64ToBytes(signedTransactions![0]!));
    expect(sgnr?.toString()).toBe(authAddress);
  },
);
