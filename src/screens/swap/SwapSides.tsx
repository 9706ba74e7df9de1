import { useState } from 'react';
import { Pressable, StyleSheet, Text, TextInput, View } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import { useTakesLong } from '@/components/hooks/useTakesLong';
import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { FormBlock } from '@/components/form/FormBlock';
import { explainInvalidAmount } from '@/components/form/parseTypedAmount';
import { Icon } from '@/components/ui/Icon';
import { Skeleton, SkeletonGroup } from '@/components/ui/surfaces/Skeleton';
import type { SwapToken } from '@/services/swap/types';
import { largestFittingSize } from '@/theme/fittingSize';
import { formatFixed, formatMinimum } from '@/utils/numbers/formatting';
import { toLatinDigits } from '@/utils/numbers/latinDigits';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { Swap } from './form/useSwap';
import { amountText, toWholeTokens, UNKNOWN, usdText } from './swapTexts';
import { TokenButton } from './tokens/TokenButton';

interface SwapSidesProps {
  swap: Swap;
  onChoose: (side: 'input' | 'output') => void;
}

const CARD_PADDING = 64;
const TOKEN_BUTTON_WIDTH = 150;
const amountSizes = [24, 20, 16];
const SMALLEST_SIZE = 11;
/** Most quotes fit beside the token's button then. */
const MIN_WIDTH_BESIDE = 130;

/** The amounts and tokens to pay and to receive, with the button that switches them. */
export function SwapSides({ swap, onChoose }: SwapSidesProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const { networkId, input, output, text, amount, inputBalance, quote } = swap;
  const disabled = swap.isBusy;
  const isStale = useTakesLong(swap.isBalanceStale);
  const isInvalid = !!input && amount === undefined && !/^[.,]?$/.test(text);
  const expected =
    quote && output
      ? formatMinimum(BigInt(quote.outputAmount), output.decimals)
      : formatFixed(0, 1);
  const balance =
    input && inputBalance !== undefined
      ? amountText(inputBalance, input.decimals, input.decimals)
      : UNKNOWN;
  // Both amounts have the same size. It must not change with each key while the next quote is loading
  const [lastExpected, setLastExpected] = useState(expected);
  if (quote && expected !== lastExpected) setLastExpected(expected);
  const amounts = [text, lastExpected];
  const cardWidth = useScaledWidth(CARD_PADDING);
  const widthBeside = cardWidth - TOKEN_BUTTON_WIDTH;
  const sizeBeside = largestFittingSize(amounts, amountSizes, widthBeside);
  // The tokens' buttons are then below the amounts
  const isNarrow = widthBeside < MIN_WIDTH_BESIDE || !sizeBeside;
  const fontSize = isNarrow ? largestFittingSize(amounts, amountSizes, cardWidth) : sizeBeside;
  const amountRow = [styles.row, isNarrow && styles.wrap];
  const amountStyle = [
    styles.amount,
    isNarrow && styles.fullWidth,
    { fontSize: fontSize ?? SMALLEST_SIZE },
  ];

  const amountInUsd = (token?: SwapToken, baseUnits?: bigint | string) =>
    token && baseUnits
      ? (quote?.tokenValues?.[token.id] ?? 0) * toWholeTokens(baseUnits, token.decimals)
      : 0;

  return (
    <View>
      <FormBlock title="You pay">
        <View style={amountRow}>
          <TextInput
            accessibilityLabel="Amount to pay"
            placeholder={formatFixed(0, 1)}
            placeholderTextColor={colors.placeholder}
            keyboardType="decimal-pad"
            autoComplete="off"
            editable={!!input && !disabled}
            value={text}
            onChangeText={(typed) => swap.setText(toLatinDigits(typed))}
            style={[amountStyle, styles.field]}
          />
          <TokenButton
            label="Token to pay with"
            token={input}
            networkId={networkId}
            disabled={disabled}
            onPress={() => onChoose('input')}
          />
        </View>
        <View style={[styles.row, styles.footer]}>
          <Text style={[styles.detail, styles.usdValue]}>
            {usdText(quote?.usdIn ?? amountInUsd(input, amount))}
          </Text>
          {input && (
            <View style={[styles.row, styles.holding]}>
              <Text
                style={[
                  styles.detail,
                  styles.balance,
                  balance.length > 20 && styles.longBalance,
                  !!amount && amount > (inputBalance ?? amount) && styles.error,
                ]}
              >
                {isStale && inputBalance !== undefined ? 'Was' : 'Bal'}: {balance}
              </Text>
              <Pressable
                accessibilityRole="button"
                hitSlop={12}
                disabled={disabled}
                onPress={swap.enterMaxAmount}
              >
                <Text style={styles.max}>MAX</Text>
              </Pressable>
            </View>
          )}
        </View>
        {(isInvalid || swap.isTooMuch) && (
          <LiveText accessibilityRole="alert" style={[styles.detail, styles.error]}>
            {isInvalid
              ? explainInvalidAmount(text)
              : `There is not enough ${input?.symbol} in the account.`}
          </LiveText>
        )}
      </FormBlock>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel="Switch direction"
        hitSlop={4}
        disabled={!input || !output || disabled}
        onPress={swap.switchDirection}
        style={[styles.direction, isNarrow && styles.apart]}
      >
        <Icon
          name="swap-vertical"
          size={20}
          color={input && output ? colors.primary : colors.textMuted}
        />
      </Pressable>
      <FormBlock title="You receive">
        <View style={amountRow}>
          {swap.isLoading ? (
            <SkeletonGroup label="Getting a quote">
              <Skeleton width={110} height={28} />
            </SkeletonGroup>
          ) : (
            <Text style={[amountStyle, !quote && { color: colors.placeholder }]}>{expected}</Text>
          )}
          <TokenButton
            label="Token to receive"
            token={output}
            networkId={networkId}
            disabled={disabled}
            onPress={() => onChoose('output')}
          />
        </View>
        <Text style={[styles.detail, styles.footer]}>
          {swap.isLoading ? '' : usdText(quote?.usdOut ?? amountInUsd(output, quote?.outputAmount))}
        </Text>
      </FormBlock>
    </View>
  );
}

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'space-between',
      gap: spacing.sm,
    },
    wrap: { flexWrap: 'wrap' },
    fullWidth: { flexBasis: '100%' },
    footer: { minHeight: typography.bodySmall.lineHeight, flexWrap: 'wrap', rowGap: 0 },
    // Reserves the space, because the value appears later, with the quote, and must not move a long balance
    usdValue: { minWidth: 100, minHeight: typography.bodySmall.lineHeight },
    holding: { flexShrink: 1, marginLeft: 'auto' },
    amount: {
      flex: 1,
      minWidth: 0,
      fontWeight: '600',
      color: colors.text,
    },
    longBalance: { fontSize: typography.caption.fontSize },
    field: { minHeight: 44, padding: 0, outlineWidth: 0, outlineStyle: 'solid' },
    detail: { ...typography.bodySmall, color: colors.textSecondary },
    balance: { flexShrink: 1, minWidth: 0, textAlign: 'right' },
    error: { color: colors.error },
    max: { ...typography.bodySmall, fontWeight: '700', color: colors.primary },
    direction: {
      zIndex: 1,
      alignSelf: 'center',
      alignItems: 'center',
      justifyContent: 'center',
      width: 36,
      height: 36,
      marginBottom: -20,
      marginTop: -8,
      borderRadius: borderRadius.pill,
      borderWidth: 1,
      borderColor: colors.border,
      backgroundColor: colors.surfaceElevated,
    },
    // Otherwise it would cover the next title
    apart: { marginBottom: spacing.xs },
  });
