import { makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import { person } from '~/devnet/people';
import { checkProof } from './checkProof';
import type { RemoteSignerRequest } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';

const [alice, mallory] = [person('alice'), person('mallory')];
const payment = (firstValid: number) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: alice.address,
    amount: 0,
    suggestedParams: { fee: 0, minFee: 1000, firstValid, lastValid: firstValid + 1000 },
  });
const expected = payment(5000);
const proof = expected.signTxn(alice.secretKey);
const request = { v: 1, t: 'req', id: 'asked', txns: [{}] } as RemoteSignerRequest;
const respond = (signed: Uint8Array[], id = request.id) =>
  JSON.stringify(RemoteSignerService.createSuccessResponse(id, signed));

test('accepts the expected transaction, signed with the account’s key', () => {
  expect(() => checkProof(respond([proof]), expected, request)).not.toThrow();
});

test.each([
  ['an old transaction', respond([payment(1).signTxn(alice.secretKey)]), 'is not the verification'],
  ['another key', respond([expected.signTxn(mallory.secretKey)]), 'Signature verification failed'],
  ['the response to another request', respond([proof], 'earlier'), 'Response ID does not match'],
  ['two transactions', respond([proof, proof]), 'Signature count does not match'],
  ['the request itself', JSON.stringify(request), 'not a valid signing response'],
  [
    'an error response',
    '{"v":1,"t":"res","id":"asked","ok":false}',
    'rejected on the airgap device',
  ],
  ['an address', alice.address, 'not valid JSON'],
])('rejects %s', (_, text, message) => {
  expect(() => checkProof(text, expected, request)).toThrow(message);
});
