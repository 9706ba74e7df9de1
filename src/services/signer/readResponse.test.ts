/*
 * Checks that a signer's response is accepted only if it holds the requested transactions with
 * valid signatures. Two payments by alice are signed while the module loads, and `respond` wraps
 * signed bytes in a success response whose fields a case can override. `read` builds the matching
 * request and hands both to `readResponse`. The table then spoils one aspect of the response per
 * row and expects a certain message, which also shows which check stopped it.
 */
import {
  bytesToBase64,
  decodeSignedTransaction,
  encodeMsgpack,
  SignedTransaction,
  Transaction,
  TransactionType,
} from 'algosdk';

import { person } from '~/devnet/people';
import type { RemoteSignerResponse } from './protocol';
import { readResponse } from './readResponse';
import { RemoteSignerService } from './RemoteSignerService';

const [alice, mallory] = [person('alice'), person('mallory')];

const payment = (amount: number, receiver = alice.address) =>
  new Transaction({
    type: TransactionType.pay,
    sender: alice.address,
    paymentParams: { receiver, amount },
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisHash: new Uint8Array(32).fill(1),
    },
  });
const wanted = [payment(1), payment(2)];
const signed = wanted.map((transaction) => transaction.signTxn(alice.secretKey));

const respond = (transactions: Uint8Array[], changes: Partial<RemoteSignerResponse> = {}) => ({
  ...RemoteSignerService.createSuccessResponse('request', transactions),
  ...changes,
});
const read = async (response: RemoteSignerResponse) => {
  // The request's id is replaced by the one `respond` uses, so the id check passes unless a case
  // changes the response's id.
  const request = await RemoteSignerService.createSigningRequest(wanted, []);
  return readResponse(response, { ...request, id: 'request' });
};
/** The second transaction with some parts replaced. */
const withParts = (parts: Partial<SignedTransaction>) =>
  encodeMsgpack(new SignedTransaction({ ...decodeSignedTransaction(signed[1]!), ...parts }));

test('returns the signed transactions in the order of the request', async () => {
  const response = respond(signed);
  // The entries are created in the right order and only their list is reversed, so the order must
  // be restored from the entries themselves. In the "swaps two transactions" case the bytes are
  // already swapped when the entries are created, and that is rejected.
  response.sigs!.reverse();
  expect((await read(response)).map(bytesToBase64)).toEqual(signed.map(bytesToBase64));
});

test('does not block rendering while it checks a large group', async () => {
  const group = Array.from({ length: 16 }, (_, i) => payment(i));
  const request = await RemoteSignerService.createSigningRequest(group, []);
  const response = respond(
    group.map((txn) => txn.signTxn(alice.secretKey)),
    { id: request.id },
  );
  let time = performance.now();
  // Each reading of the clock moves it on by 20 ms, so code that measures its own time seems slow,
  // while the test stays fast.
  const slowPhone = jest.spyOn(performance, 'now').mockImplementation(() => (time += 20));
  const render = jest.fn();
  // The timer can only fire if `readResponse` gives control back to the event loop. Awaiting
  // settled promises isn't enough, as these continue in microtasks, before any timer.
  setTimeout(render);
  await readResponse(response, request);
  slowPhone.mockRestore();
  expect(render).toHaveBeenCalled();
});

const mismatch = 'Response does not match the pending request';
const badSignature = 'The response does not hold a valid signature of the account';
const count = 'Signature count does not match transaction count';

// Paying 20 instead of 2 gives another transaction id, so that row is a mismatch although alice's
// signature is valid. A wrong key or a borrowed signature leaves the id as it was, so only the
// signature check can notice it.
test.each<[string, RemoteSignerResponse, string]>([
  ['belongs to another request', respond(signed, { id: 'other' }), mismatch],
  ['contains an error', respond([], { ok: false, err: { c: 'FAILED', m: 'No key' } }), 'No key'],
  ['contains an error without a message', respond([], { ok: false }), 'Signing was rejected'],
  ['is empty', respond([]), 'No signed transactions in response'],
  ['has another version', respond(signed, { v: 2 }), 'Protocol version mismatch'],
  ['lacks a transaction', respond([signed[0]!]), count],
  ['adds a transaction', respond([...signed, payment(3).signTxn(alice.secretKey)]), count],
  ['changes the amount', respond([signed[0]!, payment(20).signTxn(alice.secretKey)]), mismatch],
  [
    'changes the recipient',
    respond([signed[0]!, payment(2, mallory.address).signTxn(alice.secretKey)]),
    mismatch,
  ],
  ['swaps two transactions', respond([signed[1]!, signed[0]!]), mismatch],
  ['contains a transaction twice', respond([signed[0]!, signed[0]!]), mismatch],
  [
    'is signed by another key',
    respond([signed[0]!, wanted[1]!.signTxn(mallory.secretKey)]),
    badSignature,
  ],
  [
    'has the signature of another transaction',
    respond([signed[0]!, withParts({ sig: decodeSignedTransaction(signed[0]!).sig })]),
    badSignature,
  ],
  ['is not signed', respond([signed[0]!, withParts({ sig: undefined })]), badSignature],
  [
    'contains an unsigned transaction',
    respond([signed[0]!, wanted[1]!.toByte()]),
    'The response holds something that is no signed transaction',
  ],
])('rejects a response that %s', async (_, response, message) => {
  await expect(read(response)).rejects.toThrow(message);
});
