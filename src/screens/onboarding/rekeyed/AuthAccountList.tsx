/*
 * Renders the accounts that a search for rekeyed accounts found, one row each, with a progress
 * block beneath them while the search runs. The list holds no selection of its own: it reads
 * `selectedAddresses` and reports presses through the callbacks, passing the whole account. A
 * notice takes the place of the list when there is nothing to show and nothing is loading.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AuthAccountRow } from './AuthAccountRow';
import type { FoundAccount } from './foundAccounts';

interface AuthAccountListProps {
  accounts: readonly FoundAccount[];
  /**
   * Holds addresses without a network, so an address found on both networks has two rows that are
   * checked and unchecked together. The row keys join network and address, as the address alone
   * would then be a duplicate key.
   */
  selectedAddresses: ReadonlySet<string>;
  onToggleSelect: (account: FoundAccount) => void;
  /**
   * Without this callback, a press on the details of a row does nothing.
   */
  onPreviewAccount?: (account: FoundAccount) => void;
  isLoading?: boolean;
  emptyMessage?: string;
}

export function AuthAccountList({
  accounts,
  selectedAddresses,
  onToggleSelect,
  onPreviewAccount,
  isLoading = false,
  emptyMessage = 'No auth accounts found for the selected Ledger accounts.',
}: AuthAccountListProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  // An empty list that is still loading goes on to the spinner below, so the notice can't appear
  // before the search has ended.
  if (accounts.length === 0 && !isLoading) {
    return <PageNotice icon="search" title="No Rekeyed Accounts Found" text={emptyMessage} />;
  }
  return (
    <View style={styles.list}>
      {accounts.map((account) => (
        <AuthAccountRow
          key={`${account.networkId}-${account.address}`}
          account={account}
          isSelected={selectedAddresses.has(account.address)}
          onToggle={() => onToggleSelect(account)}
          onPreview={() => onPreviewAccount?.(account)}
        />
      ))}
      {isLoading && (
        <View style={styles.loading}>
          <ActivityIndicator color={primary} />
          <Text style={styles.title}>Searching for accounts rekeyed to your Ledger...</Text>
          <Text style={styles.text}>Checking both Zun and Algorand networks</Text>
        </View>
      )}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    list: { gap: spacing.sm },
    loading: { alignItems: 'center', gap: spacing.sm, padding: spacing.lg },
    title: { ...typography.body, textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
