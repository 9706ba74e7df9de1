/*
 * Applies a single transaction to the ledger: first its fee and rekeying, then the effect of its
 * type. Application calls also receive the execution itself, through which they can apply further
 * transactions in the same context. A `Refusal` may come after some changes have been made, and
 * nothing here takes them back, so that is left to the caller.
 */
import { TransactionType } from 'algosdk';
import type { Transaction } from 'algosdk';
import { callApplication } from './apps.ts';
import type { Access } from './apps.ts';
import { configureAsset, freezeAsset, transferAsset } from './assets.ts';
import { Refusal } from './errors.ts';
import type { Ledger } from './Ledger.ts';
import type { Effects } from './types.ts';

export const FEE_SINK = 'Y76M3MSY6DKBRHBL7C3NNDXGS5IIMQVQVUAB6MP4XEMMGVF2QWNPL226CA';

export interface Execution {
  ledger: Ledger;
  access: Access;
  /** Seconds since the epoch */
  timestamp: number;
  group: readonly Transaction[];
  apply(txn: Transaction, effects: Effects): void;
}

export function execution(context: Omit<Execution, 'apply'>): Execution {
  // The closure passes on `run` itself, so nested transactions share its ledger, access and group.
  const run: Execution = { ...context, apply: (txn, effects) => apply(run, txn, effects) };
  return run;
}

function apply(run: Execution, txn: Transaction, effects: Effects): void {
  const { ledger } = run;
  const sender = txn.sender.toString();
  // The fee goes first, so that a closing payment below finds only what is left as its remainder.
  ledger.debit(sender, txn.fee);
  ledger.credit(FEE_SINK, txn.fee);
  if (txn.rekeyTo) {
    const target = txn.rekeyTo.toString();
    // Rekeying to the own address removes the entry, so the account's own key signs again.
    ledger.changeAccount(sender, { authAddress: target === sender ? undefined : target });
  }

  switch (txn.type) {
    case TransactionType.pay:
      pay(ledger, txn, effects);
      break;
    case TransactionType.axfer:
      transferAsset(ledger, txn, effects);
      break;
    case TransactionType.acfg:
      configureAsset(ledger, txn, effects);
      break;
    case TransactionType.afrz:
      freezeAsset(ledger, txn);
      break;
    case TransactionType.keyreg:
      registerKeys(ledger, txn);
      break;
    case TransactionType.appl:
      callApplication(run, txn, effects);
      break;
    default:
      throw new Refusal(`unknown tx type ${txn.type}`);
  }
}

function pay(ledger: Ledger, txn: Transaction, effects: Effects): void {
  const { receiver, amount, closeRemainderTo } = txn.payment!;
  const sender = txn.sender.toString();
  ledger.debit(sender, amount);
  ledger.credit(receiver.toString(), amount);
  if (!closeRemainderTo) return;

  // Read after the payment above. With 5,000,000 units, a fee of 1,000 and an amount of 2,000,000,
  // the remainder will be 2,999,000. An account that still has assets or applications can't be
  // closed.
  const assetCount = ledger.holdings.of(sender).size;
  if (assetCount > 0) throw new Refusal(`cannot close: ${assetCount} outstanding assets`);
  const apps = ledger.optIns.of(sender).size + ledger.createdApps.of(sender).size;
  if (apps > 0) throw new Refusal(`cannot close: ${apps} outstanding applications`);
  const remainder = ledger.balance(sender);
  ledger.debit(sender, remainder);
  ledger.credit(closeRemainderTo.toString(), remainder);
  ledger.changeAccount(sender, { authAddress: undefined, participation: undefined });
  effects.closeAmount = remainder;
}

function registerKeys(ledger: Ledger, txn: Transaction): void {
  const keys = txn.keyreg!;
  const { voteKey, selectionKey, stateProofKey } = keys;
  // Without both keys, `participation` becomes undefined and the account goes offline.
  const online = voteKey && selectionKey;
  // A fee below 2 coins adds no eligibility property at all, instead of setting it to false.
  ledger.changeAccount(txn.sender.toString(), {
    ...(online && txn.fee >= 2_000_000n && { isIncentiveEligible: true }),
    participation: online && {
      voteKey,
      selectionKey,
      stateProofKey,
      voteFirst: keys.voteFirst ?? 0n,
      voteLast: keys.voteLast ?? 0n,
      voteKeyDilution: keys.voteKeyDilution ?? 0n,
    },
  });
}
