import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { StyleSheet, View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { NetworkDot } from '@/components/networks/NetworkLabel';
import { Note } from '@/components/ui/content/Note';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import type { IconName } from '@/components/ui/Icon';
import { ListRow } from '@/components/ui/rows/ListRow';
import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { AccountRecord } from '@/services/model/types';
import { describeUntil } from '@/services/transactions/check/signingKeys';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { AVAILABLE_NETWORKS, getNetworkDisplayName } from '@/services/network/networks';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { methodTexts, type RekeyMethod } from './rekeyTexts';
import { RekeyToLedger } from './targets/RekeyToLedger';
import { Section, StatusLine } from './targets/Section';
import { TargetList } from './targets/TargetList';
import type { RekeyChoice } from './useRekeyChoice';

const methods: [RekeyMethod, IconName][] = [
  ['standard', 'wallet-outline'],
  ['ledger', 'hardware-chip-outline'],
  ['airgap', 'qr-code-outline'],
  ['reverse', 'arrow-undo-outline'],
];

/** Shows the account, and lets the user select the network, the method and the target of the rekey. */
export function RekeyForm({ account, choice }: { account: AccountRecord; choice: RekeyChoice }) {
  const styles = useThemedStyles(createStyles);
  const { method, candidates, isReversible, keys } = choice;
  const isOffered = {
    standard: true,
    ledger: true,
    airgap: candidates.airgap.length > 0,
    reverse: isReversible || method === 'reverse',
  };
  return (
    <>
      <Section title={`Account to ${method === 'reverse' ? 'Remove Rekey From' : 'Rekey'}`}>
        <GlassCard>
          <View style={styles.card}>
            <ListRow
              picture={<AccountAvatar address={account.address} account={account} size={44} />}
              title={account.label || 'Account'}
              subtitle={formatAddress(account.address)}
              wraps
            />
            <RekeyStatus {...choice} />
            {keys?.next.map((key) => (
              <StatusLine key={key.address} icon="time-outline">
                {key.address === account.address
                  ? `The rekey may still be removed${describeUntil(key)}.`
                  : `May still be rekeyed to ${formatAddress(key.address)}${describeUntil(key)}.`}
              </StatusLine>
            ))}
          </View>
        </GlassCard>
      </Section>
      <Section
        title="Network"
        subtitle="Select the network where the rekey operation will be performed"
      >
        <OptionList label="Network">
          {AVAILABLE_NETWORKS.map((id) => (
            <OptionRow
              key={id}
              picture={<NetworkDot networkId={id} size={12} />}
              label={getNetworkDisplayName(id)}
              isSelected={id === choice.networkId}
              onPress={() => choice.setNetworkId(id)}
            />
          ))}
        </OptionList>
      </Section>
      <Section title="Rekey Method">
        <OptionList label="Rekey Method">
          {methods
            .filter(([name]) => isOffered[name])
            .map(([name, icon]) => (
              <OptionRow
                key={name}
                icon={icon}
                label={methodTexts[name].option}
                isSelected={name === method}
                onPress={() => choice.chooseMethod(name)}
              />
            ))}
        </OptionList>
      </Section>
      <Targets {...choice} />
    </>
  );
}

function RekeyStatus({ keys, isRekeyed, isControlled, checkAgain }: RekeyChoice) {
  if (!keys) return <StatusLine>Checking rekey status...</StatusLine>;
  if (!keys.current)
    return <RetryNotice text="The rekey status could not be checked." onRetry={checkAgain} />;
  if (!isRekeyed) return <StatusLine icon="key-outline">Not rekeyed</StatusLine>;
  return (
    <StatusLine
      icon={isControlled ? 'key' : 'lock-closed'}
      color={isControlled ? '#10B981' : '#F59E0B'}
    >
      {`Currently rekeyed to: ${formatAddress(keys.current)}`}
    </StatusLine>
  );
}

function Targets(choice: RekeyChoice) {
  const { method, texts, isOwnKeyElsewhere, candidates, target, chooseTarget } = choice;
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const selection = { selectedAccountId: target?.id, onSelectAccount: chooseTarget };
  switch (method) {
    case 'ledger':
      return (
        <RekeyToLedger
          {...selection}
          ledgerAccounts={candidates.ledger}
          onImportLedgerAccounts={() => navigate('LedgerAccountImport')}
        />
      );
    case 'reverse':
      return (
        <Section title="Remove Rekey">
          {isOwnKeyElsewhere ? (
            <Note icon="warning" color="error">
              {texts.consequence}
            </Note>
          ) : (
            <Note icon="information-circle" color="primary">
              This will remove the current rekey and return full signing authority back to the
              account itself. You will regain complete control without needing another account to
              sign transactions.
            </Note>
          )}
        </Section>
      );
    default:
      return <TargetList {...selection} kind={method} accounts={candidates[method]} />;
  }
}

const createStyles = ({ spacing }: Theme) => StyleSheet.create({ card: { gap: spacing.sm } });
