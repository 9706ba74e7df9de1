import { BottomSheetFlatList } from '@gorhom/bottom-sheet';
import { useMemo, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { useAccountTypeLabel } from '@/components/accounts/list/useAccountTypeLabel';
import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import type { AccountRecord } from '@/services/model/types';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { ListTabs } from '@/components/ui/inputs/ListTabs';
import type { Friend } from '@/services/friends/friend';
import { useSortedFriends } from '@/stores/friendsStore';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { FriendRow } from './FriendRow';
import { RecipientRow } from './RecipientRow';

export interface AccountRecipientModalProps {
  isVisible: boolean;
  /** Isn't offered. Default: the active account. */
  payer?: AccountRecord | null;
  /** Called when the sheet was closed, or should be. May be called more than once. */
  onClose: () => void;
  /** Called before `onClose`. For a friend, the label is their name. */
  onAccountSelect: (address: string, label?: string, isFriend?: true) => void;
}

const snapPoints = ['90%'];

const tabs = [
  { id: 'accounts', label: 'Accounts', icon: 'wallet-outline' },
  { id: 'friends', label: 'Friends', icon: 'people-outline' },
] as const;
type Tab = (typeof tabs)[number]['id'];

const emptyTexts = {
  accounts: ['No other accounts', 'You only have one account in your wallet.'],
  friends: ['No friends yet', 'Add friends by their Ilumo name in the Friends screen.'],
};

/** Lets the user choose a recipient among the wallet's other accounts and the friends. */
export function AccountRecipientModal({ isVisible, ...actions }: AccountRecipientModalProps) {
  return (
    <Sheet
      isVisible={isVisible}
      onClose={actions.onClose}
      snapPoints={snapPoints}
      enableDynamicSizing={false}
      enablePanDownToClose={false}
    >
      <Picker {...actions} />
    </Sheet>
  );
}

/** Unmounted when the sheet closes, which resets the tab and the search. */
function Picker({
  payer,
  onClose,
  onAccountSelect,
}: Omit<AccountRecipientModalProps, 'isVisible'>) {
  const styles = useThemedStyles(createStyles);
  const { bottom } = useSafeAreaInsets();
  const [search, setSearch] = useState('');
  const [tab, setTab] = useState<Tab>('accounts');
  const found = useMatchingRecipients(search, payer);

  const pick = (...choice: Parameters<typeof onAccountSelect>) => {
    onAccountSelect(...choice);
    onClose();
  };

  const row = ({ item }: { item: AccountRecord | Friend }) =>
    'ilumoName' in item ? (
      <FriendRow friend={item} onPress={() => pick(item.address, item.ilumoName, true)} />
    ) : (
      <AccountRow account={item} onPress={() => pick(item.address, item.label)} />
    );

  return (
    <>
      <View style={styles.header}>
        <SheetHeader title="Select Recipient" onClose={onClose} />
        <ListTabs tabs={tabs} selected={tab} onSelect={setTab} />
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
        data={found[tab]}
        keyExtractor={({ id }: AccountRecord | Friend) => id}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={[styles.list, { paddingBottom: bottom }]}
        ListEmptyComponent={<EmptyList tab={tab} isSearching={search !== ''} />}
        renderItem={row}
      />
    </>
  );
}

function AccountRow({ account, onPress }: { account: AccountRecord; onPress: () => void }) {
  const { address, label } = account;
  return (
    <RecipientRow
      picture={<AccountAvatar address={address} account={account} size={40} />}
      title={label || `Account ${formatAddress(address)}`}
      address={address}
      caption={useAccountTypeLabel(account) || undefined}
      wraps
      onPress={onPress}
    />
  );
}

function useMatchingRecipients(
  search: string,
  payer: AccountRecord | null | undefined,
): Record<Tab, (AccountRecord | Friend)[]> {
  const accounts = useAccounts();
  const active = useActiveAccount();
  const payerId = (payer ?? active)?.id;
  const friends = useSortedFriends();
  return useMemo(() => {
    const query = search.trim() && search.toLowerCase();
    const matches = (...texts: (string | undefined)[]) =>
      texts.some((text) => text?.toLowerCase().includes(query));
    return {
      accounts: accounts.filter(
        ({ id, label, address }) => id !== payerId && matches(label, address),
      ),
      friends: friends.filter(({ ilumoName, address, bio, notes }) =>
        matches(ilumoName, address, bio, notes),
      ),
    };
  }, [accounts, payerId, friends, search]);
}

function EmptyList({ tab, isSearching }: { tab: Tab; isSearching: boolean }) {
  const styles = useThemedStyles(createStyles);
  const [title, text] = isSearching
    ? [`No ${tab} found`, 'Try adjusting your search query.']
    : emptyTexts[tab];
  return (
    <View style={styles.empty}>
      <Text style={styles.emptyTitle}>{title}</Text>
      <Text style={styles.emptyText}>{text}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    header: { paddingBottom: spacing.sm },
    search: { paddingHorizontal: spacing.md + spacing.xs },
    list: { paddingHorizontal: spacing.sm },
    empty: { alignItems: 'center', gap: spacing.xs, padding: spacing.xl },
    emptyTitle: { ...typography.body, fontWeight: '600', color: colors.text },
    emptyText: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
