import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';

import { type AccountRecord, AccountType } from '@/services/model/types';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useAccounts, useActiveAccount, useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountListHeader } from './AccountListHeader';
import { AccountListItem } from './AccountListItem';
import { deleteAccount } from './accountRowActions';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { useStableCallback } from '@/components/hooks/useStableCallback';

export interface AccountListModalProps {
  isVisible: boolean;
  /** The sheet closed, or wants to. */
  onClose: () => void;
  onAddAccount?: () => void;
  /** Rows show an edit button when given. */
  onEditAccount?: (accountId: string) => void;
  /** An account was chosen and is now the active one. */
  onAccountSelect?: (accountId: string) => void;
  /** Only accounts whose key is on this phone or on a Ledger. */
  filterSignable?: boolean;
  hideBalances?: boolean;
}

const snapPoints = ['85%'];
/** As many as a phone shows at once. */
const INITIAL_ROWS = 8;
/** More accounts than this are hard to overlook without a search. */
const MAX_WITHOUT_SEARCH = 5;

function filterAccounts(accounts: AccountRecord[], signableOnly: boolean, search: string) {
  const query = search.toLowerCase();
  return accounts.filter(({ type, label, address }) => {
    if (signableOnly && type !== AccountType.STANDARD && type !== AccountType.LEDGER) return false;
    if (search.trim() === '') return true;
    return [label, address].some((text) => text?.toLowerCase().includes(query));
  });
}

/** The account picker. Choosing an account always makes it the wallet's active one. */
export function AccountListModal({
  isVisible,
  onClose,
  onAddAccount,
  onEditAccount,
  onAccountSelect,
  filterSignable = false,
  hideBalances = false,
}: AccountListModalProps) {
  const styles = useThemedStyles(createStyles);
  const accounts = useAccounts();
  const activeId = useActiveAccount()?.id;
  const isSigner = useIsSignerMode();
  const [search, setSearch] = useState('');
  const listed = useMemo(
    () => filterAccounts(accounts, filterSignable, search),
    [accounts, filterSignable, search],
  );

  useEffect(() => {
    if (!isVisible || hideBalances) return;
    void useWalletStore.getState().showLastKnownBalances();
  }, [isVisible, hideBalances]);

  const edit = useStableCallback(onEditAccount);
  const select = useStableCallback((accountId: string) => {
    onClose();
    onAccountSelect?.(accountId);
  });

  return (
    <Sheet
      isVisible={isVisible}
      onClose={onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
    >
      <AccountListHeader
        onAdd={onAddAccount}
        onClose={onClose}
        search={
          accounts.length > MAX_WITHOUT_SEARCH ? { text: search, onChange: setSearch } : undefined
        }
      />
      <BottomSheetFlatList
        data={listed}
        initialNumToRender={INITIAL_ROWS}
        windowSize={5}
        keyExtractor={({ id }: AccountRecord) => id}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.list}
        ListEmptyComponent={
          <Text style={styles.empty}>
            {search === '' ? 'No accounts available' : 'No accounts found'}
          </Text>
        }
        renderItem={({ item }: { item: AccountRecord }) => (
          <AccountListItem
            account={item}
            isActive={item.id === activeId}
            onSelect={select}
            onEdit={onEditAccount && edit}
            onDelete={deleteAccount}
            hideBalance={hideBalances || isSigner}
          />
        )}
      />
    </Sheet>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    list: { paddingBottom: spacing.xl },
    empty: {
      ...typography.body,
      paddingVertical: spacing.xl,
      textAlign: 'center',
      color: colors.textMuted,
    },
  });
