/*
 * Renders one row of a transaction history, which calls back with its transaction when pressed.
 * describeTransaction turns the record and the account's address into a label, an icon, a colour
 * and a sign, and the sign decides whether Amount is rendered at all. Counterparty works out from
 * the same record which address or remark goes below. The asset may arrive later than the
 * transaction, so the row can also be drawn without its picture, symbol and decimals.
 */
import { memo } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { Icon } from '@/components/ui/Icon';
import { TokenPicture } from '@/components/assets/TokenPicture';
import type { NetworkId } from '@/services/network/networks';
import type { TransactionRecord } from '@/services/network/types';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import {
  describeTransaction,
  directionOf,
  isOnlyRekeying,
  tokenIdText,
} from './describeTransaction';
import { formatExactAmount } from '@/utils/numbers/formatting';
import { TransactionAddressDisplay } from './TransactionAddressDisplay';
import { type TransferredAsset, transferredAssetId } from './useTransferredAssets';

interface TransactionListItemProps {
  transaction: TransactionRecord;
  /** A text, so that the row only renders again when it changes. */
  time: string;
  activeAccountAddress: string;
  networkId: NetworkId;
  /** Undefined until the asset's decimals are known. */
  asset?: TransferredAsset;
  /**
   * Takes the transaction as its argument, so that one function can serve a whole list. Passing a
   * new function on every render would defeat memo, which compares props by identity.
   */
  onPress: (transaction: TransactionRecord) => void;
}

export const TransactionListItem = memo(function TransactionListItem({
  transaction,
  time,
  activeAccountAddress,
  networkId,
  asset,
  onPress,
}: TransactionListItemProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const { label, icon, color, sign } = describeTransaction(
    transaction,
    activeAccountAddress,
    colors,
  );
  // tokenIdText gives undefined for id 0, and the last line then shows just the time. An ARC-200
  // token with id 395614 reads "Contract ID: 395614".
  const tokenId = tokenIdText(transferredAssetId(transaction), transaction.isArc200);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => onPress(transaction)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View>
        <TokenPicture pictures={[asset?.picture]} size={PICTURE} />
        <View style={[styles.mark, { backgroundColor: color }]}>
          <Icon name={icon} size={12} color={colors.background} />
        </View>
      </View>
      <View style={styles.texts}>
        <View style={styles.line}>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
            {label}
          </Text>
          {sign !== undefined && (
            <Amount transaction={transaction} asset={asset} sign={sign} color={color} />
          )}
        </View>
        <Counterparty
          transaction={transaction}
          activeAccountAddress={activeAccountAddress}
          networkId={networkId}
        />
        <View style={styles.line}>
          <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.when}>
            {time}
          </Text>
          {tokenId && (
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.tokenId}>
              {tokenId}
            </Text>
          )}
        </View>
      </View>
    </Pressable>
  );
});

interface AmountProps extends Pick<TransactionListItemProps, 'transaction' | 'asset'> {
  /**
   * Has neither plus nor minus if the account pays itself, but the amount is still shown.
   * Undefined doesn't get here, because the row then leaves Amount out.
   */
  sign: string;
  color: string;
}

/** Never truncates digits: a long amount gets its own line, and only the symbol is truncated. */
function Amount({ transaction: { amount }, asset, sign, color }: AmountProps) {
  const styles = useThemedStyles(createStyles);
  // Until the asset is known, the amount stays in its smallest units: 1500000 sent reads "-1500000
  // units" rather than a value with a wrong decimal point.
  const digits = sign + (asset ? formatExactAmount(amount, asset.decimals) : amount);
  // The sign and the separators count too: a text of 18 characters keeps the normal size, one of
  // 19 gets the smaller one.
  const textStyle = [styles.figure, digits.length > LONG_AMOUNT && styles.longFigure, { color }];
  return (
    <View style={styles.amount}>
      <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={textStyle}>
        {digits}
      </Text>
      <Text
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_LABEL_SCALE}
        style={[textStyle, styles.symbol]}
      >
        {asset?.symbol ?? 'units'}
      </Text>
    </View>
  );
}

function Counterparty({
  transaction,
  activeAccountAddress,
  networkId,
}: Pick<TransactionListItemProps, 'transaction' | 'activeAccountAddress' | 'networkId'>) {
  const styles = useThemedStyles(createStyles);
  const { type, amount, from, to, rekeyTo } = transaction;
  const isRekeying = isOnlyRekeying(transaction);
  const direction = directionOf(transaction, activeAccountAddress);
  // Shows the called application as it stands in the record, without a name lookup or a "To: ". A
  // call that only rekeys goes on, because the new signer matters more.
  if (type === 'application-call' && !isRekeying) return <Text style={styles.other}>{to}</Text>;
  // An opt-in is a transfer of 0 to itself and needs no remark, so the line is left out. The
  // amount is a bigint, and 0n is falsy.
  if (direction === 'self' && !isRekeying)
    return amount ? <Text style={styles.other}>Stays in this account</Text> : null;
  // The direction "neither" counts as incoming and so shows the sender. For a rekeying,
  // isOnlyRekeying has already found rekeyTo to be set, which the non-null assertion below relies
  // on.
  const isOutgoing = isRekeying || direction === 'sent';
  return (
    <TransactionAddressDisplay
      address={isRekeying ? rekeyTo! : isOutgoing ? to : from}
      networkId={networkId}
      isOutgoing={isOutgoing}
      style={styles.other}
      nameStyle={styles.name}
      addressStyle={styles.address}
    />
  );
}

const PICTURE = 44;
const MARK = 18;
const LONG_AMOUNT = 18;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    row: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.md,
      paddingHorizontal: spacing.md,
      paddingVertical: spacing.sm + spacing.xs,
    },
    pressed: { backgroundColor: colors.surfacePressed },
    mark: {
      position: 'absolute',
      right: -4,
      bottom: -2,
      width: MARK,
      height: MARK,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: MARK / 2,
    },
    texts: { flex: 1 },
    line: {
      flexDirection: 'row',
      alignItems: 'baseline',
      flexWrap: 'wrap',
      justifyContent: 'space-between',
      columnGap: spacing.sm,
    },
    label: { ...typography.body, fontWeight: '600', color: colors.text },
    amount: { flexDirection: 'row', flexWrap: 'wrap', columnGap: spacing.xs, maxWidth: '100%' },
    figure: { ...typography.body, maxWidth: '100%', fontWeight: '600' },
    longFigure: { ...typography.caption, fontWeight: '600' },
    symbol: { maxWidth: 210 },
    other: { ...typography.bodySmall, color: colors.textSecondary },
    name: { color: colors.primary },
    address: { fontFamily: monospace, fontSize: typography.caption.fontSize },
    tokenId: { ...typography.caption, color: colors.textSecondary },
    when: { ...typography.caption, color: colors.textMuted },
  });
