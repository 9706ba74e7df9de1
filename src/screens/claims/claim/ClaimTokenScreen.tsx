import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { DetailRow } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { amountText, ownerText } from '@/screens/claims/claimTexts';
import { TokenLine } from '@/screens/claims/TokenLine';
import {
  fromSerializableClaimableItem,
  toSerializableClaimableItem,
} from '@/services/claims/claimableItem';
import { Arc200TransactionService } from '@/services/transactions/create/Arc200TransactionService';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { ClaimPage } from './ClaimPage';

/** Claims one allowance, for the active account or for another address. */
export function ClaimTokenScreen() {
  const styles = useThemedStyles(createStyles);
  const { params } = useRoute<RouteProp<RouteParamList, 'ClaimToken'>>();
  const { setParams } = useNavigation<NavigationProp<RouteParamList, 'ClaimToken'>>();
  const item = fromSerializableClaimableItem(params.claimableItem);
  const symbol = item.tokenSymbol;
  const note = `Claiming ${symbol} from approval`;
  const content = (
    <GlassCard>
      <TokenLine item={item} subtitle={symbol} />
      <View style={styles.amount}>
        <Text style={styles.label}>Amount to Claim</Text>
        <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.digits}>
          {item.decimalsUnknown ? amountText(item) : `${amountText(item)} ${symbol}`}
        </Text>
      </View>
      <DetailRow label="From" value={ownerText(item)} />
    </GlassCard>
  );
  return (
    <ClaimPage
      title="Claim Token"
      all={[item]}
      onChange={([current]) => setParams({ claimableItem: toSerializableClaimableItem(current!) })}
      signingTitle={() => `Claim ${symbol}`}
      build={([claim]) =>
        Arc200TransactionService.buildArc200TransferFromGroup({ ...claim!, note })
      }
      feeLabel="Estimated Fee"
      describe={() => ({ content, buttonLabel: 'Claim Tokens' })}
    />
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    amount: { paddingVertical: spacing.md },
    label: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
    digits: { ...typography.heading2, textAlign: 'center', color: colors.text },
  });
