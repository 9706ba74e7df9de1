/*
 * Plays both sides of remote signing on a devnet: the wallet that shows a request, and the signer
 * phone that answers it. Alice's account is added as one whose key is on a signer, and `answer`
 * signs in the place of that phone with her secret key. Most tests open a flow with `openFlow`,
 * pass the response through `complete`, and then look at the controller's state and at the
 * transactions that reached the chain.
 */
import {
  assignGroupID,
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';

import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { AccountRecord } from '@/services/model/types';
import type { SigningRequest, WalletConnectTransaction } from '@/services/transactions/types';
import type { RemoteSignerRequest, RemoteSignerResponse } from '@/services/signer/protocol';

/**
 * Alice is left out here, since `beforeAll` adds her as the account of a remote signer.
 */
const { running } = walletOnDevnet('bob');
const [alice, bob, carol] = ['alice', 'bob', 'carol'].map(person) as [Person, Person, Person];
type Person = ReturnType<typeof person>;

let account: AccountRecord;
let openFlow: (request: Partial<SigningRequest>) => Promise<Controller>;
let service: typeof import('@/services/signer/RemoteSignerService').RemoteSignerService;
type Controller =
  import('@/services/authorisation/TransactionAuthController').TransactionAuthController;

beforeAll(async () => {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { TransactionAuthController } =
    await import('@/services/authorisation/TransactionAuthController');
  ({ RemoteSignerService: service } = await import('@/services/signer/RemoteSignerService'));
  account = await MultiAccountWalletService.addRemoteSignerAccount({
    address: alice.address,
    publicKey: '',
    signerDeviceId: 'signer',
    signerDeviceName: 'Old phone',
  });
  // Makes a new controller for each request. The request is spread last, so it could replace the
  // default account.
  openFlow = async (request) => {
    const controller = new TransactionAuthController();
    await controller.initializeSigningFlow({ account, ...request } as SigningRequest);
    return controller;
  };
});

/** The response of the signer phone. */
function answer({ id, txns }: RemoteSignerRequest, signer = alice): RemoteSignerResponse {
  // Signs each transaction with the one given key and ignores the auth address in the request. A
  // test for a rekeyed account therefore has to pass the right signer.
  const signed = txns.map(({ b }) =>
    decodeUnsignedTransaction(base64ToBytes(b)).signTxn(signer.secretKey),
  );
  return service.createSuccessResponse(id, signed);
}

/**
 * Needs a flow that already has a request. A test can pass its own `respond` to send something
 * other than the honest answer.
 */
async function complete(controller: Controller, respond = answer) {
  await controller.processRemoteSignerResponse(respond(controller.getRemoteSignerRequest()!));
  return controller.getState();
}

const payment = (amount: bigint): Partial<SigningRequest> => ({
  type: 'zun_transfer',
  transferParams: { from: alice.address, to: bob.address, amount, networkId: 'algorand-mainnet' },
});
/**
 * Looks only at the sender, so tests compare the count before and after instead of relying on an
 * absolute number.
 */
const sent = (chain: 'zun' | 'algorand') =>
  [...running.devnet.world.chains[chain].history.byId.values()].filter(
    ({ txn }) => txn.sender.toString() === alice.address,
  );

test('two equal payments are two transactions, on the requested network', async () => {
  const before = sent('algorand').length;
  const ids: (string | undefined)[] = [];
  for (let i = 0; i < 2; i++) {
    // `ids[0]` is undefined in the first round. In the second it is the id of the first payment,
    // which marks the equal payment as an intended repetition.
    const controller = await openFlow({ ...payment(7n), repeats: ids[0] });
    expect(controller.getState()).toMatchObject({
      state: 'signing',
      isRemoteSignerFlow: true,
      remoteSignerStatus: 'displaying_request',
    });
    expect(controller.getRemoteSignerRequest()).toMatchObject({
      net: 'algorand-mainnet', // the active network is the other one
      txns: [{ s: alice.address }],
      meta: { desc: 'ZUN Transfer' },
    });
    const { state, result } = await complete(controller);
    expect([state, result?.success]).toEqual(['completed', true]);
    ids.push(result?.transactionId);
  }
  // A second flow that merely returned the first payment's id would leave one element in the set.
  expect(new Set(ids).size).toBe(2);
  expect(sent('algorand').length).toBe(before + 2);
  const { TransactionTracker } = await import('@/services/transactions/paymentLimits');
  // The log may hold earlier payments, so only the last two entries are compared, the older one
  // first.
  const log = (await TransactionTracker.getTransactionCache()).slice(-2);
  expect(log.map(({ txHash, amount }) => [txHash, amount])).toEqual(ids.map((id) => [id, 7n]));
});

test('a response with another transaction is not submitted', async () => {
  const before = sent('algorand').length;
  const other = await openFlow(payment(1_000_000n));
  const controller = await openFlow(payment(8n));
  // Signs the request for 1,000,000 but gives the response the id of the pending request for 8.
  // The id thus matches, and only the signed transaction can give the mismatch away.
  const { state, error, remoteSignerError } = await complete(controller, ({ id }) => ({
    ...answer(other.getRemoteSignerRequest()!),
    id,
  }));
  expect(state).toBe('error');
  expect(error?.message).toBe('Response does not match the pending request');
  expect(remoteSignerError).toBe(error?.message);
  expect(sent('algorand').length).toBe(before);
});

test('the QR code can be shown again, and the response is still accepted', async () => {
  const controller = await openFlow(payment(23n));
  // Kept for comparison: going back from the scan must show an equal request, as the signer phone
  // may already have read the first QR code.
  const { remoteSignerRequest } = controller.getState();
  controller.startRemoteSignerScan();
  controller.showRemoteSignerRequest();
  expect(controller.getState()).toMatchObject({
    remoteSignerStatus: 'displaying_request',
    remoteSignerRequest,
  });
  controller.startRemoteSignerScan();
  expect((await complete(controller)).state).toBe('completed');
});

test('after cancelling while the QR code is shown, the same payment can be made again', async () => {
  const abandoned = await openFlow(payment(9n));
  // Taken before cancelling, so that a late response can still be made for the abandoned flow.
  const request = abandoned.getRemoteSignerRequest()!;
  abandoned.cancelRemoteSignerFlow();
  expect(abandoned.getState().error?.message).toBe('Remote signing cancelled by user');
  await expect(abandoned.processRemoteSignerResponse(answer(request))).rejects.toThrow(
    'No active remote signer flow',
  );
  // This request has no `repeats`, so it would fail if the cancelled payment still counted as
  // made.
  expect((await complete(await openFlow(payment(9n)))).state).toBe('completed');
});

test('a signed batch is returned and not submitted', async () => {
  const before = sent('zun').length;
  const suggestedParams =
    await running.NetworkService.getInstance('zun-mainnet').getSuggestedParams();
  const pay = (sender: Person) =>
    makePaymentTxnWithSuggestedParamsFromObject({
      sender: sender.address,
      receiver: carol.address,
      amount: 5n,
      suggestedParams,
    });
  // The group ID is part of the bytes that are signed, so it has to be assigned before Bob signs.
  const group = assignGroupID([pay(bob), pay(alice), pay(carol)]);
  const [bobs, own, carols] = group as [(typeof group)[0], (typeof group)[0], (typeof group)[0]];
  // The three entries differ in who signs: Bob's is signed already, Alice's names her as signer,
  // and the empty `signers` of Carol's says that nobody here should sign it.
  const transactions: WalletConnectTransaction[] = [
    { txn: bytesToBase64(bobs.signTxn(bob.secretKey)) },
    { txn: bytesToBase64(own.toByte()), signers: [alice.address] },
    { txn: bytesToBase64(carols.toByte()), signers: [] },
  ];
  const controller = await openFlow({
    type: 'batch_transaction',
    walletConnectParams: { transactions, accountAddress: alice.address },
  });
  expect(controller.getRemoteSignerRequest()!.txns).toHaveLength(1);
  const { state, result } = await complete(controller);
  expect(state).toBe('completed');
  // Ed25519 signatures are deterministic, so signing the same transaction again gives the exact
  // bytes to expect. The other two entries must come back unchanged.
  expect(result).toEqual({
    success: true,
    signedTransactions: [
      transactions[0]!.txn,
      bytesToBase64(own.signTxn(alice.secretKey)),
      transactions[2]!.txn,
    ],
  });
  expect(sent('zun').length).toBe(before);
});

test('unsupported requests are rejected before a QR code is shown', async () => {
  // `openFlow` resolves even though the request is refused; the failure shows only in the
  // controller's state.
  const controller = await openFlow({ type: 'keyreg' });
  expect(controller.getState()).toMatchObject({
    state: 'error',
    remoteSignerRequest: null,
    remoteSignerError: expect.stringContaining('cannot register participation keys'),
  });
});

test('the signer phone signs all transactions of a request or none, and works offline', async () => {
  const controller = await openFlow(payment(11n));
  const { txns, ...request } = controller.getRemoteSignerRequest()!;
  // The same transaction from Alice, but with Bob as auth address. The wallet under test has Bob's
  // key and not Alice's, so it can play the signer phone for this entry only.
  const byBob = { ...txns[0]!, a: bob.address };
  // Set up after the flow was opened, so a lookup made by the wallet side does not count. The spy
  // still calls the real method.
  const network = jest.spyOn(running.NetworkService.prototype, 'getAccountRekeyInfo');
  const progress = jest.fn();
  // The first entry can be signed and the second can't. `toEqual` would fail on a `sigs` property
  // with a value, so this also proves that Bob's signature is not handed out alone.
  expect(await service.signRequest({ ...request, txns: [byBob, ...txns] }, PIN, progress)).toEqual({
    v: 1,
    t: 'res',
    id: request.id,
    ts: expect.any(Number),
    ok: false,
    err: { c: 'FAILED', m: `No signing key found for address: ${alice.address}` },
  });
  // Progress is reported for the second entry too, although signing it fails.
  expect(progress.mock.calls).toEqual([
    [1, 2],
    [2, 2],
  ]);
  const { sigs } = await service.signRequest({ ...request, txns: [byBob] }, PIN);
  // A signed transaction names its signer in `sgnr` when that is not the sender, as here with
  // Alice as sender and Bob's key.
  expect(decodeSignedTransaction(base64ToBytes(sigs![0]!.b)).sgnr?.toString()).toBe(bob.address);
  expect(network).not.toHaveBeenCalled();
});

test('the request names the auth address of the network on which the account is rekeyed', async () => {
  const rekey = await openFlow({
    type: 'rekey',
    rekeyParams: {
      fromAddress: alice.address,
      rekeyToAddress: carol.address,
      networkId: 'zun-mainnet',
    },
  });
  expect((await complete(rekey)).state).toBe('completed');
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  // Carol's key now controls Alice's account on one network, so the wallet also has to know that a
  // signer holds it.
  await MultiAccountWalletService.addRemoteSignerAccount({
    address: carol.address,
    publicKey: '',
    signerDeviceId: 'signer',
    signerDeviceName: 'Old phone',
  });

  const { transferParams } = payment(10n);
  const onZun = await openFlow({
    type: 'zun_transfer',
    transferParams: { ...transferParams!, networkId: 'zun-mainnet' },
  });
  expect(onZun.getRemoteSignerRequest()!.txns).toMatchObject([{ a: carol.address }]);
  // From here on, Alice's own key no longer signs for her on this network, so Carol's key has to
  // answer.
  expect((await complete(onZun, (request) => answer(request, carol))).state).toBe('completed');

  const onAlgorand = await openFlow(payment(10n));
  // `expect.anything()` matches neither null nor undefined, so this passes whether `a` is absent
  // or undefined.
  expect(onAlgorand.getRemoteSignerRequest()!.txns[0]).not.toHaveProperty('a', expect.anything());
  expect((await complete(onAlgorand)).state).toBe('completed');
});
