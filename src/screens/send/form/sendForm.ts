import type { NetworkId } from '@/services/network/networks';
import { toTypedText } from '@/utils/numbers/decimalAmount';
import type { NFTToken } from '@/services/nft/types';
import type { RecipientField } from '@/components/recipient/recipient';
import {
  assetKey,
  type AssetKey,
  keyOf,
  type SendAssetOption,
  type WantedAsset,
} from './assetOptions';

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
  return selected ? toTypedText(amount.baseUnits, selected.decimals) : '';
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
