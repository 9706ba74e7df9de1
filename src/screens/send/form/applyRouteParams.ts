import { MIN_FEE, type NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { toJson } from '@/utils/json/bigintJson';
import { isBaseUnits } from '@/utils/numbers/parseBaseUnits';
import { sanitizeName } from '@/utils/sanitizeText';
import type { SendRouteParams } from '@/navigation/routes';
import { assetKey } from './assetOptions';
import {
  changeRecipient,
  emptyForm,
  hasChosenToken,
  isEmpty,
  type Payment,
  type SendForm,
  wantedKey,
  withoutCode,
  withoutOtherAmount,
} from './sendForm';

const MAX_NOTE_LENGTH = 1000;

/**
 * Fills in the route's parameters, also new ones while the screen is open. Invalid values are ignored, and what a link or
 * a code doesn't contain stays as the user has entered it.
 */
export function applyRouteParams(
  form: SendForm,
  given: SendRouteParams | undefined,
  currentNetwork: NetworkId,
): SendForm {
  if (!given) return form;
  const { qrResult } = given;
  const params: SendRouteParams = qrResult ? { source: 'scan', recipient: qrResult } : given;
  const { source, networkId } = params;
  const payment = {
    ...readToken(params, currentNetwork),
    ...readNote(params),
    ...readFee(params),
    ...readRecipient(params),
  };
  const { recipient, ...rest } = payment;
  const entered = withoutCode(form);
  let next: SendForm;
  if (source === 'scan' && Object.keys(rest).length === 0) {
    next = recipient ? changeRecipient(form, recipient) : form;
  } else {
    const isNew = !source || (source === 'link' && isEmpty(entered));
    const isForOther = recipient && ![recipient.text, ''].includes(entered.recipient.text);
    let base = isNew ? emptyForm(currentNetwork) : entered;
    // An amount that was entered for somebody must not go to whom a link asks to pay instead
    if (source === 'link' && isForOther)
      base = { ...emptyForm(currentNetwork), accountId: entered.accountId };
    next = { ...base, ...payment, code: source ? payment : {} };
  }
  if (!payment.token && hasChosenToken(next)) return next;
  return withoutOtherAmount({ ...next, networkId: networkId ?? next.networkId });
}

/** Whether `next`, with the payment of a link or a code, lacks something that the user has entered in `form`. */
export function replacesEntered(form: SendForm, next: SendForm, withRecipient: boolean): boolean {
  const { code } = next;
  const entered = withoutCode(form);
  const { token, amount, note, recipient } = entered;
  const sendsOther = token.nft !== next.token.nft || wantedKey(entered) !== wantedKey(next);
  return [
    code.token && (amount || hasChosenToken(entered)) && sendsOther,
    code.amount && amount && toJson(amount) !== toJson(next.amount),
    code.note && note.text && note.text !== next.note.text,
    withRecipient && code.recipient && recipient.text && recipient.text !== next.recipient.text,
  ].some(Boolean);
}

function readToken(
  { nftToken, asset, assetId, assetName: name, mappingId, amount, ...params }: SendRouteParams,
  currentNetwork: NetworkId,
): Partial<Payment> {
  if (nftToken) return { token: { nft: nftToken } };
  if (assetId !== undefined && !asset)
    return { token: { requested: { assetId, networkId: params.networkId, mappingId, name } } };
  if (!asset && !isPositive(amount)) return {};
  // A payment link is for exactly one asset, on the network that was active when the link was opened
  const linkedId = Number(asset || 0);
  if ((asset && !isDigits(asset)) || !Number.isSafeInteger(linkedId)) return {};
  const networkId = params.networkId ?? currentNetwork;
  const choice = assetKey(networkId, linkedId);
  return {
    token: {
      requested: asset ? { assetId: linkedId, networkId, mappingId, name } : undefined,
      choice,
      isExact: true,
    },
    ...(isPositive(amount) && { amount: { asset: choice, baseUnits: BigInt(amount) } }),
  };
}

function readNote({ note, isXnote }: SendRouteParams): Partial<Payment> {
  return note ? { note: { text: note.slice(0, MAX_NOTE_LENGTH), isFixed: isXnote } } : {};
}

function readFee({ fee }: SendRouteParams): Partial<Payment> {
  return isDigits(fee) && BigInt(fee) >= MIN_FEE ? { fee: BigInt(fee) } : {};
}

function readRecipient(params: SendRouteParams): Partial<Payment> {
  const { recipient, label, isFriend, networkId } = params;
  if (!recipient || !isValidAddress(recipient)) return {};
  const names = isFriend ? { name: label } : { unverifiedName: sanitizeName(label) };
  return { recipient: { text: recipient, known: { address: recipient, ...names, networkId } } };
}

/** Some apps write an amount of 0 into codes that ask for none. */
const isPositive = (text: string | undefined): text is string =>
  isDigits(text) && /[1-9]/.test(text);

const isDigits = (text: string | undefined): text is string => isBaseUnits(text);
