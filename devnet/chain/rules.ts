import { computeGroupID, encodeMsgpack } from 'algosdk';
import type { SignedTransaction, Transaction } from 'algosdk';
import type { Network } from '../networks.ts';
import { Refusal } from './errors.ts';

export const MIN_FEE = 1000n;
const MAX_VALIDITY = 1000n;
const MAX_NOTE = 1024;
const MAX_GROUP = 16;
const MAX_REFERENCES = 8;

const base64 = (bytes: Uint8Array | undefined) => Buffer.from(bytes ?? []).toString('base64');

/** What can be said of a transaction without looking at any account. `next` is the round it would join. */
export function checkTransaction(txn: Transaction, network: Network, next: number): void {
  const { firstValid, lastValid } = txn;
  if (lastValid < firstValid)
    throw new Refusal(`transaction invalid range (${firstValid}--${lastValid})`);
  if (lastValid - firstValid > MAX_VALIDITY)
    throw new Refusal(`transaction window size excessive (${firstValid}--${lastValid})`);
  if (txn.note.length > MAX_NOTE)
    throw new Refusal(`transaction note too big: ${txn.note.length} > ${MAX_NOTE}`);
  if (txn.payment?.closeRemainderTo?.equals(txn.sender))
    throw new Refusal(`transaction cannot close account to its sender ${txn.sender}`);
  if (referencesOf(txn) > MAX_REFERENCES)
    throw new Refusal(`tx references exceed MaxAppTotalTxnReferences = ${MAX_REFERENCES}`);
  if (next < firstValid || next > lastValid)
    throw new Refusal(`txn dead: round ${next} outside of ${firstValid}--${lastValid}`);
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
  return [...call.accounts, ...call.foreignApps, ...call.foreignAssets, ...call.boxes].length;
}

/** Transactions sent together belong together, in this order, and pay for each other's fees. */
export function checkGroup(group: readonly Transaction[]): void {
  if (group.length > MAX_GROUP)
    throw new Refusal(`group size ${group.length} exceeds maximum ${MAX_GROUP}`);
  const missing = group.findIndex((txn) => !txn.group);
  if (group.length > 1 && missing >= 0)
    throw new Refusal(
      `transactionGroup: [${missing}] had zero Group but was submitted in a group of ${group.length}`,
    );
  const claimed = base64(group[0]!.group);
  if (claimed) {
    const other = group.find((txn) => base64(txn.group) !== claimed);
    if (other)
      throw new Refusal(
        `transactionGroup: inconsistent group values: ${base64(other.group)} != ${claimed}`,
      );
    const actual = base64(groupIdOf(group));
    if (actual !== claimed)
      throw new Refusal(`transactionGroup: incomplete group: ${claimed} != ${actual}`);
  }
  const fees = group.reduce((sum, txn) => sum + txn.fee, 0n);
  if (fees < MIN_FEE * BigInt(group.length))
    throw new Refusal(
      `txgroup had ${fees} in fees, which is less than the minimum ${group.length} * ${MIN_FEE}`,
    );
}

/** A busy node wants so much for each byte, of every member of a group. */
export function checkFee(signed: SignedTransaction, perByte: bigint): void {
  const { fee } = signed.txn;
  const size = encodeMsgpack(signed).length;
  const least = perByte * BigInt(size);
  if (fee < least)
    throw new Refusal(`fee ${fee} below threshold ${least} (${perByte} per byte * ${size} bytes)`);
}

/** The id covers the transactions as they were before they carried it. */
function groupIdOf(group: readonly Transaction[]): Uint8Array {
  const carried = group.map((txn) => txn.group);
  for (const txn of group) txn.group = undefined;
  try {
    return computeGroupID(group);
  } finally {
    group.forEach((txn, i) => (txn.group = carried[i]));
  }
}
