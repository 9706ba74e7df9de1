import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AddAccountModal } from '@/components/accounts/add/AddAccountModal';
import { UniversalHeader } from './UniversalHeader';
import { useAddAccountSheet } from '@/components/accounts/add/accountRoutes';

interface AccountHeaderProps {
  title: string;
  subtitle?: string;
  /** Prevents changing the active account. */
  isFixed?: boolean;
  /** False on the first screen of a tab. */
  showBackButton?: boolean;
  showAccountSelector?: boolean;
}

/** The header for screens that depend on the active account. It lets the user change the account or add one. */
export function AccountHeader({
  isFixed = false,
  showBackButton = true,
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
