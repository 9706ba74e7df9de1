/*
 * Turns a confirmed transaction into the JSON shape of an indexer's REST API. The outer record
 * adds what only a top-level transaction has, such as id and signature, to a common part that
 * calls itself for inner transactions. The common part in turn merges in one section that depends
 * on the kind of transaction. Amounts and ids that only exist after execution come from the
 * effects, the rest from the transaction itself.
 */
import { OnApplicationComplete } from 'algosdk';
import type { Transaction } from 'algosdk';
import type { ConfirmedTransaction, InnerTransaction } from '../chain/types.ts';
import { base64 } from '../http/json.ts';

const ON_COMPLETION = {
  [OnApplicationComplete.NoOpOC]: 'noop',
  [OnApplicationComplete.OptInOC]: 'optin',
  [OnApplicationComplete.CloseOutOC]: 'closeout',
  [OnApplicationComplete.ClearStateOC]: 'clear',
  [OnApplicationComplete.UpdateApplicationOC]: 'update',
  [OnApplicationComplete.DeleteApplicationOC]: 'delete',
};

/**
 * Missing and empty byte arrays both become undefined, so an absent note is not reported as an
 * empty string.
 */
const bytes = (value: Uint8Array | undefined) => (value?.length ? base64(value) : undefined);
const text = (value: { toString(): string } | undefined) => value?.toString();

/**
 * Returns an object with a single key, so that the caller can spread it into the record. The first
 * field that is set decides the kind, and closing amounts come from the effects because the
 * transaction names only the receiver of the remainder, not the sum.
 */
function details(txn: Transaction, effects: InnerTransaction['effects']) {
  const { payment, assetTransfer, assetConfig, assetFreeze, applicationCall, keyreg } = txn;
  if (payment)
    return {
      'payment-transaction': {
        amount: payment.amount,
        receiver: text(payment.receiver),
        'close-amount': effects.closeAmount ?? 0,
        'close-remainder-to': text(payment.closeRemainderTo),
      },
    };
  if (assetTransfer)
    return {
      'asset-transfer-transaction': {
        amount: assetTransfer.amount,
        'asset-id': assetTransfer.assetIndex,
        receiver: text(assetTransfer.receiver),
        sender: text(assetTransfer.assetSender),
        'close-amount': effects.assetCloseAmount ?? 0,
        'close-to': text(assetTransfer.closeRemainderTo),
      },
    };
  if (assetConfig)
    return {
      'asset-config-transaction': {
        'asset-id': assetConfig.assetIndex,
        params: {
          creator: txn.sender.toString(),
          total: assetConfig.total,
          decimals: assetConfig.decimals,
          'default-frozen': assetConfig.defaultFrozen,
          name: assetConfig.assetName,
          'unit-name': assetConfig.unitName,
          url: assetConfig.assetURL,
          manager: text(assetConfig.manager),
          reserve: text(assetConfig.reserve),
          freeze: text(assetConfig.freeze),
          clawback: text(assetConfig.clawback),
        },
      },
    };
  if (assetFreeze)
    return {
      'asset-freeze-transaction': {
        address: text(assetFreeze.freezeAccount),
        'asset-id': assetFreeze.assetIndex,
        'new-freeze-status': assetFreeze.frozen,
      },
    };
  // A box reference with app index 0 means the called app, so a call to app 7 that refers to index
  // 0 is reported with app 7. Other indexes are kept.
  if (applicationCall)
    return {
      'application-transaction': {
        'application-id': applicationCall.appIndex,
        'on-completion': ON_COMPLETION[applicationCall.onComplete],
        'application-args': applicationCall.appArgs.map(base64),
        accounts: applicationCall.accounts.map(text),
        'foreign-apps': applicationCall.foreignApps,
        'foreign-assets': applicationCall.foreignAssets,
        'box-references': applicationCall.boxes.map(({ appIndex, name }) => ({
          app: appIndex || applicationCall.appIndex,
          name: base64(name),
        })),
      },
    };
  if (keyreg)
    return {
      'keyreg-transaction': {
        'non-participation': keyreg.nonParticipation,
        'vote-participation-key': bytes(keyreg.voteKey),
        'selection-participation-key': bytes(keyreg.selectionKey),
        'state-proof-key': bytes(keyreg.stateProofKey),
        'vote-first-valid': keyreg.voteFirst,
        'vote-last-valid': keyreg.voteLast,
        'vote-key-dilution': keyreg.voteKeyDilution,
      },
    };
  // A transaction with none of these fields adds no section, and the spread in the caller then
  // changes nothing.
  return {};
}

/**
 * Inner transactions get the round and time of their outermost transaction, handed down through
 * every level, because they are confirmed together with it. Empty logs and empty inner lists
 * become undefined instead of empty arrays. The closing amount falls back to 0 when the effects
 * have none, and rewards are fixed at 0.
 */
function common({ txn, effects }: InnerTransaction, round: number, timestamp: number): object {
  return {
    'tx-type': txn.type,
    sender: txn.sender.toString(),
    fee: txn.fee,
    'first-valid': txn.firstValid,
    'last-valid': txn.lastValid,
    'genesis-id': txn.genesisID,
    'genesis-hash': bytes(txn.genesisHash),
    group: bytes(txn.group),
    lease: bytes(txn.lease),
    note: bytes(txn.note),
    'rekey-to': text(txn.rekeyTo),
    'confirmed-round': round,
    'round-time': timestamp,
    'closing-amount': effects.closeAmount ?? 0,
    'close-rewards': 0,
    'receiver-rewards': 0,
    'sender-rewards': 0,
    'created-asset-index': effects.createdAssetId,
    'created-application-index': effects.createdAppId,
    logs: effects.logs.length ? effects.logs.map(base64) : undefined,
    'inner-txns': effects.inner.length
      ? effects.inner.map((inner) => common(inner, round, timestamp))
      : undefined,
    ...details(txn, effects),
  };
}

/**
 * Inner transactions don't pass through here, so their records have no id, offset or signature.
 * The signature stays undefined unless the transaction carries a plain `sig`.
 */
export const transactionRecord = (transaction: ConfirmedTransaction) => ({
  id: transaction.id,
  'intra-round-offset': transaction.offset,
  'auth-addr': text(transaction.signed?.sgnr),
  signature: transaction.signed?.sig && { sig: base64(transaction.signed.sig) },
  ...common(transaction, transaction.round, transaction.timestamp),
});
