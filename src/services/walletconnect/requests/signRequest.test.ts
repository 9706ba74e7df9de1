/*
 * Checks which transactions of a request the wallet may sign, and how the signer's results become
 * the answer. The accounts differ in whether they are in the wallet and whether the session shares
 * them, and `pay` builds real unsigned transactions from them. `read` passes these to
 * `readSignRequest` with a fixed session and wallet, so that a test varies only the parameters and
 * the version.
 */
import { base64ToBytes, bytesToBase64, makePaymentTxnWithSuggestedParamsFromObject } from 'algosdk';

import type { AccountRecord } from '@/services/model/types';
import { chainIdOf, genesisHashes } from '@/services/network/genesisHashes';
import { person } from '~/devnet/people';
import { ForbiddenRequestError, readSignRequest, toAnswer } from './signRequest';

const [ann, ben, unshared, stranger, deleted] = ['ann', 'ben', 'cy', 'di', 'ed'].map(
  (name) => person(name).address,
) as [string, string, string, string, string];
/**
 * `ann` and `ben` are both here and in the session. `unshared` is only here, `deleted` only in the
 * session, and `stranger` in neither.
 */
const wallet = [unshared, ann, ben].map((address) => ({ address }) as AccountRecord);
const zun = chainIdOf('zun-mainnet');
const session = { accounts: [ann, ben, deleted].map((address) => `${zun}:${address}`) } as never;

/**
 * `readSignRequest` looks only at the sender and the genesis hash; the other values just make the
 * transaction valid.
 */
function pay(sender: string, genesisHash = genesisHashes['zun-mainnet']) {
  const transaction = makePaymentTxnWithSuggestedParamsFromObject({
    sender,
    receiver: stranger,
    amount: 1,
    suggestedParams: {
      fee: 0,
      minFee: 1000,
      firstValid: 1,
      lastValid: 2,
      genesisHash: base64ToBytes(genesisHash),
    },
  });
  return { txn: bytesToBase64(transaction.toByte()) };
}

const read = (params: unknown, version?: 1) =>
  readSignRequest(
    {
      id: 1,
      topic: 't',
      version,
      params: { request: { method: 'algo_signTxn', params }, chainId: zun },
    },
    session,
    wallet,
  );

const onAlgorand = pay(ann, genesisHashes['algorand-mainnet']);

// Each row gives the entries and, for each of them, whether it is to be signed. An entry with
// empty `signers` is not even decoded, so the other network of `onAlgorand` does no harm there.
test.each<[string, object[], boolean[]]>([
  ["after another account's", [pay(stranger), pay(ann)], [false, true]],
  [
    'but not those of an account that is not shared',
    [{ ...pay(unshared), signers: [ann], authAddr: ann }, pay(ann)],
    [false, true],
  ],
  [
    'except those with an empty list of signers',
    [{ ...pay(ben), signers: [] }, { ...onAlgorand, signers: [] }, pay(ann)],
    [false, false, true],
  ],
  ['even if `signers` contains another account', [{ ...pay(ann), signers: [unshared] }], [true]],
  ['after an entry that is not a transaction', [{ txn: 'AAAA' }, pay(ann)], [false, true]],
])("the shared account's transactions are signed %s", (_, entries, isToSign) => {
  expect(read([entries])).toMatchObject({ account: { address: ann }, isToSign, chainId: zun });
});

// Lengths are checked before anything is decoded, so plain text will do for the long entries:
// 70,000 exceeds the 65,536 for one, and 20 times 60,000 is 1,200,000, above the 1,048,576 for
// all.
test.each<[string, object[], RegExp]>([
  ['an account that is not shared', [pay(unshared)], /not for an account/],
  [
    'that account, with a shared account in `signers`',
    [{ ...pay(unshared), signers: [ann] }],
    /not for an account/,
  ],
  ['an account that was deleted', [pay(deleted)], /not for an account/],
  ['nothing to sign', [{ ...pay(ann), signers: [] }], /not for an account/],
  ['no transactions', [], /not for an account/],
  ['more than can be reviewed', Array(513).fill(pay(ann)), /more than 512/],
  [
    'a transaction that is too long',
    [{ txn: 'A'.repeat(70_000) }, pay(ann)],
    /any network would take/,
  ],
  ['many long ones', Array(20).fill({ txn: 'A'.repeat(60_000) }), /any network would take/],
  ['two accounts', [pay(ann), pay(ben)], /more than one/],
  ['another chain than that of the request', [onAlgorand], /network/],
  ['another chain after the right one', [pay(ann), onAlgorand], /network/],
  ['an unknown chain', [pay(ann, bytesToBase64(new Uint8Array(32).fill(1)))], /network/],
])('a request for %s is forbidden', (_, entries, message) => {
  expect(() => read([entries])).toThrow(ForbiddenRequestError);
  expect(() => read([entries])).toThrow(message);
});

// The session and the request both name the Zun chain, yet the result follows the transaction, as
// version 1 skips the comparison with the session.
test('in version 1 only the genesis hash determines the chain, and the parameters may be an object', () => {
  expect(read({ txn: [onAlgorand] }, 1).chainId).toBe(chainIdOf('algorand-mainnet'));
});

// Each inner array is the argument list of one run, so the second row passes `['text']`. An empty
// string as `signers` is not replaced by a default, as only null and undefined are.
test.each([
  [undefined],
  [['text']],
  [[[null]]],
  [[[{ txn: 7 }]]],
  [[[{ ...pay(ann), signers: '' }]]],
])('parameters of %j are malformed', (params) =>
  expect(() => read(params)).toThrow(/^Malformed request/),
);

test('the answer has null for transactions that are not signed, and unchanged ones do not count as signed', () => {
  const request = read([[pay(stranger), pay(ann)]]);
  const [theirs] = request.transactions;
  expect(toAnswer(request, [theirs!, 'c2lnbmVk'])).toEqual([null, 'c2lnbmVk']);
  // In turn: the transaction to sign comes back unchanged, its result is missing, and there are no
  // results at all.
  for (const results of [request.transactions, [theirs!], undefined]) {
    expect(() => toAnswer(request, results)).toThrow('Failed to sign transactions');
  }
});
