/*
 * Checks when the wallet asks the network which key signs for an account, and that it doesn't go
 * on using an outdated answer. `open` starts a flow and returns a function that confirms it with
 * the PIN, so a test can change the chain or fail a request between the two steps. The tests count
 * calls of `getAccountRekeyInfo` or rekey an account, then look at the state in which the flow
 * ends.
 */
import { bytesToBase64, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import { rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { SigningRequest } from '@/services/transactions/types';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import type { TransactionAuthState } from './authState';

const { running, account } = walletOnDevnet('alice', 'bob', 'carol');
const networkId = 'zun-mainnet';
const [from, to] = [person('alice').address, person('bob').address];
const payment = (amount: bigint, sender = from): Partial<SigningRequest> => ({
  type: 'zun_transfer',
  transferParams: { from: sender, to, amount, networkId },
});

async function open(request: Partial<SigningRequest>) {
  const { TransactionAuthController } = await import('./TransactionAuthController');
  const controller = new TransactionAuthController();
  await controller.initializeSigningFlow({
    account: account('alice'),
    ...request,
  } as SigningRequest);
  // The returned function can be called again on the same controller, which is how a test makes a
  // second attempt.
  return () =>
    new Promise<TransactionAuthState>((resolve) => {
      // States before the first 'signing' are skipped, because on a second attempt the controller
      // can still hold the result of the previous one.
      let hasStarted = false;
      const unsubscribe = controller.subscribe((state) => {
        hasStarted ||= state.state === 'signing';
        const hasEnded = state.state === 'completed' || state.state === 'error';
        // A `ledgerError` also ends the wait, even though the state is then neither 'completed'
        // nor 'error'.
        if (!hasStarted || (!hasEnded && !state.ledgerError)) return;
        unsubscribe();
        resolve(state);
      });
      // Called after subscribing so that no change of state is missed. The result arrives through
      // the subscription, not through this promise.
      void controller.authenticateWithPin(PIN);
    });
}

async function batch(sender = from, rekeyTo?: string): Promise<Partial<SigningRequest>> {
  const suggestedParams = await running.NetworkService.getInstance(networkId).getSuggestedParams();
  const fields = { sender, receiver: to, amount: 5, rekeyTo, suggestedParams };
  const txn = bytesToBase64(makePaymentTxnWithSuggestedParamsFromObject(fields).toByte());
  // Both entries are the same transaction. If `rekeyTo` is given, signing it yields a transaction
  // that rekeys the sender once it is submitted.
  const walletConnectParams = { transactions: [{ txn }, { txn }], accountAddress: sender };
  return { type: 'batch_transaction', walletConnectParams };
}

test.each([
  ['a payment', async () => payment(77n)],
  ["a dApp's batch", () => batch()],
])('%s needs only one request for the auth address', async (_, makeRequest) => {
  // Made before the spy is set up, so that requests needed to build the batch are not counted.
  const request = await makeRequest();
  const readRekeyInfo = jest.spyOn(running.NetworkService.prototype, 'getAccountRekeyInfo');
  const confirm = await open(request);
  expect((await confirm()).state).toBe('completed');
  expect(readRekeyInfo).toHaveBeenCalledTimes(1);
});

test('if the network does not respond, no key is read, and the next attempt sends another request', async () => {
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const getPrivateKey = jest.spyOn(AccountSecureStorage, 'getPrivateKey');
  // The promise executor below runs at once and replaces this placeholder, which lets the test
  // decide when the request fails.
  let rejectRequest = (_: Error) => {};
  const readRekeyInfo = jest
    .spyOn(running.NetworkService.prototype, 'getAccountRekeyInfo')
    .mockReturnValueOnce(new Promise((_, reject) => (rejectRequest = reject)));
  const confirm = await open(payment(78n));
  const failed = confirm();
  // Fails the request only after the PIN was entered, while the confirmation is already under way.
  rejectRequest(new RequestFailure('timeout'));
  expect((await failed).ledgerError).toMatch('The network cannot be reached');
  expect(readRekeyInfo).toHaveBeenCalledTimes(1);
  expect(getPrivateKey).not.toHaveBeenCalled();

  expect((await confirm()).state).toBe('completed');
  // Only the first call was mocked, so the second attempt reaches the devnet and succeeds.
  expect(readRekeyInfo).toHaveBeenCalledTimes(2);
});

test('if an account is rekeyed during the authorisation, the payment fails, and the next one uses the new key', async () => {
  const { zun } = running.devnet.world.chains;
  const { address } = account('carol');
  const request = { ...payment(79n, address), account: account('carol') };
  const confirm = await open(request);
  // Has to come between opening and confirming: the flow has started with Carol's old key, which
  // the chain then refuses.
  rekey(zun, address, to);
  expect((await confirm()).result?.outcome?.status).toBe('refused');
  const again = await open(request);
  expect((await again()).state).toBe('completed');
});

test('a payment uses the new key as soon as a dApp has submitted the rekeying that was signed for it', async () => {
  const { address } = account('bob');
  const rekeying = await open({ ...(await batch(address, from)), account: account('bob') });
  const [signed] = (await rekeying()).result!.signedTransactions!;
  const request = { ...payment(80n, address), account: account('bob') };
  // Gives the wallet a chance to look up Bob's auth address while it is still the old one, an
  // answer that must not be used for the later payment.
  await open(request); // and closed again
  const body = Buffer.from(signed!, 'base64');
  // Goes straight to the node, as a dApp would do it, so the wallet is not told about the
  // rekeying.
  await fetch(`${running.devnet.url}/zun/algod/v2/transactions`, { method: 'POST', body });
  expect((await (await open(request))()).result?.outcome?.status).toBe('confirmed');
});
