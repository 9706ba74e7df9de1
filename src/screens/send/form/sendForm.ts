import type { NetworkId } from '@/services/network/networks';
import { toJson } from '@/utils/json/bigintJson';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import type { NFTToken } from '@/services/nft/types';
import type { RecipientField } from '@/components/recipient/recipient';
import {
  assetKey,
  type AssetKey,
  keyOf,
  type SendAssetOption,
  type RequestedAsset,
} from './assetOptions';

/** An amount is only valid for the asset that it was entered for. */
type Amount = { asset: AssetKey } & ({ text: string } | { baseUnits: bigint });

/** What the user has entered, or the route's parameters have filled in. */
export interface SendForm {
  /** Names are looked up on this network, and its coin is offered first. */
  networkId: NetworkId;
  nft?: NFTToken;
  /** If absent, the native coins are offered. */
  requested?: RequestedAsset;
  choice?: AssetKey;
  /** The asset was chosen by a payment link, so no other one is selected automatically if it isn't held. */
  isExact: boolean;
  amount?: Amount;
  /** From a payment link. Shown until the fee has been estimated. */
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

/** The asset that is selected by default, also before the options have loaded. */
const defaultKey = ({ requested, networkId }: SendForm): AssetKey =>
  assetKey(requested?.networkId ?? networkId, requested?.assetId ?? 0);

/** Whether the form was opened for an asset, or the user has chosen one or entered an amount of it. */
export const hasChosenAsset = ({ nft, requested, choice }: SendForm): boolean =>
  (nft ?? requested ?? choice) !== undefined;

/** Whether `next`, which a link or a code has brought, would send something else than the user has chosen. */
export const changesAsset = (form: SendForm, next: SendForm): boolean =>
  hasChosenAsset(form) &&
  (form.nft !== next.nft ||
    (form.choice ?? defaultKey(form)) !== (next.choice ?? defaultKey(next)));

/** Whether `next` would replace an amount, a note or, if `withRecipient` is set, a recipient. */
export function replacesEntered(form: SendForm, next: SendForm, withRecipient: boolean): boolean {
  const { amount, note, recipient } = form;
  return (
    (amount !== undefined && toJson(amount) !== toJson(next.amount)) ||
    (note !== '' && note !== next.note) ||
    (withRecipient && recipient.text !== '' && recipient.text !== next.recipient.text)
  );
}

/** The chosen option or, if it isn't available, the default one. */
export function selectOption(
  form: SendForm,
  options: readonly SendAssetOption[],
): SendAssetOption | undefined {
  const find = (key?: AssetKey) => options.find((option) => keyOf(option) === key);
  const chosen = find(form.choice);
  return chosen || form.isExact ? chosen : (find(defaultKey(form)) ?? options[0]);
}

/** The amount as text. Empty if it was entered for another asset than the selected one. */
export function readAmount(form: SendForm, selected: SendAssetOption | undefined): string {
  const { amount } = form;
  if (!amount || amount.asset !== (selected ? keyOf(selected) : defaultKey(form))) return '';
  if ('text' in amount) return amount.text;
  return selected ? toTypedText(amount.baseUnits, selected.decimals) : '';
}

/** Also makes the selected asset an explicit choice, so that the amount stays with it. */
export function typeAmount(
  form: SendForm,
  selected: SendAssetOption | undefined,
  text: string,
): SendForm {
  const asset = selected ? keyOf(selected) : defaultKey(form);
  return { ...form, choice: asset, amount: { asset, text } };
}

export const chooseAsset = (form: SendForm, choice: AssetKey): SendForm => ({
  ...form,
  choice,
  isExact: false,
  amount: undefined,
  fee: undefined,
});
