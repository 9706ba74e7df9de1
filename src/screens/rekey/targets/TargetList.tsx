import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { Note } from '@/components/ui/content/Note';
import { OptionList, OptionRow } from '@/components/ui/rows/OptionRow';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { Section } from './Section';

interface TargetListProps {
  kind: keyof typeof texts;
  accounts: readonly AccountRecord[];
  selectedAccountId?: string;
  onSelectAccount: (account: AccountRecord) => void;
}

const texts = {
  standard: {
    title: 'Select New Signing Account',
    subtitle: 'Choose which account in your wallet will have signing authority',
    emptyText: 'No other standard accounts available for rekeying',
  },
  airgap: {
    title: 'Select Airgap Signer',
    subtitle: 'Choose which airgap signer device will have signing authority',
    emptyText: 'No airgap signer accounts available. Import an airgap signer first.',
  },
};

/** Lets the user select the target among the accounts of one kind. */
export function TargetList({
  kind,
  accounts,
  selectedAccountId,
  onSelectAccount,
}: TargetListProps) {
  const { title, subtitle, emptyText } = texts[kind];
  return (
    <Section title={title} subtitle={subtitle}>
      {accounts.length === 0 ? (
        <Note icon="warning" color="warning">
          {emptyText}
        </Note>
      ) : (
        <OptionList label={title}>
          {accounts.map((account) => (
            <OptionRow
              key={account.id}
              picture={<AccountAvatar address={account.address} account={account} size={36} />}
              label={nameOf(account)}
              detail={formatAddress(account.address)}
              isSelected={account.id === selectedAccountId}
              onPress={() => onSelectAccount(account)}
            />
          ))}
        </OptionList>
      )}
    </Section>
  );
}

const nameOf = (account: AccountRecord) =>
  account.label ||
  (account.type === AccountType.REMOTE_SIGNER
    ? account.signerDeviceName || 'Airgap Signer'
    : 'Account');
