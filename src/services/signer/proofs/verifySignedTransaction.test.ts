import {
  bytesToBase64,
  makePaymentTxnWithSuggestedParamsFromObject,
  signMultisigTransaction,
} from 'algosdk';

import { person } from '~/devnet/people';
import { verifySignedTransaction } from './verifySignedTransaction';

const [alice, bob] = [person('alice'), person('bob')];
const payment = (sender: string, rekeyTo?: string) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender,
    receiver: bob.address,
    amount: 5,
    rekeyTo,
    suggestedParams: { fee: 1000, flatFee: true, minFee: 1000, firstValid: 1, lastValid: 9 },
  });
const byBoth = { version: 1, threshold: 1, addrs: [alice.address, bob.address] };

test('accepts the account’s own signature, also for a lower-case address', () => {
  const signed = bytesToBase64(payment(alice.address).signTxn(alice.secretKey));
  expect(verifySignedTransaction(signed, alice.address.toLowerCase())).toEqual({ valid: true });
});

test.each([
  ['must not contain a rekey field', payment(alice.address, bob.address).signTxn(alice.secretKey)],
  [`sender ${bob.address} does not match`, payment(bob.address).signTxn(bob.secretKey)],
  ['Signature verification failed', payment(alice.address).signTxn(bob.secretKey)],
  [
    'does not contain a standard signature',
    signMultisigTransaction(payment(alice.address), byBoth, alice.secretKey).blob,
  ],
  ['Failed to verify signature: ', new Uint8Array()],
])('rejects: %s', (error, signed) => {
  expect(verifySignedTransaction(bytesToBase64(signed), alice.address)).toEqual({
    valid: false,
    error: expect.stringContaining(error),
  });
});
