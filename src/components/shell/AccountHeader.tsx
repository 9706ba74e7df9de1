import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AddAccountModal } from '@/components/accounts/add/AddAccountModal';
import { UniversalHeader } from './UniversalHeader';
import type { AccountRecord } from '@/services/model/types';
import { useAddAccountSheet } from '@/components/accounts/add/accountRoutes';

interface AccountHeaderProps {
  title: string;
  subtitle?: string;
  /** Prevents choosing another account. */
  isFixed?: boolean;
  /** For a screen that keeps its account when another one becomes active. */
  account?: AccountRecord | null;
  /** Called after the chosen account has become the active one. */
  onAccountSelect?: (accountId: string) => void;
  /** False on the first screen of a tab. */
  showBackButton?: boolean;
  showAccountSelector?: boolean;
}

/** The header for screens that depend on the active account. It lets the user change the account or add one. */
export function AccountHeader({
  isFixed = false,
  showBackButton = true,
  onAccountSelect,
  ...header
}: AccountHeaderProps) {
  const navigation = useNavigation();
  const [isListVisible, setIsListVisible] = useState(false);
  const addAccount = useAddAccountSheet();
  return (
    <>
      <UniversalHeader
        {...header}
        showBackButton={showBackButton}
        onBackPress={() => navigation.goBack()}
        onAccountSelectorPress={() => !isFixed && setIsListVisible(true)}
      />
      <AccountListModal
        isVisible={isListVisible}
        account={header.account}
        onAccountSelect={onAccountSelect}
        onClose={() => setIsListVisible(false)}
        onAddAccount={() => {
          setIsListVisible(false);
          addAccount.open();
        }}
      />
      <AddAccountModal {...addAccount.sheet} />
    </>
  );
}
