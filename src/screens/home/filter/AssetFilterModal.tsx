/*
 * Shows a sheet with the sort order and the thresholds of the asset list. Its controls change a
 * draft in local state, and the parent hears nothing of it until a button in the footer is
 * pressed. draftOf makes the draft from the settings, with the thresholds as texts, and settingsOf
 * turns it back into settings. The draft starts again from the current settings when the sheet
 * opens or closes, or when the settings are replaced.
 */
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import type { IconName } from '@/components/ui/Icon';
import { OptionRow } from '@/components/ui/rows/OptionRow';
import { PageSheet } from '@/components/ui/overlays/PageSheet';
import { SheetSection } from '@/components/ui/overlays/SheetSection';
import { Toggle } from '@/components/ui/buttons/Toggle';
import type { AssetFilterSettings } from '@/stores/wallet/assetList/assetFilterStorage';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { formatFixed } from '@/utils/numbers/formatting';
import { draftOf, settingsOf } from './filterDraft';

interface AssetFilterModalProps {
  visible: boolean;
  /**
   * Compared by reference. The parent has to pass the same object as long as nothing has changed,
   * since a new one discards what the user has entered so far.
   */
  currentSettings: AssetFilterSettings;
  onClose: () => void;
  onApply: (settings: AssetFilterSettings) => void;
  onReset: () => void;
}

/**
 * The label and the icon are spread into the option row. The value is taken out first, because it
 * serves as the key and is compared with the draft.
 */
const sortKeys: { value: AssetFilterSettings['sortBy']; label: string; icon: IconName }[] = [
  { value: 'name', label: 'Name', icon: 'text' },
  { value: 'balance', label: 'Balance', icon: 'layers-outline' },
  { value: 'value', label: 'Value (USD)', icon: 'cash-outline' },
];
const sortOrders: { value: AssetFilterSettings['sortOrder']; label: string }[] = [
  { value: 'asc', label: 'Ascending' },
  { value: 'desc', label: 'Descending' },
];

/** Edits a copy of the asset list's settings, which is only applied by the button "Apply". */
export function AssetFilterModal({
  visible,
  currentSettings,
  onClose,
  onApply,
  onReset,
}: AssetFilterModalProps) {
  const styles = useThemedStyles(createStyles);
  const [draft, setDraft] = useState(() => draftOf(currentSettings));
  // The props that the draft was made from, kept to notice when they change.
  const [edited, setEdited] = useState({ visible, currentSettings });
  // Setting state during rendering makes React render again before anything is shown, so an
  // outdated draft never appears, as it could for a moment with an effect. The condition ends the
  // repetition, because the second pass finds both values equal. For example, if the user types 5
  // and closes the sheet without applying it, visible goes from true to false and the 5 is
  // replaced by the stored threshold.
  if (edited.visible !== visible || edited.currentSettings !== currentSettings) {
    setEdited({ visible, currentSettings });
    setDraft(draftOf(currentSettings));
  }
  // Merges the changes into the draft of the current render. A control that changes several fields
  // has to pass them in one call, because a second call in the same event would start from the old
  // draft and undo the first.
  const edit = (changes: Partial<typeof draft>) => setDraft({ ...draft, ...changes });

  return (
    <PageSheet
      isVisible={visible}
      onClose={onClose}
      title="Filter & Sort Assets"
      footer={
        <ButtonRow>
          <GlassButton
            fullWidth
            variant="secondary"
            label="Reset to Defaults"
            onPress={() => {
              // Bypasses the draft, which needs no reset of its own: closing the sheet makes a new
              // one from the settings.
              onReset();
              onClose();
            }}
          />
          <GlassButton
            fullWidth
            label="Apply"
            onPress={() => {
              // The threshold texts are parsed only now, so an unfinished number such as "0," can
              // stay in its field while the user is typing. A text without a number becomes null,
              // which is no threshold.
              onApply(settingsOf(draft));
              onClose();
            }}
          />
        </ButtonRow>
      }
    >
      <SheetSection title="Sort By">
        {sortKeys.map(({ value, ...option }) => (
          <OptionRow
            key={value}
            {...option}
            isSelected={draft.sortBy === value}
            onPress={() => edit({ sortBy: value })}
          />
        ))}
      </SheetSection>
      <SheetSection title="Sort Order">
        <ButtonRow>
          {sortOrders.map(({ value, label }) => (
            <OptionRow
              key={value}
              label={label}
              isSelected={draft.sortOrder === value}
              onPress={() => edit({ sortOrder: value })}
              isHalf
            />
          ))}
        </ButtonRow>
      </SheetSection>
      <View style={styles.row}>
        <View style={styles.half}>
          <Text style={styles.label}>Native Tokens First</Text>
          <Text style={styles.hint}>Always show ZUN and ALGO at the top of the list</Text>
        </View>
        <Toggle
          accessibilityLabel="Native Tokens First"
          value={draft.nativeTokensFirst}
          onValueChange={(nativeTokensFirst) => edit({ nativeTokensFirst })}
        />
      </View>
      <SheetSection title="Filter Thresholds">
        <GlassInput
          label="Hide balances below (token amount):"
          placeholder={`e.g., ${formatFixed(0.01, 2)}`}
          helperText="Assets with balance below this amount will be hidden"
          keyboardType="decimal-pad"
          value={draft.balanceThreshold}
          onChangeText={(balanceThreshold) => edit({ balanceThreshold })}
        />
        <GlassInput
          label="Hide value below (USD):"
          placeholder={`e.g., ${formatFixed(1, 2)}`}
          helperText="Assets with USD value below this amount will be hidden"
          keyboardType="decimal-pad"
          value={draft.valueThreshold}
          onChangeText={(valueThreshold) => edit({ valueThreshold })}
        />
      </SheetSection>
    </PageSheet>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    half: { flex: 1 },
    label: { ...typography.body, color: colors.text },
    hint: { ...typography.bodySmall, color: colors.textSecondary },
  });
