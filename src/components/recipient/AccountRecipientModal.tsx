import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import type { AccountRecord } from '@/services/model/types';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { RecipientRow } from './RecipientRow';

export interface AccountRecipientModalProps {
  isVisible: boolean;
  /** The sheet closed, or wants to. May come more than once. */
  onClose: () => void;
  /** Comes before `onClose`. The label is absent when the account has none. */
  onAccountSelect: (address: string, label?: string) => void;
}

const snapPoints = ['90%'];

/** Picks who is paid, among the wallet's other accounts. */
export function AccountRecipientModal({
  isVisible,
  onClose,
  onAccountSelect,
}: AccountRecipientModalProps) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const [search, setSearch] = useState('');
  const accounts = useOtherAccounts(search);

  const close = () => {
    setSearch('');
    onClose();
  };

  return (
    <Sheet
      isVisible={isVisible}
      onClose={close}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
      enablePanDownToClose={false}
    >
      <View style={styles.header}>
        <SheetHeader title="Select Recipient" onClose={close} />
        <View style={styles.search}>
          <GlassInput
            size="sm"
            leftIcon="search"
            placeholder="Search..."
            accessibilityLabel="Search recipients"
            autoCapitalize="none"
            autoCorrect={false}
            clearButton
            value={search}
            onChangeText={setSearch}
          />
        </View>
      </View>
      <BottomSheetFlatList
        data={accounts}
        keyExtractor={({ id }: AccountRecord) => id}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={[styles.list, { paddingBottom: bottom }]}
        ListEmptyComponent={<NobodyElse isSearching={search !== ''} />}
        renderItem={({ item: account }: { item: AccountRecord }) => (
          <RecipientRow
            picture={<AccountAvatar address={account.address} account={account} size={40} />}
            title={account.label || `Account ${account.address.slice(0, 6)}...`}
            address={account.address}
            onPress={() => {
              onAccountSelect(account.address, account.label);
              close();
            }}
          />
        )}
      />
    </Sheet>
  );
}

function useOtherAccounts(search: string): AccountRecord[] {
  const accounts = useAccounts();
  const activeId = useActiveAccount()?.id;
  return useMemo(() => {
    const wanted = search.trim() && search.toLowerCase();
    return accounts.filter(
      ({ id, label, address }) =>
        id !== activeId && [label, address].some((text) => text?.toLowerCase().includes(wanted)),
    );
  }, [accounts, activeId, search]);
}

function NobodyElse({ isSearching }: { isSearching: boolean }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.empty}>
      <Text style={styles.emptyTitle}>
        {isSearching ? 'No accounts found' : 'No other accounts'}
      </Text>
      <Text style={styles.emptyText}>
        {isSearching
          ? 'Try adjusting your search query.'
          : 'You only have one account in your wallet.'}
      </Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    header: { gap: spacing.md, paddingBottom: spacing.sm },
    search: { paddingHorizontal: spacing.md },
    list: { paddingHorizontal: spacing.sm },
    empty: { alignItems: 'center', gap: spacing.xs, padding: spacing.xl },
    emptyTitle: { ...typography.body, fontWeight: '600', color: colors.text },
    emptyText: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
