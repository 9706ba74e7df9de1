import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import type { NativeStackNavigationProp } from '@react-navigation/native-stack';
import { useMemo, useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { ProfileDescription } from '@/components/names/ProfileDescription';
import { useIsLowScreen } from '@/components/hooks/useIsLowScreen';
import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { IlumoProfileCard } from '@/components/names/IlumoProfileCard';
import { hasRisks, RiskTitles } from '@/components/signing/review/RiskTitles';
import { useRequestReview } from '@/components/signing/review/useRequestReview';
import { RiskNote } from '@/components/signing/review/RiskNote';
import { TransactionVerification } from '@/components/signing/review/TransactionVerification';
import { UnifiedTransactionAuthModal } from '@/components/signing/transaction/UnifiedTransactionAuthModal';
import { Note } from '@/components/ui/content/Note';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkConfig } from '@/services/network/networks';
import { formatWithSymbol } from '@/services/transactions/review/formatWithSymbol';
import { useNetworkStore } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { Footer } from '@/components/shell/Footer';
import { formatDecimalText } from '@/utils/numbers/decimalAmount';
import { convertAmountToBaseUnits, formatTotal, previewTransfer } from './transferRequest';
import { useConfirmation } from './useConfirmation';
import { useRecipientProfile } from '@/components/names/useRecipientProfile';
import { useAssetImage } from './useAssetImage';

/** Shows a payment before it is authorised. The result screen then replaces this one. */
export function TransactionConfirmationScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'TransactionConfirmation'>>();
  const navigation = useNavigation<NativeStackNavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  // Switching networks elsewhere must not change what is shown here
  const [networkId] = useState(() => params.networkId ?? useNetworkStore.getState().currentNetwork);
  const { profile, isLoading } = useRecipientProfile(params.recipient);
  const preview = useMemo(() => previewTransfer(params, networkId), [params, networkId]);
  const { items, labels, hasAllRisks } = useRequestReview(preview);
  const imageUrl = useAssetImage(params, networkId);

  const { recipient, assetSymbol, assetType, fromAccount } = params;
  const amount = formatDecimalText(params.amount);
  const risks = items.flatMap((item) => item.risks);
  const { name, color } = getNetworkConfig(networkId);
  const displayName = params.recipientName || profile?.name || formatAddress(recipient);
  const payment = `${amount} ${assetSymbol} to ${displayName}`;
  const { modal, isChecking, confirm } = useConfirmation(networkId, payment, displayName);
  // With large text on a small phone, only the first card is in sight, and that must be the one with the amount
  const isNarrow = useScaledWidth() < NARROW;
  const isCramped = useIsLowScreen() && isNarrow;
  const recipientCard = (
    <IlumoProfileCard
      address={recipient}
      name={params.recipientName}
      ilumoProfile={profile}
      isBrief
      isLoading={isLoading}
    />
  );

  return (
    <Screen>
      <UniversalHeader
        title="Confirm Transaction"
        subtitle="Review transaction details before sending"
        account={fromAccount}
        showBackButton
        onBackPress={() => navigation.goBack()}
      />
      <ScrollView contentContainerStyle={styles.content}>
        {!isCramped && recipientCard}
        <TransactionVerification
          fromAddress={fromAccount.address}
          fromAccount={fromAccount}
          signingAddress={fromAccount.address}
          recipient={recipient}
          recipientLabel={displayName}
          amount={amount}
          assetSymbol={assetSymbol}
          assetId={params.assetId}
          fee={params.estimatedFee}
          total={formatTotal(params)}
          note={params.note}
          networkId={networkId}
          networkName={params.networkId && name}
          networkColor={color}
          isZunTransaction={assetType === 'zun'}
          isNftTransfer={assetType === 'arc72'}
          nftToken={params.nftToken}
          assetImageUrl={imageUrl}
          canSign
        >
          {risks.map((risk) => (
            <RiskNote
              key={risk.title}
              {...risk}
              amount={risk.amount && formatWithSymbol(risk.amount, labels, networkId)}
            />
          ))}
          {params.notice && (
            <Note icon="alert-circle" color="warning">
              {params.notice}
            </Note>
          )}
        </TransactionVerification>
        {isCramped && recipientCard}
        <ProfileDescription profile={profile} title={`From the profile of ${displayName}`} />
      </ScrollView>
      <Footer notice={<RiskTitles items={items} />}>
        <GlassButton
          variant="secondary"
          size="lg"
          label="Cancel"
          onPress={() => navigation.goBack()}
          fullWidth
        />
        <GlassButton
          variant={hasRisks(items) ? 'danger' : 'primary'}
          size="lg"
          label="Confirm & Send"
          disabled={convertAmountToBaseUnits(params) === undefined}
          loading={isChecking || !hasAllRisks}
          onPress={() => void confirm()}
          fullWidth
        />
      </Footer>
      <UnifiedTransactionAuthModal
        {...modal}
        title="Authorize Transaction"
        message={`Authenticate to send ${payment}\n${recipient}`}
      />
    </Screen>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm, padding: spacing.md },
  });
