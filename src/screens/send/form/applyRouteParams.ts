import { MIN_FEE, type NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { sanitizeName } from '@/utils/sanitizeText';
import type { SendRouteParams } from '@/navigation/routes';
import { assetKey } from './assetOptions';
import { emptyForm, hasChosenAsset, type SendForm } from './sendForm';

const MAX_NOTE_LENGTH = 1000;

/** Overwrites the form's values with those of the route. Invalid ones are ignored. */
export function applyRouteParams(
  form: SendForm,
  params: SendRouteParams,
  currentNetwork: NetworkId,
): SendForm {
  return {
    ...form,
    ...readAsset(form, params, currentNetwork),
    ...readNote(params),
    ...readFee(params),
    ...readRecipient(params),
    ...readRecipient({ recipient: params.qrResult }),
  };
}

/**
 * For parameters that change while the screen is open. What they don't contain keeps its value. After a scan, all but
 * `qrResult` have been applied before.
 */
export function applyNewRouteParams(
  form: SendForm,
  params: SendRouteParams = {},
  currentNetwork: NetworkId,
): SendForm {
  const { qrResult, resetsForm } = params;
  if (qrResult !== undefined) return applyRouteParams(form, { qrResult }, currentNetwork);
  return applyRouteParams(resetsForm ? emptyForm(currentNetwork) : form, params, currentNetwork);
}

function readAsset(
  form: SendForm,
  params: SendRouteParams,
  currentNetwork: NetworkId,
): Partial<SendForm> {
  const { nftToken, asset, assetId, assetName: name, mappingId } = params;
  if (asset || (isPositive(params.amount) && assetId === undefined)) {
    return readPaymentLink(form, params, currentNetwork);
  }
  const networkId = params.networkId ?? form.networkId;
  const resetChoice = { nft: nftToken, choice: undefined, isExact: false, fee: undefined };
  if (nftToken) return { ...resetChoice, networkId };
  // The network alone must not change what is sent
  if (assetId === undefined)
    return hasChosenAsset(form) || params.isScannedInForm ? {} : { networkId };
  const requested = { assetId, networkId: params.networkId, mappingId, name };
  return { ...resetChoice, networkId, requested };
}

/** A payment link is for exactly one asset, on the network that was active when the link was opened. */
function readPaymentLink(
  form: SendForm,
  { asset, amount, assetName: name, mappingId, ...params }: SendRouteParams,
  currentNetwork: NetworkId,
): Partial<SendForm> {
  const assetId = Number(asset || 0);
  if ((asset && !isDigits(asset)) || !Number.isSafeInteger(assetId)) return {};
  const networkId = params.networkId ?? currentNetwork;
  const choice = assetKey(networkId, assetId);
  return {
    networkId,
    nft: undefined,
    requested: asset ? { assetId, networkId, mappingId, name } : undefined,
    choice,
    isExact: true,
    amount: isPositive(amount) ? { asset: choice, baseUnits: BigInt(amount) } : form.amount,
    fee: undefined,
    // It belongs to the payment of an earlier link
    ...(form.isNoteFixed && { note: '', isNoteFixed: false }),
  };
}

function readNote({ note, isXnote = false }: SendRouteParams): Partial<SendForm> {
  return note ? { note: note.slice(0, MAX_NOTE_LENGTH), isNoteFixed: isXnote } : {};
}

function readFee({ fee }: SendRouteParams): Partial<SendForm> {
  return isDigits(fee) && BigInt(fee) >= MIN_FEE ? { fee: BigInt(fee) } : {};
}

function readRecipient(params: SendRouteParams): Partial<SendForm> {
  const { recipient, label, isFriend, networkId } = params;
  if (!recipient || !isValidAddress(recipient)) return {};
  const names = isFriend ? { name: label } : { unverifiedName: sanitizeName(label) };
  return { recipient: { text: recipient, known: { address: recipient, ...names, networkId } } };
}

/** Some apps write an amount of 0 into codes that ask for none. */
const isPositive = (text: string | undefined): text is string =>
  isDigits(text) && /[1-9]/.test(text);

const isDigits = (text: string | undefined): text is string => /^\d+$/.test(text ?? '');
