import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import { decodeBase64Url } from '@/utils/uris/base64Url';
import { isDigits } from './parser';
import type { ApplUri, KeyregUri, PaymentUri, TransactionParams } from './types';

export interface Validation {
  valid: boolean;
  errors: string[];
}

/** The networks' limit for each kind of item in an application call. */
const MAX_CALL_ITEMS = 16;
const MAX_AMOUNT = 10n ** 16n;

/**
 * Only the characters of ARC-4 signatures. The method selector is a hash of the whole text, so with invisible
 * characters a link could show one method and call another.
 */
const METHOD = /^[A-Za-z_]\w*\([\w,([\]]*\)[\w,()[\]]*$/;

/** Ids, rounds and fees are passed on as `number`, which must not round them. */
const isInexact = (digits?: string) =>
  digits !== undefined && !Number.isSafeInteger(Number(digits));

function toValidation(...results: (string | false)[]): Validation {
  const errors = results.filter((result) => result !== false);
  return { valid: errors.length === 0, errors };
}

/** A note in the format of the wallet's messaging could replace the user's messaging key or send a message. */
export const checkNotes = ({ note, xnote }: Pick<TransactionParams, 'note' | 'xnote'>) =>
  [note, xnote].some(messagingRisk) && 'Its note would use your private messages';

const checkShared = (params: TransactionParams) => [
  isInexact(params.fee) && 'Fee exceeds maximum allowed',
  checkNotes(params),
];

const checkIds = (kind: string, ids: string[]) =>
  ids.some((id) => !isDigits(id) || isInexact(id)) && `Invalid ${kind} ID`;

export function validatePaymentUri({ address, params }: PaymentUri): Validation {
  const { amount, asset } = params;
  return toValidation(
    !address && asset === undefined && 'Address is required for payment',
    BigInt(amount ?? 0) > MAX_AMOUNT && 'Amount exceeds maximum allowed',
    asset !== undefined && checkIds('asset', [asset]),
    ...checkShared(params),
  );
}

/** In a transaction, zeros stand for no key. Anything that can't be decoded is reported on the page. */
function isZeroKey(key = ''): boolean {
  try {
    return !!key && decodeBase64Url(key).every((byte) => byte === 0);
  } catch {
    return false;
  }
}

export function validateKeyregUri({ isOnline, params }: KeyregUri): Validation {
  const { votekey, selkey, sprfkey, votefst, votelst, votekd } = params;
  if (!isOnline) {
    // With some of these parameters, the URI was meant to register the account as online, not as offline
    const isPartial = (votekey ?? selkey ?? sprfkey ?? votefst ?? votelst ?? votekd) !== undefined;
    return toValidation(
      isPartial && 'Vote key and selection key are required for online keyreg',
      ...checkShared(params),
    );
  }
  return toValidation(
    !votefst && 'First valid round is required for online keyreg',
    !votelst && 'Last valid round is required for online keyreg',
    !Number(votekd) && 'Key dilution is required for online keyreg',
    [votekey, selkey, sprfkey].some(isZeroKey) && 'A participation key consists of zeros',
    Number(votefst) >= Number(votelst) && 'First valid round must be less than last valid round',
    [votefst, votelst, votekd].some(isInexact) && 'A round or the key dilution is too large',
    ...checkShared(params),
  );
}

export function validateApplUri({ params }: ApplUri): Validation {
  const { method, app, asset, arg, box, account } = params;
  const arguments_ = method ? [method, ...arg] : arg;
  return toValidation(
    [arguments_, app, asset, box, account].some(({ length }) => length > MAX_CALL_ITEMS) &&
      `An application call has at most ${MAX_CALL_ITEMS} arguments, and as many references of a kind`,
    !!method && !METHOD.test(method) && 'Invalid method signature format',
    checkIds('application', app),
    checkIds('asset', asset),
    ...checkShared(params),
  );
}

export const validateQueryId = (kind: 'application' | 'asset', id: string): Validation =>
  toValidation(checkIds(kind, [id]));
