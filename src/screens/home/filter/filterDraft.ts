import type { AssetFilterSettings } from '@/stores/wallet/assetList/assetFilterStorage';
import { parseTypedNumber, toTypedNumber } from '@/utils/numbers/typedNumber';

/** The settings while they are being edited. The thresholds are the texts of their fields. */
export type FilterDraft = Omit<AssetFilterSettings, 'balanceThreshold' | 'valueThreshold'> & {
  balanceThreshold: string;
  valueThreshold: string;
};

export const draftOf = (settings: AssetFilterSettings): FilterDraft => ({
  ...settings,
  balanceThreshold: thresholdText(settings.balanceThreshold),
  valueThreshold: thresholdText(settings.valueThreshold),
});

export const settingsOf = (draft: FilterDraft): AssetFilterSettings => ({
  ...draft,
  balanceThreshold: parseThreshold(draft.balanceThreshold),
  valueThreshold: parseThreshold(draft.valueThreshold),
});

/** Zero hides nothing either. Backups contain it instead of an empty field. */
const thresholdText = (threshold: number | null) => (threshold ? toTypedNumber(threshold) : '');

function parseThreshold(text: string): number | null {
  const value = parseTypedNumber(text);
  return Number.isFinite(value) ? value : null;
}
