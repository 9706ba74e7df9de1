import { type RouteProp, useRoute } from '@react-navigation/native';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Quotation } from '@/components/ui/content/Quotation';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { RouteParamList } from '@/navigation/routes';
import { DAppIdentity } from '@/screens/walletconnect/DAppIdentity';
import { DAppPage } from '@/screens/walletconnect/DAppPage';
import type { Proposal } from '@/services/walletconnect/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountSelectionItem } from './AccountSelectionItem';
import { describeProposal } from './describeProposal';
import { useProposal } from './useProposal';

/** Shows a dApp that wants to connect, and lets the user choose the accounts for it. */
export function SessionProposalScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'WalletConnectSessionProposal'>>();
  const proposal = params?.sessionRequest ?? params?.proposal;
  if (proposal) return <ProposalForm proposal={proposal} />;
  return (
    <DAppPage title="WalletConnect">
      <PageNotice
        icon="warning"
        title="No proposal data"
        text="Waiting for a WalletConnect session proposal..."
      />
    </DAppPage>
  );
}

function ProposalForm({ proposal }: { proposal: Proposal }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { dApp, networks, methods } = describeProposal(proposal);
  const { accounts, selected, pendingAction, ...actions } = useProposal(proposal);
  const buttons = [
    <GlassButton
      key="reject"
      variant="secondary"
      size="lg"
      label="Reject"
      disabled={!!pendingAction}
      onPress={actions.reject}
      fullWidth
    />,
    <GlassButton
      key="connect"
      size="lg"
      label="Connect"
      loading={pendingAction === 'connect'}
      disabled={!!pendingAction || selected.length === 0}
      onPress={actions.connect}
      fullWidth
    />,
  ];
  return (
    <DAppPage title="Connect to dApp" buttons={buttons}>
      <GlassCard>
        <View style={styles.dApp}>
          <DAppIdentity dApp={dApp} />
          {dApp.description ? (
            <Quotation style={styles.text}>{dApp.description}</Quotation>
          ) : (
            <Text style={styles.text}>No description provided</Text>
          )}
        </View>
      </GlassCard>
      <DetailCard title="Requested Permissions and Networks">
        {networks.length > 0 && (
          <Text style={styles.text}>{`Networks: ${networks.join(', ')}`}</Text>
        )}
        {methods.length > 0 && <Text style={styles.text}>{`Methods: ${methods.join(', ')}`}</Text>}
      </DetailCard>
      <GlassCard>
        <View style={styles.accounts}>
          <View style={styles.heading}>
            <Text accessibilityRole="header" style={styles.title}>
              Accounts to Connect
            </Text>
            <GlassButton
              variant="ghost"
              size="sm"
              label={actions.areAllSelected ? 'Deselect All' : 'Select All'}
              disabled={!accounts}
              onPress={actions.toggleAll}
            />
          </View>
          {actions.loadAgain ? (
            <RetryNotice text="Your accounts could not be loaded." onRetry={actions.loadAgain} />
          ) : (
            !accounts && <ActivityIndicator accessibilityLabel="Loading accounts" color={primary} />
          )}
          {accounts?.length === 0 && (
            <Note isLive icon="information-circle-outline" color="primary">
              None of your accounts can sign. Add one by its recovery phrase, or from a Ledger or a
              signer phone, and connect again in the dApp.
            </Note>
          )}
          {accounts && selected.length === 0 && (
            <Note isLive icon="warning" color="error">
              Please select at least one account to connect
            </Note>
          )}
          {accounts?.map((signable) => (
            <AccountSelectionItem
              key={signable.account.id}
              {...signable}
              isSelected={selected.includes(signable)}
              onToggleSelection={actions.toggle}
            />
          ))}
        </View>
      </GlassCard>
      <Note icon="shield-checkmark" color="warning">
        Only connect to dApps you trust. Connected dApps will be able to view your account addresses
        and request transaction signatures.
      </Note>
    </DAppPage>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    text: { ...typography.bodySmall, color: colors.textSecondary },
    dApp: { gap: spacing.sm },
    accounts: { gap: spacing.sm },
    heading: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: spacing.sm },
    title: { ...typography.body, flexGrow: 1, fontWeight: '600', color: colors.text },
  });
