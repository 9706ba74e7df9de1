import { useState } from 'react';

import type { DetectedLedgerAccount } from '@/services/model/types';

type Accounts = readonly DetectedLedgerAccount[];

/** The names that the user has entered for the listed accounts, by derivation index. */
export function useAccountNames(accounts: Accounts) {
  const [typed, setTyped] = useState({ accounts, names: new Map<number, string>() });
  if (typed.accounts !== accounts) {
    const isListed = ([index]: [number, string]) =>
      accounts.some(({ derivationIndex }) => derivationIndex === index);
    setTyped({ accounts, names: new Map([...typed.names].filter(isListed)) });
  }
  const nameOf = ({ derivationIndex, accountLabel = '' }: DetectedLedgerAccount) =>
    typed.names.get(derivationIndex) ?? accountLabel;
  return {
    nameOf,
    labelOf: (account: DetectedLedgerAccount) =>
      nameOf(account).trim() || `Ledger Account ${account.derivationIndex}`,
    rename({ derivationIndex }: DetectedLedgerAccount, name: string) {
      setTyped({ accounts, names: new Map(typed.names).set(derivationIndex, name) });
    },
  };
}
