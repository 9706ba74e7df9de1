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
const wanted = payment(5000);
const proof = wanted.signTxn(alice.secretKey);
const request = { v: 1, t: 'req', id: 'asked', txns: [{}] } as RemoteSignerRequest;
const answer = (signed: Uint8Array[], id = request.id) =>
  JSON.stringify(RemoteSignerService.createSuccessResponse(id, signed));

test('the transaction that was asked for, signed with the account’s key, is a proof', () => {
  expect(() => checkProof(answer([proof]), wanted, request)).not.toThrow();
});

test.each([
  ['an old transaction', answer([payment(1).signTxn(alice.secretKey)]), 'is not the verification'],
  ['another key', answer([wanted.signTxn(mallory.secretKey)]), 'Signature verification failed'],
  ['the answer to an earlier request', answer([proof], 'earlier'), 'Response ID does not match'],
  ['two transactions', answer([proof, proof]), 'Signature count does not match'],
  ['the request itself', JSON.stringify(request), 'not a valid signing response'],
  ['a refusal', '{"v":1,"t":"res","id":"asked","ok":false}', 'rejected on the airgap device'],
  ['an address', alice.address, 'not valid JSON'],
])('%s proves nothing', (_, text, message) => {
  expect(() => checkProof(text, wanted, request)).toThrow(message);
});
