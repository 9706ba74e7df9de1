import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import { SheetScrollView } from '@/platform/views/SheetScrollView';
import { ChoiceButton } from '@/screens/swap/ChoiceButton';
import { percentText } from '@/screens/swap/swapTexts';
import { isValidSlippage, storeSlippage } from '@/services/swap/slippage';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatFixed } from '@/utils/numbers/formatting';
import { parseTypedNumber, toTypedNumber } from '@/utils/numbers/typedNumber';

const PRESETS = [0.5, 1, 2, 3];
const snapPoints = ['85%'];

interface SlippageSettingsModalProps {
  visible: boolean;
  /** Percent. */
  currentSlippage: number;
  onClose: () => void;
  onSave: (slippage: number) => void;
}

/** Sets by how many percent the received amount may be lower than quoted. */
export function SlippageSettingsModal({ visible, ...form }: SlippageSettingsModalProps) {
  return (
    <Sheet
      isVisible={visible}
      onClose={form.onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
    >
      <SheetHeader title="Slippage Tolerance" onClose={form.onClose} />
      <SlippageForm key={form.currentSlippage} {...form} />
    </Sheet>
  );
}

function SlippageForm({
  currentSlippage,
  onClose,
  onSave,
}: Omit<SlippageSettingsModalProps, 'visible'>) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { bottom } = useSafeAreaInsets();
  const [selected, setSelected] = useState(currentSlippage);
  /** The text of the custom field. Undefined while a preset is selected. */
  const [custom, setCustom] = useState(
    PRESETS.includes(selected) ? undefined : toTypedNumber(selected),
  );
  const isIgnored = !!custom && parseTypedNumber(custom) !== selected;
  const warning = getWarningMessage(selected);

  function handleCustomSlippageChange(typed: string): void {
    // Only the first separator: the tolerance is never high enough for a thousands separator
    const text = typed.replace(/[^\d.,]/g, '').replace(/(?<=[.,].*)[.,]/g, '');
    setCustom(text);
    const value = parseTypedNumber(text);
    if (isValidSlippage(value)) setSelected(value);
  }

  async function handleSave(): Promise<void> {
    await storeSlippage(selected);
    onSave(selected);
    onClose();
  }

  return (
    <SheetScrollView
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.content, { paddingBottom: bottom }]}
    >
      <Text style={styles.text}>
        Slippage is the difference between the expected price and the executed price.
      </Text>
      <View accessibilityRole="radiogroup">
        <ButtonRow hasShortLabels>
          {PRESETS.map((preset) => (
            <ChoiceButton
              key={preset}
              label={percentText(preset)}
              color={primary}
              isChosen={custom === undefined && preset === selected}
              onPress={() => {
                setSelected(preset);
                setCustom(undefined);
              }}
            />
          ))}
        </ButtonRow>
      </View>
      <View style={styles.custom}>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
          Custom
        </Text>
        <View style={styles.field}>
          <GlassInput
            accessibilityLabel="Custom"
            placeholder={formatFixed(0, 1)}
            keyboardType="decimal-pad"
            maxLength={5}
            borderColor={custom === undefined ? undefined : primary}
            value={custom ?? ''}
            onChangeText={handleCustomSlippageChange}
          />
        </View>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
          %
        </Text>
      </View>
      {isIgnored && (
        <Text style={styles.text}>
          Enter more than 0 and at most 50, or {percentText(selected)} is saved.
        </Text>
      )}
      {warning && (
        <Note icon="warning-outline" color="warning">
          {warning}
        </Note>
      )}
      <GlassButton
        size="lg"
        fullWidth
        label="Save Settings"
        disabled={!isValidSlippage(selected)}
        onPress={() => void handleSave()}
      />
    </SheetScrollView>
  );
}

function getWarningMessage(slippage: number): string | undefined {
  if (slippage < 0.1) return 'Your transaction may fail due to low slippage tolerance';
  return slippage > 5 ? 'High slippage tolerance may result in unfavorable rates' : undefined;
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    custom: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    label: { ...typography.body, fontWeight: '600', color: colors.text },
    field: { flex: 1 },
  });
