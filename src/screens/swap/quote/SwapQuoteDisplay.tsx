import {
  ActivityIndicator,
  Pressable,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { Icon } from '@/components/ui/Icon';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { LiveText } from '@/components/ui/content/LiveText';
import { HIGH_IMPACT, quotedText, rateText, UNKNOWN } from '@/screens/swap/swapTexts';
import type { SwapQuote, SwapToken } from '@/services/swap/types';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { formatFixed } from '@/utils/numbers/formatting';
import { QuoteHeader, type QuoteHeaderProps } from './QuoteHeader';
import { getRouteLabel } from './routeSteps';

interface SwapQuoteDisplayProps extends QuoteHeaderProps {
  quote?: SwapQuote;
  inputToken?: SwapToken;
  outputToken?: SwapToken;
  error?: string;
  /** Why there is no quote yet. */
  hint?: string;
  onRouteDetailPress: () => void;
}

/** The price impact in percent, from which on it is shown as a warning. */
const NOTABLE_IMPACT = 1;
/** With fewer base units, rounding the output down may cost more than a percent. */
const ROUGH_OUTPUT = 100n;

/** The quote, or a notice why there is none. Both have the same height, so that the button below doesn't move. */
export function SwapQuoteDisplay(props: SwapQuoteDisplayProps) {
  const { quote, inputToken, outputToken, error, loading } = props;
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const { fontScale } = useWindowDimensions();
  const notice = [styles.notice, { minHeight: 92 + 80 * fontScale }];

  if (error)
    return (
      <View style={notice}>
        <Icon name="alert-circle-outline" size={28} color={colors.error} />
        <LiveText accessibilityRole="alert" style={[styles.text, { color: colors.error }]}>
          {error}
        </LiveText>
        <View>
          <GlassButton variant="secondary" size="sm" label="Try Again" onPress={props.onRefresh} />
        </View>
      </View>
    );
  if (!quote || !inputToken || !outputToken)
    return (
      <View style={notice}>
        <Icon name="swap-horizontal" size={28} color={colors.textMuted} />
        <Text style={styles.text}>
          {props.hint ?? (loading ? 'Getting a quote...' : 'Enter an amount to get a quote')}
        </Text>
      </View>
    );

  const { rate, priceImpact } = quote;
  const impact = priceImpact ?? 0;
  const isTinyImpact = priceImpact !== undefined && impact < 0.01;
  const isHighImpact = impact >= HIGH_IMPACT;
  const impactColor = isHighImpact
    ? colors.error
    : impact >= NOTABLE_IMPACT
      ? colors.warning
      : colors.success;
  const route = getRouteLabel(quote.route);
  const infoIcon = (
    <View style={styles.info}>
      <Icon name="information-circle-outline" size={14} color={colors.textMuted} />
    </View>
  );
  return (
    <GlassCard animated={false} padding="none">
      <View style={[styles.rows, loading && styles.dimmed]}>
        <QuoteHeader {...props} />
        <DetailRow
          label="Rate"
          value={
            rate ? `1 ${inputToken.symbol} = ${rateText(rate)} ${outputToken.symbol}` : UNKNOWN
          }
        />
        <DetailRow
          label="Price Impact"
          mark={infoIcon}
          value={
            <Text style={[styles.impact, { color: impactColor }]}>
              {isTinyImpact ? `<${formatFixed(0.01, 2)}` : formatFixed(impact, 2)}%
            </Text>
          }
        />
        <DetailRow
          label="Minimum Received"
          mark={infoIcon}
          value={quotedText(quote.minimumOutputAmount, outputToken)}
        />
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`Route: ${route}`}
          hitSlop={12}
          onPress={props.onRouteDetailPress}
        >
          <DetailRow
            label="Route"
            mark={infoIcon}
            value={route}
            badge={<Icon name="chevron-forward" size={18} color={colors.primary} />}
          />
        </Pressable>
        {BigInt(quote.outputAmount) < ROUGH_OUTPUT && (
          <Note icon="information-circle-outline" color="primary">
            {`${outputToken.symbol} can’t be divided any further. You may get as much for a smaller amount.`}
          </Note>
        )}
        {isHighImpact && (
          <Note icon="warning-outline" color="error">
            High price impact. You may lose a significant portion of your funds.
          </Note>
        )}
      </View>
      {loading && (
        <View style={styles.overlay}>
          <ActivityIndicator size="small" color={colors.primary} />
          <Text style={[styles.impact, { color: colors.primary }]}>Updating...</Text>
        </View>
      )}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    notice: {
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      padding: spacing.md,
    },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    rows: { gap: spacing.sm, padding: spacing.md, paddingTop: spacing.sm },
    info: { marginLeft: -spacing.xs },
    dimmed: { opacity: 0.5 },
    impact: { ...typography.bodySmall, fontWeight: '600' },
    overlay: {
      ...StyleSheet.absoluteFill,
      flexDirection: 'row',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.sm,
      backgroundColor: withAlpha(colors.card, 0.7),
    },
  });
