/*
 * Checks transactions against the rules of the network and throws a `Refusal` at the first one
 * that is broken, so returning normally means acceptance. One function looks at a transaction
 * alone, one at a whole group with its id and pooled fees, and one at the size of a signed
 * transaction.
 */
import { computeGroupID, encodeMsgpack } from 'algosdk';
import type { SignedTransaction, Transaction } from 'algosdk';
import type { Network } from '../networks.ts';
import { coinText, Refusal } from './errors.ts';

export const MIN_FEE = 1000n;
const MAX_VALIDITY = 1000n;
const MAX_NOTE = 1024;
const MAX_GROUP = 16;
const MAX_REFERENCES = 8;

const base64 = (bytes: Uint8Array | undefined) => Buffer.from(bytes ?? []).toString('base64');

/** Checks that don't depend on the state of any account. */
export function checkTransaction(txn: Transaction, network: Network, nextRound: number): void {
  const { firstValid, lastValid } = txn;
  // Must come before the check of the window, where a reversed range would give a negative length
  // and pass.
  if (lastValid < firstValid)
    throw new Refusal(`transaction invalid range (${firstValid}--${lastValid})`);
  // A difference of exactly 1,000 is still accepted: 5000 to 6000 passes, 5000 to 6001 doesn't.
  if (lastValid - firstValid > MAX_VALIDITY)
    throw new Refusal(`transaction window size excessive (${firstValid}--${lastValid})`);
  if (txn.note.length > MAX_NOTE)
    throw new Refusal(`transaction note too big: ${txn.note.length} > ${MAX_NOTE}`);
  if (txn.payment?.closeRemainderTo?.equals(txn.sender))
    throw new Refusal(`transaction cannot close account to its sender ${txn.sender}`);
  if (referencesOf(txn) > MAX_REFERENCES)
    throw new Refusal(`tx references exceed MaxAppTotalTxnReferences = ${MAX_REFERENCES}`);
  // Both ends of the range are included.
  if (nextRound < firstValid || nextRound > lastValid)
    throw new Refusal(`txn dead: round ${nextRound} outside of ${firstValid}--${lastValid}`);
  // The genesis id may be left out, but the hash below is required.
  if (txn.genesisID && txn.genesisID !== network.genesisId)
    throw new Refusal(
      `tx.GenesisID <${txn.genesisID}> does not match expected <${network.genesisId}>`,
    );
  if (!txn.genesisHash) throw new Refusal('required genesis hash is missing');
  if (base64(txn.genesisHash) !== network.genesisHash)
    throw new Refusal(
      `tx.GenesisHash <${base64(txn.genesisHash)}> does not match expected <${network.genesisHash}>`,
    );
}

function referencesOf({ applicationCall: call }: Transaction): number {
  if (!call) return 0;
  // The four lists share one limit, so 3 applications and 6 boxes are already too many.
  return [...call.accounts, ...call.foreignApps, ...call.foreignAssets, ...call.boxes].length;
}

/** Checks the group id, and that the fees of all transactions together are sufficient. */
export function checkGroup(group: readonly Transaction[]): void {
  if (group.length > MAX_GROUP)
    throw new Refusal(`group size ${group.length} exceeds maximum ${MAX_GROUP}`);
  const missing = group.findIndex((txn) => !txn.group);
  if (group.length > 1 && missing >= 0)
    throw new Refusal(
      `transactionGroup: [${missing}] had zero Group but was submitted in a group of ${group.length}`,
    );
  const groupId = base64(group[0]!.group);
  // A single transaction may go without a group id. If it has one, the id is checked too, so a
  // member of a larger group can't be sent alone.
  if (groupId) {
    const other = group.find((txn) => base64(txn.group) !== groupId);
    if (other)
      throw new Refusal(
        `transactionGroup: inconsistent group values: ${base64(other.group)} != ${groupId}`,
      );
    // The id covers the transactions and their order, so a removed, changed or moved transaction
    // gives another one.
    const actual = base64(groupIdOf(group));
    if (actual !== groupId)
      throw new Refusal(`transactionGroup: incomplete group: ${groupId} != ${actual}`);
  }
  // One transaction may pay for others: fees of 0 and 2,000 suffice for a group of two.
  const fees = group.reduce((sum, txn) => sum + txn.fee, 0n);
  const minimum = MIN_FEE * BigInt(group.length);
  if (fees < minimum)
    throw new Refusal(
      `txgroup with ${coinText(fees)} fees is less than ${coinText(minimum)} (usage=${group.length}.0 * base=${coinText(MIN_FEE)})`,
    );
}

/** On a busy network, every transaction must pay its own fee by size. */
export function checkFee(signed: SignedTransaction, perByte: bigint): void {
  const { fee } = signed.txn;
  const size = encodeMsgpack(signed).length;
  // The size includes the signature. At 10 units per byte, 250 bytes need a fee of 2,500.
  const minimum = perByte * BigInt(size);
  if (fee < minimum)
    throw new Refusal(
      `fee {${fee}} below threshold ${minimum} (${perByte} per byte * ${size} bytes)`,
    );
}

/** The group id is computed from the transactions without their group id. */
function groupIdOf(group: readonly Transaction[]): Uint8Array {
  const groupIds = group.map((txn) => txn.group);
  // This changes the caller's transactions for a moment, so their ids are remembered first and put
  // back even if the computation throws.
  for (const txn of group) txn.group = undefined;
  try {
    return computeGroupID(group);
  } finally {
    group.forEach((txn, i) => (txn.group = groupIds[i]));
  }
}
