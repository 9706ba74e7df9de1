/*
 * Runs requests of each kind through `unifiedSigner` against a devnet and checks what the chain
 * recorded. `sign` returns the signer's result as it is, whereas `send` throws its error and
 * returns the confirmed transaction. The tests under `describe.each` run once for each network;
 * the ARC-200, biometric and NFT tests use ZUN only. A batch is the exception among the requests:
 * it comes back signed, and the chain's history must not grow.
 */
import {
  assignGroupID,
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  makePaymentTxnWithSuggestedParamsFromObject,
} from 'algosdk';

import { mintNft } from '~/devnet/contractActions';
import { ownerBox } from '~/devnet/chain/contracts/arc72';
import { addressOf } from '~/devnet/chain/contracts/bytes';
import { person } from '~/devnet/people';
import { GUESTBOOK } from '~/devnet/seed/seed';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import type { NetworkId } from '@/services/network/networks';
import type {
  SigningCallbacks,
  SigningRequest,
  SigningResult,
} from '@/services/transactions/types';

/**
 * Carol and Dave are not accounts of this wallet: Carol serves as a foreign sender, Dave as a
 * receiver.
 */
const { running, account } = walletOnDevnet('alice', 'bob', 'savings');
const [alice, bob, carol, dave, savings] = ['alice', 'bob', 'carol', 'dave', 'savings'].map(
  (name) => person(name).address,
) as [string, string, string, string, string];
const AUSDC = 395614;
const HARBOUR_LIGHTS = 40400001;

let signer: typeof import('./unifiedSigner').unifiedSigner;
beforeAll(async () => {
  ({ unifiedSigner: signer } = await import('./unifiedSigner'));
});

const chainOf = (networkId: NetworkId) =>
  running.devnet.world.chains[networkId === 'zun-mainnet' ? 'zun' : 'algorand'];

const sign = (
  request: Omit<SigningRequest, 'account'>,
  name = 'alice',
  callbacks?: SigningCallbacks,
): Promise<SigningResult> =>
  signer.signTransaction({ ...request, account: account(name), pin: PIN }, callbacks);

/** Returns the confirmed transaction. */
async function send(request: Omit<SigningRequest, 'account'>, networkId: NetworkId, name?: string) {
  const { error, transactionId } = await sign(request, name);
  // `signTransaction` reports failures in its result, so the error is thrown here to make the test
  // fail with the real cause.
  if (error) throw error;
  return chainOf(networkId).history.byId.get(transactionId!)!;
}

/**
 * Asset 0 stands for the network's own coin. An asset that the account doesn't hold counts as 0.
 */
async function holding(networkId: NetworkId, address: string, assetId = 0): Promise<bigint> {
  const balance = await running.NetworkService.getInstance(networkId).getAccountBalance(address);
  if (!assetId) return balance.amount;
  return balance.assets.find((asset) => asset.assetId === assetId)?.amount ?? 0n;
}

describe.each(['zun-mainnet', 'algorand-mainnet'] as const)('on %s', (networkId) => {
  test('a payment transfers the amount, and the sender pays the fee', async () => {
    const before = [await holding(networkId, alice), await holding(networkId, dave)];
    const transferParams = { from: alice, to: dave, amount: 1_234_567n, note: 'ß', networkId };
    const { txn } = await send({ type: 'zun_transfer', transferParams }, networkId);
    // The sender loses the amount plus the fee of 1,000: 1,234,567 + 1,000 = 1,235,567. The
    // receiver gets just the amount.
    expect(await holding(networkId, alice)).toBe(before[0]! - 1_235_567n);
    expect(await holding(networkId, dave)).toBe(before[1]! + 1_234_567n);
    // 'ß' takes two bytes in UTF-8, so a note encoded with one byte per character would not decode
    // to it.
    expect(new TextDecoder().decode(txn.note)).toBe('ß');
  });

  test('an ASA is transferred', async () => {
    const assetId = networkId === 'zun-mainnet' ? 302190 : 31566704;
    const before = await holding(networkId, bob, assetId);
    const transferParams = { from: alice, to: bob, amount: 1_500_000n, assetId, networkId };
    await send({ type: 'asa_transfer', transferParams }, networkId);
    expect(await holding(networkId, bob, assetId)).toBe(before + 1_500_000n);
  });

  test('an account can be rekeyed, and back to its own key', async () => {
    const { ledger } = chainOf(networkId);
    const rekeyParams = { fromAddress: bob, rekeyToAddress: alice, networkId };
    await send({ type: 'rekey', rekeyParams }, networkId, 'bob');
    expect(ledger.authAddress(bob)).toBe(alice);
    // The reversal names no target and carries its network at the top level instead of in
    // `rekeyParams`. At this point Alice's key signs for Bob, so the signer has to find her key.
    const reversal = {
      type: 'rekey_reverse',
      rekeyParams: { fromAddress: bob },
      networkId,
    } as const;
    await send(reversal, networkId, 'bob');
    expect(ledger.authAddress(bob)).toBe(bob);
    // A payment that succeeds after the reversal shows that Bob's own key is used again.
    await send(
      { type: 'zun_transfer', transferParams: { from: bob, to: dave, amount: 1000n, networkId } },
      networkId,
      'bob',
    );
  });

  test('participation keys are registered with the requested fee, and deregistered', async () => {
    const voteKey = new Uint8Array(32).fill(1);
    const keys = { voteKey, selectionKey: voteKey, stateProofKey: new Uint8Array(64).fill(2) };
    const rounds = { voteFirst: 1, voteLast: 3_000_000, voteKeyDilution: 1733 };
    const online = { address: alice, ...keys, ...rounds, nonParticipation: false, fee: 2_000_000 };
    const { txn } = await send({ type: 'keyreg', keyregParams: online, networkId }, networkId);
    expect(txn.fee).toBe(2_000_000n);
    expect(txn.keyreg).toMatchObject({ voteLast: 3_000_000n });
    // Keeps the keys and rounds of `online`, yet the transaction must not contain a vote key. A
    // fee of 0 doesn't make it free: 1,000 is paid.
    const offline = { ...online, nonParticipation: true, fee: 0 };
    const last = await send({ type: 'keyreg', keyregParams: offline, networkId }, networkId);
    expect(last.txn.keyreg).toMatchObject({ nonParticipation: true, voteKey: undefined });
    expect(last.txn.fee).toBe(1000n);
  });

  test('an application is called', async () => {
    const applParams = { senderAddress: savings, appId: GUESTBOOK, appArgs: [new Uint8Array([1])] };
    const request = { type: 'appl', applParams, networkId } as const;
    expect(await sign(request, 'savings')).toEqual(expect.objectContaining({ success: true }));
  });

  test('a batch is signed only by the chosen account, for the right network, and not submitted', async () => {
    const service = running.NetworkService.getInstance(networkId);
    const suggestedParams = await service.getSuggestedParams();
    const pay = (sender: string) =>
      makePaymentTxnWithSuggestedParamsFromObject({
        sender,
        receiver: dave,
        amount: 5,
        suggestedParams,
      });
    // Only entry 0 is to be signed. Entry 1 belongs to a foreign account, entry 2 is Bob's and
    // gets signed below, entry 3 is from the savings account but gets an empty `signers`, and
    // entry 4 is Bob's although the savings account was chosen.
    const group = assignGroupID([pay(savings), pay(carol), pay(bob), pay(savings), pay(bob)]);
    const texts = group.map((txn) => bytesToBase64(txn.toByte()));
    // Signed after grouping, because the signature also covers the group ID.
    texts[2] = bytesToBase64(group[2]!.signTxn(person('bob').secretKey));
    const transactions = texts.map((txn) => ({ txn }) as { txn: string; signers?: string[] });
    transactions[3]!.signers = []; // "do not sign this one"
    transactions[4]!.signers = [bob]; // another account of the wallet
    // Copies the number, so it stays the count from before the batch.
    const { size } = chainOf(networkId).history.byId;

    const walletConnectParams = { transactions, accountAddress: savings };
    const result = await sign({ type: 'batch_transaction', walletConnectParams }, 'savings');
    expect(result.error).toBeUndefined();
    const [first, ...others] = result.signedTransactions!;
    // The savings account is rekeyed to Alice
    expect(decodeSignedTransaction(base64ToBytes(first!)).sgnr?.toString()).toBe(alice);
    // The entries that were not to be signed must come back as the same text, including the one
    // with Bob's signature.
    expect(others).toEqual(texts.slice(1));
    expect(chainOf(networkId).history.byId.size).toBe(size);
  });
});

test('an ARC-200 token is transferred, and its minimum balance is paid only the first time', async () => {
  const transferParams = { from: alice, to: dave, amount: 2_000_000n, contractId: AUSDC };
  const request = { type: 'arc200_transfer', transferParams } as const;
  const first = await send(request, 'zun-mainnet');
  // The first transfer is more than one transaction, and the id it returns is that of the payment
  // for the minimum balance.
  expect(first.txn.payment?.amount).toBe(28_500n);
  // `repeats` names the first transfer, since this one asks for exactly the same.
  const second = await send({ ...request, repeats: first.id }, 'zun-mainnet');
  expect(second.txn.applicationCall?.appIndex).toBe(BigInt(AUSDC));
  // No payment is needed this time, so the application call stands alone without a group.
  expect(second.txn.group).toBeUndefined();
  // Two transfers of 2,000,000 each, so Dave held none of the token before.
  expect(await holding('zun-mainnet', dave, AUSDC)).toBe(4_000_000n);
});

test('after a batch the key is not cached, so the next one shows a biometric prompt again', async () => {
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  // Stands in for the fingerprint prompt: it accepts each time and counts how often it was shown.
  const fingerprint = jest.fn(() => true);
  globalThis.ZUN_FINGERPRINT = fingerprint;
  await AccountSecureStorage.setBiometricEnabled(true);
  const payment = makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice,
    receiver: dave,
    amount: 5,
    suggestedParams: await running.NetworkService.getInstance('zun-mainnet').getSuggestedParams(),
  });
  const transactions = [{ txn: bytesToBase64(payment.toByte()) }];
  // The number of calls adds up over both rounds: 1 after the first batch, 2 after the second. A
  // key cached by the first batch would leave it at 1.
  for (const prompts of [1, 2]) {
    // The request has no PIN, so the key has to be unlocked by the biometric prompt.
    const { error } = await signer.signTransaction({
      type: 'batch_transaction',
      account: account('alice'),
      walletConnectParams: { transactions, accountAddress: alice },
    });
    expect(error).toBeUndefined();
    expect(fingerprint).toHaveBeenCalledTimes(prompts);
  }
  // The prompt is a global, so it is removed again to keep it from answering in other tests.
  globalThis.ZUN_FINGERPRINT = undefined;
});

test('an NFT is transferred', async () => {
  // Minted directly on the devnet, so that Alice owns a token to transfer.
  const tokenId = mintNft(running.devnet.world, HARBOUR_LIGHTS, alice, {});
  const transferParams = { from: alice, to: dave, amount: 0n, contractId: HARBOUR_LIGHTS, tokenId };
  await send({ type: 'arc72_transfer', transferParams }, 'zun-mainnet');
  // Reads the owner from the contract's box storage, so the check does not depend on how the
  // wallet reads NFTs.
  const owner = chainOf('zun-mainnet').ledger.boxes.of(HARBOUR_LIGHTS).get(ownerBox(tokenId))!;
  expect(addressOf(owner)).toBe(dave);
});
