import { sanitizeText } from '@/utils/sanitizeText';

/**
 * What a wallet phone and an air-gapped signer phone show each other as QR codes: JSON with these
 * keys, in this order. Both phones rely on them, and they may run different versions of the app.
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
  /** The address whose key signs for `s`, when it is another. */
  a?: string;
}

export interface RemoteSignerRequest {
  v: number;
  t: 'req';
  id: string;
  ts: number;
  net: string;
  /** Genesis hash of the first transaction, base64. */
  gh: string;
  txns: RemoteSignerRequestTxn[];
  meta?: { app?: string; desc?: string };
}

export interface RemoteSignerSignedTxn {
  i: number;
  /** Base64 of the whole signed transaction. */
  b: string;
}

export interface RemoteSignerResponse {
  v: number;
  t: 'res';
  /** The `id` of the request answered. */
  id: string;
  ts: number;
  ok: boolean;
  sigs?: RemoteSignerSignedTxn[];
  err?: { c: string; m: string };
}

export type RemoteSignerPayload = RemoteSignerPairing | RemoteSignerRequest | RemoteSignerResponse;

export const REMOTE_SIGNER_CONSTANTS = {
  PROTOCOL_VERSION: 1,
  /** A signer refuses an older request. */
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

const LONGEST_EXPLANATION = 120;

/** Why the other phone did not sign, told as its words and not as ours. */
export function explainRefusal({ err }: RemoteSignerResponse, otherwise: string): string {
  const words = sanitizeText(err?.m, LONGEST_EXPLANATION);
  return words ? `The signer phone says: “${words}”` : otherwise;
}

export const isRemoteSignerPairing = (
  payload: RemoteSignerPayload,
): payload is RemoteSignerPairing => payload.t === 'pair';

/** The address whose key signs an entry. */
export const keyHolderOf = ({ a, s }: RemoteSignerRequestTxn): string => a || s;

/** The response answers another request, or signs something else than was asked for. */
export class WrongResponseError extends Error {
  override readonly name = 'WrongResponseError';

  constructor() {
    super('Response does not match the pending request');
  }
}
