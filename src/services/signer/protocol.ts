import { parseJson } from '@/utils/json/parseJson';
import { asObject } from '@/utils/json/untrustedJson';
import { quoteText } from '@/utils/sanitizeText';

/**
 * The content of the QR codes between the wallet and the air-gapped signer phone: JSON with these keys, in this order.
 * Don't change it, as the two phones may run different versions of the app.
 */

export interface RemoteSignerPairingAccount {
  addr: string;
  /** The public key as 64 hexadecimal digits. */
  pk: string;
  label?: string;
}

export interface RemoteSignerPairing {
  v: number;
  t: 'pair';
  dev: string;
  name: string;
  accts: RemoteSignerPairingAccount[];
  ts: number;
}

export interface RemoteSignerRequestTxn {
  i: number;
  /** Base64 of the unsigned transaction. */
  b: string;
  /** The address expected to sign. */
  s: string;
  /** The auth address of `s`, if that is rekeyed. */
  a?: string;
}

export interface RemoteSignerRequest {
  v: number;
  t: 'req';
  id: string;
  ts: number;
  net: string;
  /** Genesis hash of the first transaction in Base64. */
  gh: string;
  txns: RemoteSignerRequestTxn[];
  meta?: { app?: string; desc?: string };
}

export interface RemoteSignerSignedTxn {
  i: number;
  /** Base64 of the signed transaction. */
  b: string;
}

export interface RemoteSignerResponse {
  v: number;
  t: 'res';
  /** The `id` of the request. */
  id: string;
  ts: number;
  ok: boolean;
  sigs?: RemoteSignerSignedTxn[];
  err?: { c: string; m: string };
}

export type RemoteSignerPayload = RemoteSignerPairing | RemoteSignerRequest | RemoteSignerResponse;

export const REMOTE_SIGNER_CONSTANTS = {
  PROTOCOL_VERSION: 1,
  /** The signer rejects older requests. */
  MAX_REQUEST_AGE_MS: 300_000,
  CLEANUP_AGE_MS: 600_000,
  SINGLE_QR_MAX_BYTES: 1000,
  ANIMATED_QR_FRAME_BYTES: 800,
  ANIMATED_QR_FPS: 4,
} as const;

export const isRemoteSignerRequest = (
  payload: RemoteSignerPayload,
): payload is RemoteSignerRequest => payload.t === 'req';

export const isRemoteSignerResponse = (
  payload: RemoteSignerPayload,
): payload is RemoteSignerResponse => payload.t === 'res';

const MAX_REASON_LENGTH = 120;

/** Why the signer phone did not sign. Its message is quoted, as it comes from another device. */
export function explainRefusal({ err }: RemoteSignerResponse, fallback: string): string {
  const words = quoteText(err?.m, MAX_REASON_LENGTH);
  return words ? `The signer phone says: ${words}` : fallback;
}

export const isRemoteSignerPairing = (
  payload: RemoteSignerPayload,
): payload is RemoteSignerPairing => payload.t === 'pair';

/** The address whose key signs the transaction. */
export const signingAddressOf = ({ a, s }: RemoteSignerRequestTxn): string => a || s;

/** The response belongs to another request, or contains other transactions. */
export class WrongResponseError extends Error {
  override readonly name = 'WrongResponseError';

  constructor() {
    super('Response does not match the pending request');
  }
}

/**
 * For other scanners: where to scan a code of the two phones, or what to do instead if this phone is a signer itself. Undefined
 * for all other texts.
 */
export function explainSignerCode(text: string, isSigner = false): string | undefined {
  const { t } = asObject(parseJson(text));
  if (t === 'pair')
    return isSigner
      ? 'This code is for a wallet and contains no keys. To sign with this phone too, import the recovery phrase of each account. The phone with this code shows it in its settings.'
      : 'This is the code of a signer phone. To import its accounts, open Settings, then "Air-gapped Signing" and "Import from Signer".';
  const isPartOfLongCode = /^ur:bytes\//i.test(text);
  return t === 'req' || t === 'res' || isPartOfLongCode
    ? 'This code is for signing with two phones. The one in Signer Mode scans the request with "Scan Signing Request". The wallet scans the answer with "Scan Response", below its request. If that is closed, make the request again.'
    : undefined;
}
