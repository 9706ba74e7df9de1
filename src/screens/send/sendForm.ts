import type { NetworkId } from '../../services/network/networks';
import { isValidAddress } from '../../utils/address';
import { toDecimalText } from '../../utils/decimalAmount';
import type { NFTToken, SendRouteParams } from '../routes';
import {
  assetKey,
  type AssetKey,
  keyOf,
  type SendAssetOption,
  type WantedAsset,
} from './assetOptions';

const MAX_LABEL_LENGTH = 100;
const MAX_NOTE_LENGTH = 1000;
const MIN_FEE = 1000n;

/** The recipient field. An address that came with the text is gone with the first change of it. */
export interface RecipientField {
  text: string;
  known?: {
    address: string;
    /** The name service said that this name is the address's. */
    name?: string;
    /** What the wallet calls its own account. */
    label?: string;
    /** What somebody else calls the address. Anybody can write anything there. */
    claim?: string;
  };
}

/** An amount belongs to the asset it was meant for, and is nothing for another. */
type Amount = { of: AssetKey } & ({ text: string } | { baseUnits: bigint });

/** What the user and the routes that led here have filled in. */
export interface SendForm {
  /** Names are looked up on this network, and its coin is offered first. */
  networkId: NetworkId;
  nft?: NFTToken;
  /** Absent: any of the native coins. */
  wanted?: WantedAsset;
  choice?: AssetKey;
  /** A payment link named the chosen asset: nothing else may take its place by itself. */
  isExact: boolean;
  amount?: Amount;
  /** From a payment link, until the fee is known. */
  fee?: bigint;
  recipient: RecipientField;
  note: string;
  isNoteFixed: boolean;
}

export const emptyForm = (networkId: NetworkId): SendForm => ({
  networkId,
  isExact: false,
  recipient: { text: '' },
  note: '',
  isNoteFixed: false,
});

/** Puts what a route brings over what is there. Values that don't pass their tests bring nothing. */
export function fillIn(
  form: SendForm,
  params: SendRouteParams,
  currentNetwork: NetworkId,
): SendForm {
  return {
    ...form,
    ...readSubject(form, params, currentNetwork),
    ...readNote(params),
    ...readFee(params),
    ...readRecipient(params.recipient, params.label),
    ...readRecipient(params.qrResult),
  };
}

/** A scanner comes back with the parameters the screen already had: only the scan is new. */
export function fillInAgain(
  form: SendForm,
  params: SendRouteParams = {},
  currentNetwork: NetworkId,
): SendForm {
  const { qrResult } = params;
  return fillIn(form, qrResult === undefined ? params : { qrResult }, currentNetwork);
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

function readRecipient(address: string | undefined, label?: string): Partial<SendForm> {
  if (!address || !isValidAddress(address)) return {};
  const known = { address, claim: label?.slice(0, MAX_LABEL_LENGTH) || undefined };
  return { recipient: { text: address, known } };
}

const isDigits = (text: string | undefined): text is string => /^\d+$/.test(text ?? '');

/** What stands for the asset before the options are known. */
const defaultKey = ({ wanted, networkId }: SendForm): AssetKey =>
  assetKey(wanted?.networkId ?? networkId, wanted?.assetId ?? 0);

/** The chosen option while it is listed, else the one that suits best. */
export function selectOption(
  form: SendForm,
  options: readonly SendAssetOption[],
): SendAssetOption | undefined {
  const find = (key?: AssetKey) => options.find((option) => keyOf(option) === key);
  const chosen = find(form.choice);
  return chosen || form.isExact ? chosen : (find(defaultKey(form)) ?? options[0]);
}

/** The amount as text, empty when what was typed is for another asset than the selected one. */
export function readAmount(form: SendForm, selected: SendAssetOption | undefined): string {
  const { amount } = form;
  if (!amount || amount.of !== (selected ? keyOf(selected) : defaultKey(form))) return '';
  if ('text' in amount) return amount.text;
  return selected ? toDecimalText(amount.baseUnits, selected.decimals) : '';
}

/** Typing an amount also settles what it is an amount of. */
export function typeAmount(
  form: SendForm,
  selected: SendAssetOption | undefined,
  text: string,
): SendForm {
  const of = selected ? keyOf(selected) : defaultKey(form);
  return { ...form, choice: of, amount: { of, text } };
}

export const chooseAsset = (form: SendForm, choice: AssetKey): SendForm => ({
  ...form,
  choice,
  isExact: false,
  amount: undefined,
  fee: undefined,
});
