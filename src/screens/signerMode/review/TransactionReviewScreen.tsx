import {
  type NavigationProp,
  type RouteProp,
  useFocusEffect,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useCallback, useMemo, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { Footer } from '@/components/shell/Footer';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon, type IconName } from '@/components/ui/Icon';
import { AddressText } from '@/components/signing/review/AddressText';
import { CostOverview } from '@/components/signing/review/CostOverview';
import { hasRisks, RiskTitles } from '@/components/signing/review/RiskTitles';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { showDialog } from '@/platform/dialogs/dialogs';
import { setSignerAuthHandoff } from '@/services/signer/authHandoff';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { quoteText, sanitizeName } from '@/utils/sanitizeText';
import type { RouteParamList } from '@/navigation/routes';
import { FullDetails, RequestedTransaction } from './RequestedTransaction';
import { noLabels, readReview } from './readReview';
import { SignerAuthModal } from './SignerAuthModal';

/** Shows the effects of a scanned request, and lets the user authorise or reject it. */
export function TransactionReviewScreen() {
  const { request } = useRoute<RouteProp<RouteParamList, 'RemoteSignerTransactionReview'>>().params;
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const accounts = useAccounts();
  const review = useMemo(() => readReview(request, accounts), [request, accounts]);
  const [showsDetails, setShowsDetails] = useState(false);
  const [isAuthorising, setIsAuthorising] = useState(false);
  const [isSigning, setIsSigning] = useState(false);
  useFocusEffect(useCallback(() => setIsSigning(false), []));

  const app = sanitizeName(request.meta?.app);
  const { items, costs, networks } = review;
  const count = items.length;
  const isGroup = count > 1;
  const hasSeveralSenders = costs.some(({ sender }) => sender !== costs[0]!.sender);
  const summaries = items.map(({ summary }) => summary);

  const reject = () =>
    showDialog('Reject Transaction?', 'Are you sure you want to reject this signing request?', [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Reject',
        style: 'destructive',
        onPress: () => {
          useRemoteSignerStore.getState().setPendingRequest(null);
          navigation.goBack();
        },
      },
    ]);

  const startSigning = (pin?: string) => {
    setIsAuthorising(false);
    setIsSigning(true);
    setSignerAuthHandoff(request.id, pin);
    navigation.navigate('SignatureDisplay', { request });
  };

  return (
    <Screen>
      <UniversalHeader
        title="Review Transaction"
        showBackButton
        onBackPress={reject}
        showAccountSelector={false}
      />
      <ScrollView contentContainerStyle={styles.content}>
        {app && <Line icon="globe-outline" text={`From: ${quoteText(app)}`} />}
        <Line icon="git-network-outline" text={`Network: ${networks}`} />
        {isGroup && <Line icon="layers-outline" text={`Atomic Group: ${count} transactions`} />}
        {costs.map((cost, i) => (
          <GlassCard key={i}>
            {hasSeveralSenders && <AddressText address={cost.sender} />}
            <CostOverview cost={cost} labels={noLabels} />
          </GlassCard>
        ))}
        {items.map((item, i) => (
          <RequestedTransaction
            key={i}
            item={item}
            position={isGroup ? `${i + 1} of ${count}` : undefined}
          />
        ))}
        <GlassButton
          variant="ghost"
          icon={showsDetails ? 'chevron-up' : 'chevron-down'}
          iconPosition="right"
          label={`${showsDetails ? 'Hide' : 'Show'} Full Details`}
          onPress={() => setShowsDetails(!showsDetails)}
        />
        {showsDetails &&
          items.map((item, i) => (
            <FullDetails
              key={i}
              item={item}
              heading={isGroup ? `Transaction ${i + 1}` : undefined}
            />
          ))}
      </ScrollView>
      <Footer hasWideEnd notice={<RiskTitles items={summaries} />}>
        <GlassButton
          variant="ghostDanger"
          size="lg"
          icon="close-circle-outline"
          label="Reject"
          disabled={isSigning}
          onPress={reject}
          fullWidth
        />
        <GlassButton
          variant={hasRisks(summaries) ? 'danger' : 'primary'}
          size="lg"
          icon="checkmark"
          label={isGroup ? `Sign All ${count}` : 'Sign'}
          loading={isSigning}
          onPress={() => setIsAuthorising(true)}
          fullWidth
        />
      </Footer>
      {isAuthorising && (
        <SignerAuthModal
          transactionCount={count}
          onSuccess={startSigning}
          onCancel={() => setIsAuthorising(false)}
        />
      )}
    </Screen>
  );
}

function Line({ icon, text }: { icon: IconName; text: string }) {
  const styles = useThemedStyles(createStyles);
  const { textSecondary } = useThemeColors();
  return (
    <View style={styles.line}>
      <Icon name={icon} size={18} color={textSecondary} />
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    line: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    text: { ...typography.bodySmall, flexShrink: 1, color: colors.textSecondary },
  });
