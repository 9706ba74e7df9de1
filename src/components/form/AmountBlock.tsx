import { StyleSheet } from 'react-native';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { formatExactAmount, userDecimalSeparator } from '@/utils/numbers/formatting';
import { FormBlock } from './FormBlock';
import { explainInvalidAmount } from './parseTypedAmount';

interface AmountBlockProps {
  asset: { symbol: string; decimals: number };
  text: string;
  onChange: (text: string) => void;
  /** Base units. Undefined if the text is not a valid amount. */
  amount?: bigint;
  /** Base units. Undefined until it is known. */
  max?: bigint;
  /** `max` comes from an old balance. */
  isUpdating?: boolean;
  disabled: boolean;
}

export function AmountBlock(props: AmountBlockProps) {
  const { asset, text, onChange, amount, max, isUpdating, disabled } = props;
  const styles = useThemedStyles(createStyles);
  const title = `Amount (${asset.symbol})`;
  const isWrong = text !== '' && amount === undefined;
  const isTooMuch = !!amount && max !== undefined && amount > max;
  // With all decimals: a rounded amount could be more than the account owns
  const most = max !== undefined && formatExactAmount(max, asset.decimals);
  const maxText = amount && most ? `Max: ${most} ${asset.symbol}` : '';
  const updatingText = maxText ? `${maxText} (updating)` : 'Updating your balance...';
  return (
    <FormBlock title={title}>
      <GlassInput
        accessibilityLabel={title}
        placeholder={`0${userDecimalSeparator()}${'0'.repeat(asset.decimals)}`}
        keyboardType="decimal-pad"
        autoComplete="off"
        editable={!disabled}
        error={isWrong || isTooMuch}
        value={text}
        onChangeText={onChange}
        inputStyle={[styles.amount, text.length > 16 && styles.longAmount]}
      />
      <LiveText
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[styles.line, (isWrong || isTooMuch) && styles.wrong]}
      >
        {isWrong ? explainInvalidAmount(text) : isUpdating ? updatingText : maxText}
      </LiveText>
    </FormBlock>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    amount: {
      fontSize: typography.heading2.fontSize,
      fontWeight: typography.heading2.fontWeight,
      fontVariant: typography.heading2.fontVariant,
    },
    // Small enough for 18 decimals on a narrow phone
    longAmount: { fontSize: typography.body.fontSize },
    line: {
      ...typography.bodySmall,
      minHeight: typography.bodySmall.lineHeight,
      color: colors.textSecondary,
    },
    wrong: { color: colors.error },
  });
