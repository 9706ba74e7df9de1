import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AccountRecord, AccountType } from '@/services/model/types';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useAccounts, useActiveAccount, useWalletStore } from '@/stores/walletStore';
import { nextFrame } from '@/utils/async/nextFrame';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountListHeader } from './AccountListHeader';
import { AccountListItem } from './AccountListItem';
import { activateAccount, deleteAccount } from './accountRowActions';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useStableCallback } from '@/components/hooks/useStableCallback';

export interface AccountListModalProps {
  isVisible: boolean;
  /** The selected account. Default: the active one. */
  account?: AccountRecord | null;
  /** Called when the sheet was closed, or should be. */
  onClose: () => void;
  onAddAccount?: () => void;
  /** Adds an edit button to each row. */
  onEditAccount?: (accountId: string) => void;
  /** Called after the chosen account has become the active one. */
  onAccountSelect?: (accountId: string) => void;
  /** Only accounts whose key is on this phone or on a Ledger. */
  filterSignable?: boolean;
  hideBalances?: boolean;
}

const snapPoints = ['85%'];
/** As many as fit on the screen. */
const INITIAL_ROWS = 8;
/** With more accounts than this there is a search field. */
const MAX_WITHOUT_SEARCH = 5;

function filterAccounts(accounts: AccountRecord[], signableOnly: boolean, search: string) {
  const query = search.toLowerCase();
  return accounts.filter(({ type, label, address }) => {
    if (signableOnly && type !== AccountType.STANDARD && type !== AccountType.LEDGER) return false;
    if (search.trim() === '') return true;
    return [label, address].some((text) => text?.toLowerCase().includes(query));
  });
}

/** Lets the user choose the active account. */
export function AccountListModal({
  isVisible,
  account,
  onClose,
  onAddAccount,
  onEditAccount,
  onAccountSelect,
  filterSignable = false,
  hideBalances = false,
}: AccountListModalProps) {
  const styles = useThemedStyles(createStyles);
  const accounts = useAccounts();
  const active = useActiveAccount();
  const selectedId = (account ?? active)?.id;
  const isSigner = useIsSignerMode();
  const { bottom } = useSafeAreaInsets();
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
  const close = () => {
    onClose();
    return nextFrame();
  };
  const { run } = useOneAtATime();
  const select = useStableCallback((accountId: string) =>
    run(async () => {
      if (await activateAccount(accountId, close)) onAccountSelect?.(accountId);
    }),
  );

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
        contentContainerStyle={{ paddingBottom: bottom }}
        ListEmptyComponent={
          <Text style={styles.empty}>
            {search === '' ? 'No accounts available' : 'No accounts found'}
          </Text>
        }
        renderItem={({ item }: { item: AccountRecord }) => (
          <AccountListItem
            account={item}
            isActive={item.id === selectedId}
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
    empty: {
      ...typography.body,
      paddingVertical: spacing.xl,
      textAlign: 'center',
      color: colors.textMuted,
    },
  });
