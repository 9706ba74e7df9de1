import type { RecipientField } from '@/components/recipient/recipient';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import type { NFTToken } from '@/services/nft/types';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import {
  assetKey,
  type AssetKey,
  keyOf,
  type SendAssetOption,
  type RequestedAsset,
} from './assetOptions';

/** What is sent. While it is empty, the coin of the form's network is suggested. */
interface Token {
  nft?: NFTToken;
  /** If absent, the native coins are offered. */
  requested?: RequestedAsset;
  choice?: AssetKey;
  /** A payment link asks for exactly this asset, so no other one is selected automatically if it isn't held. */
  isExact?: boolean;
}

/** What a link or a code can fill in. */
export interface Payment {
  token: Token;
  /** An amount is only valid for the asset that it was entered for. */
  amount?: { asset: AssetKey } & ({ text: string } | { baseUnits: bigint });
  recipient: RecipientField;
  note: { text: string; isFixed?: boolean };
  /** Shown until the fee has been estimated. */
  fee?: bigint;
}

export interface SendForm extends Payment {
  /** Its coin is offered first. */
  networkId: NetworkId;
  /** The account that pays. While the form is empty, this is the active one. */
  accountId?: string;
  /**
   * What the last link or code has filled in. It goes with that code's recipient; what the user has entered since then
   * is theirs, and stays.
   *
   * These are the same objects as in the form. Every edit replaces a field's object, never changes it, and so a field
   * was edited if its object is another one, even with an equal content.
   */
  code: Partial<Payment>;
}

export const emptyForm = (networkId: NetworkId): SendForm => ({
  networkId,
  token: {},
  recipient: { text: '' },
  note: { text: '' },
  code: {},
});

/** The asset that is selected by default, also before the options have loaded. */
const defaultKey = ({ token: { requested }, networkId }: SendForm): AssetKey =>
  assetKey(requested?.networkId ?? networkId, requested?.assetId ?? 0);

/** The asset that is to be sent, if the account holds it. */
export const wantedKey = (form: SendForm): AssetKey =>
  form.token.choice ?? form.amount?.asset ?? defaultKey(form);

/** Whether the form was opened for an asset, or one was chosen. Typing an amount of the suggested coin is no choice. */
export const hasChosenToken = ({ token: { nft, requested, choice } }: Payment): boolean =>
  (nft ?? requested ?? choice) !== undefined;

export const isEmpty = (form: Payment): boolean =>
  !hasChosenToken(form) && !form.amount && !form.recipient.text && !form.note.text;

/** An amount goes with its asset. */
export const withoutOtherAmount = (form: SendForm): SendForm =>
  form.amount?.asset === (form.token.choice ?? defaultKey(form))
    ? form
    : { ...form, amount: undefined };

/** Removes what the last link or code has filled in, unless it was edited since. */
export function withoutCode(form: SendForm): SendForm {
  const { code } = form;
  const isFromCode = (field: string) =>
    field in code && form[field as keyof Payment] === code[field as keyof Payment];
  const entered = Object.entries(form).filter(([field]) => !isFromCode(field));
  return withoutOtherAmount({
    ...emptyForm(form.networkId),
    ...Object.fromEntries(entered),
    code: {},
  });
}

/** What stays when somebody else is to be paid. A link without a recipient is completed by the next one. */
export const withoutRecipient = (form: SendForm): SendForm =>
  form.code.recipient ? withoutCode(form) : form;

export function changeRecipient(form: SendForm, recipient: RecipientField): SendForm {
  const { text, known } = recipient;
  const { address, networkId } = form.recipient.known ?? {};
  if (!address || address !== (known?.address ?? text))
    return { ...withoutRecipient(form), recipient };
  // The same recipient, with another name
  return { ...form, recipient: { text, known: { address, networkId, ...known } } };
}

/** Makes the asset of a typed amount an explicit choice. */
export const keepAmount = (form: SendForm): SendForm =>
  form.amount ? { ...form, token: { ...form.token, choice: form.amount.asset } } : form;

/** The chosen option or, if it isn't available, the default one. */
export function selectOption(
  form: SendForm,
  options: readonly SendAssetOption[],
): SendAssetOption | undefined {
  const find = (key: AssetKey) => options.find((option) => keyOf(option) === key);
  const wanted = find(wantedKey(form));
  if (wanted || form.token.isExact) return wanted;
  const suggested = find(defaultKey(form)) ?? options[0];
  // The recipient's code asks for a payment on this network. Only the user can decide on another one
  const { networkId = suggested?.networkId } = form.recipient.known ?? {};
  return hasChosenToken(form) || suggested?.networkId === networkId ? suggested : undefined;
}

/** Where names are looked up. If one of the two networks has names, they can be paid with any of the offered assets. */
export function networkOfNames(
  { networkId }: SendForm,
  selected: SendAssetOption | undefined,
): NetworkId {
  const hasNames = getNetworkConfig(networkId).features.ilumo;
  return hasNames ? networkId : (selected?.networkId ?? networkId);
}

/** The amount as text. Empty if it was entered for another asset than the selected one. */
export function readAmount(form: SendForm, selected: SendAssetOption | undefined): string {
  const { amount } = form;
  if (!amount || amount.asset !== (selected ? keyOf(selected) : defaultKey(form))) return '';
  if ('text' in amount) return amount.text;
  return selected ? toTypedText(amount.baseUnits, selected.decimals) : '';
}

export function typeAmount(
  form: SendForm,
  selected: SendAssetOption | undefined,
  text: string,
): SendForm {
  const asset = selected ? keyOf(selected) : defaultKey(form);
  return { ...form, amount: text ? { asset, text } : undefined };
}

export const chooseAsset = (form: SendForm, choice: AssetKey): SendForm => ({
  ...form,
  token: { ...form.token, choice, isExact: false },
  amount: undefined,
  fee: undefined,
});
