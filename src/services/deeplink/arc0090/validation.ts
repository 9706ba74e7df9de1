import { messagingRisk } from '@/services/transactions/review/messagingNotes';
import { isDigits } from './parser';
import type { ApplUri, KeyregUri, PaymentUri, TransactionParams } from './types';

export interface Validation {
  valid: boolean;
  errors: string[];
}

/** No network takes more, and a link has room for thousands. */
const MOST_IN_CALL = 16;
const MAX_AMOUNT = 10n ** 16n;

/**
 * ARC-4's alphabet and no more. The selector is a hash of the whole text: blanks or invisible characters
 * could be chosen so that one method is shown and another is called.
 */
const METHOD = /^[A-Za-z_]\w*\([\w,([\]]*\)[\w,()[\]]*$/;

/** Ids, rounds and fees travel as plain numbers: one that would be rounded would be another. */
const isInexact = (digits?: string) =>
  digits !== undefined && !Number.isSafeInteger(Number(digits));

function collect(...findings: (string | false)[]): Validation {
  const errors = findings.filter((finding) => finding !== false);
  return { valid: errors.length === 0, errors };
}

/** A note of the wallet's messaging hands over what friends write, or speaks in the user's name. */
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
  return collect(
    !address && asset === undefined && 'Address is required for payment',
    BigInt(amount ?? 0) > MAX_AMOUNT && 'Amount exceeds maximum allowed',
    asset !== undefined && checkIds('asset', [asset]),
    ...checkShared(params),
  );
}

export function validateKeyregUri({ isOnline, params }: KeyregUri): Validation {
  const { votekey, selkey, sprfkey, votefst, votelst, votekd } = params;
  if (!isOnline) {
    // Whoever wrote any of these meant to go online, and must not be taken offline
    const isPartial = (votekey ?? selkey ?? sprfkey ?? votefst ?? votelst ?? votekd) !== undefined;
    return collect(
      isPartial && 'Vote key and selection key are required for online keyreg',
      ...checkShared(params),
    );
  }
  return collect(
    !votefst && 'First valid round is required for online keyreg',
    !votelst && 'Last valid round is required for online keyreg',
    !votekd && 'Key dilution is required for online keyreg',
    Number(votefst) >= Number(votelst) && 'First valid round must be less than last valid round',
    [votefst, votelst, votekd].some(isInexact) && 'A round or the key dilution is too large',
    ...checkShared(params),
  );
}

export function validateApplUri({ params }: ApplUri): Validation {
  const { method, app, asset, arg, box, account } = params;
  const arguments_ = method ? [method, ...arg] : arg;
  return collect(
    [arguments_, app, asset, box, account].some(({ length }) => length > MOST_IN_CALL) &&
      `An application call has at most ${MOST_IN_CALL} arguments, and as many references of a kind`,
    !!method && !METHOD.test(method) && 'Invalid method signature format',
    checkIds('application', app),
    checkIds('asset', asset),
    ...checkShared(params),
  );
}

export const validateQueryId = (kind: 'application' | 'asset', id: string): Validation =>
  collect(checkIds(kind, [id]));
