import {
  base64ToBytes,
  bytesToBase64,
  bytesToHex,
  decodeUnsignedTransaction,
  type Transaction,
  TransactionType,
} from 'algosdk';

const types = {
  [TransactionType.pay]: 'payment',
  [TransactionType.axfer]: 'asset_transfer',
  [TransactionType.appl]: 'app_call',
  [TransactionType.acfg]: 'asset_config',
  [TransactionType.afrz]: 'asset_freeze',
  [TransactionType.keyreg]: 'key_registration',
  [TransactionType.stpf]: 'state_proof',
} as const;

export type DecodedTransactionType = (typeof types)[keyof typeof types] | 'unknown';

/** A transaction of a request, for the review screen. Amounts are in base units. */
export interface DecodedRequestTransaction {
  type: DecodedTransactionType;
  sender: string;
  receiver?: string;
  amount?: bigint;
  fee: bigint;
  assetId?: number;
  appId?: number;
  /** As text or, if it isn't valid UTF-8, as hexadecimal digits. */
  note?: string;
  firstValid: bigint;
  lastValid: bigint;
  genesisId?: string;
  /** Base64. */
  genesisHash: string;
  rekeyTo?: string;
  closeRemainderTo?: string;
  raw: Transaction;
}

export function decodeTransaction(base64: string): DecodedRequestTransaction {
  const raw = decodeUnsignedTransaction(base64ToBytes(base64));
  const { payment, assetTransfer, applicationCall, genesisHash } = raw;
  const transfer = payment ?? assetTransfer;
  return {
    type: types[raw.type as keyof typeof types] ?? 'unknown',
    sender: raw.sender.toString(),
    receiver: transfer?.receiver.toString(),
    amount: transfer?.amount,
    fee: raw.fee,
    assetId: assetTransfer && Number(assetTransfer.assetIndex),
    appId: applicationCall && Number(applicationCall.appIndex),
    note: decodeNote(raw.note),
    firstValid: raw.firstValid,
    lastValid: raw.lastValid,
    genesisId: raw.genesisID,
    genesisHash: genesisHash ? bytesToBase64(genesisHash) : '',
    rekeyTo: raw.rekeyTo?.toString(),
    closeRemainderTo: transfer?.closeRemainderTo?.toString(),
    raw,
  };
}

function decodeNote(note: Uint8Array): string | undefined {
  if (note.length === 0) return undefined;
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(note);
  } catch {
    return bytesToHex(note);
  }
}
