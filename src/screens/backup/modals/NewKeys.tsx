import { Note } from '@/components/ui/content/Note';
import { nameWithAddress } from '@/services/network/names/accountName';
import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';

/** Names the accounts whose keys a restore puts on this phone, although they were here without them. */
export function NewKeys({ accounts }: { accounts: AccountRecord[] }) {
  const isOffline = (account: AccountRecord) =>
    ownAccount(account).type === AccountType.REMOTE_SIGNER;
  const groups = [
    ['are on a signer phone now', accounts.filter(isOffline)],
    ['it does not have now', accounts.filter((account) => !isOffline(account))],
  ] as const;
  if (accounts.length === 0) return null;
  return (
    <Note icon="key-outline" color="warning">
      {groups
        .filter(([, members]) => members.length > 0)
        .map(
          ([place, members]) =>
            `The restore puts keys on this phone that ${place}: ${members.map(nameWithAddress).join(', ')}.`,
        )
        .join('\n\n')}
    </Note>
  );
}
