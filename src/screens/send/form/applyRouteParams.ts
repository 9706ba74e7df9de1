import type { NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { sanitizeName } from '@/utils/sanitizeText';
import type { SendRouteParams } from '@/navigation/routes';
import { assetKey } from './assetOptions';
import { emptyForm, type SendForm } from './sendForm';

const MAX_NOTE_LENGTH = 1000;
const MIN_FEE = 1000n;

/** Puts what a route brings over what is there. Values that don't pass their tests bring nothing. */
export function applyRouteParams(
  form: SendForm,
  params: SendRouteParams,
  currentNetwork: NetworkId,
): SendForm {
  return {
    ...form,
    ...readSubject(form, params, currentNetwork),
    ...readNote(params),
    ...readFee(params),
    ...readRecipient(params),
    ...readRecipient({ recipient: params.qrResult }),
  };
}

/** A scanner comes back with the parameters the screen already had: only the scan is new. */
export function fillInAgain(
  form: SendForm,
  params: SendRouteParams = {},
  currentNetwork: NetworkId,
): SendForm {
  const { qrResult, resetsForm } = params;
  if (qrResult !== undefined) return applyRouteParams(form, { qrResult }, currentNetwork);
  return applyRouteParams(resetsForm ? emptyForm(currentNetwork) : form, params, currentNetwork);
}

/** What is to be sent, and on which network. */
function readSubject(
  form: SendForm,
  params: SendRouteParams,
  currentNetwork: NetworkId,
): Partial<SendForm> {
  const { nftToken, asset, assetId, assetName: name, mappingId } = params;
  if (asset || (isDigits(params.amount) && assetId === undefined)) {
    return readPayment(form, params, currentNetwork);
  }
  const networkId = params.networkId ?? form.networkId;
  const nothingChosen = { nft: nftToken, choice: undefined, isExact: false, fee: undefined };
  if (nftToken) return { ...nothingChosen, networkId };
  if (assetId === undefined) return { networkId };
  const wanted = { assetId, networkId: params.networkId, mappingId, name };
  return { ...nothingChosen, networkId, wanted };
}

/** A payment link means one asset only, on the network on which it was opened. */
function readPayment(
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
    wanted: asset ? { assetId, networkId, mappingId, name } : undefined,
    choice,
    isExact: true,
    amount: isDigits(amount) ? { of: choice, baseUnits: BigInt(amount) } : form.amount,
    fee: undefined,
  };
}

function readNote({ note, isXnote = false }: SendRouteParams): Partial<SendForm> {
  return note ? { note: note.slice(0, MAX_NOTE_LENGTH), isNoteFixed: isXnote } : {};
}

function readFee({ fee }: SendRouteParams): Partial<SendForm> {
  return isDigits(fee) && BigInt(fee) >= MIN_FEE ? { fee: BigInt(fee) } : {};
}

function readRecipient({ recipient, label, isFriend }: SendRouteParams): Partial<SendForm> {
  if (!recipient || !isValidAddress(recipient)) return {};
  const called = isFriend ? { name: label } : { claim: sanitizeName(label) };
  return { recipient: { text: recipient, known: { address: recipient, ...called } } };
}

const isDigits = (text: string | undefined): text is string => /^\d+$/.test(text ?? '');
