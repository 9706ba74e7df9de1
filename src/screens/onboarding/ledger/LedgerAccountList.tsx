/*
 * Lists the accounts found by a scan and decides what a press on one of them does. The selection
 * belongs to the caller: rows read it from `selectedIndexes`, and a press is reported through the
 * callbacks. Header, footer and the notice for an empty list are all part of the scrolling
 * content.
 */
import type { ReactElement } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import type { DetectedLedgerAccount } from '@/services/model/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { LedgerAccountRow } from './LedgerAccountRow';

export interface LedgerAccountListProps {
  accounts: readonly DetectedLedgerAccount[];
  /**
   * Holds derivation indexes, not addresses, so two accounts with the same index would be selected
   * together.
   */
  selectedIndexes: ReadonlySet<number>;
  onToggleSelect: (account: DetectedLedgerAccount) => void;
  onPreviewAccount?: (account: DetectedLedgerAccount) => void;
  /** During a scan, rows are still being added and can't be selected yet. */
  isScanning: boolean;
  hasScanned: boolean;
  /** Whether the list ends above a footer, and not at the bottom of the screen. */
  hasFooter: boolean;
  emptyMessage?: string;
  listHeaderComponent?: ReactElement;
  listFooterComponent?: ReactElement;
}

export function LedgerAccountList({
  accounts,
  selectedIndexes,
  onToggleSelect,
  onPreviewAccount,
  isScanning,
  hasScanned,
  hasFooter,
  emptyMessage = 'Adjust the derivation range and scan again.',
  listHeaderComponent,
  listFooterComponent,
}: LedgerAccountListProps) {
  const styles = useThemedStyles(createStyles);
  // Applied only when nothing follows below the list. With a footer, the list doesn't end at the
  // bottom of the screen.
  const paddingBottom = useBottomPadding();
  const press = (account: DetectedLedgerAccount) => {
    // An account in the wallet can't be selected, but its details can still be opened. A press on
    // another one toggles it first and then previews it.
    if (!account.existsInWallet) onToggleSelect(account);
    onPreviewAccount?.(account);
  };
  // Rows depend on the selection as well as on `data`, which `extraData` tells the FlatList. Keys
  // join index and address, so the same index with a different address becomes a new row. The
  // empty notice waits for a finished scan, as before that an empty list says nothing about the
  // device.
  return (
    <FlatList
      data={accounts}
      keyExtractor={({ derivationIndex, address }) => `${derivationIndex}-${address}`}
      extraData={selectedIndexes}
      renderScrollComponent={(props) => <KeyboardAwareScrollView {...props} />}
      ListHeaderComponent={listHeaderComponent}
      ListFooterComponent={listFooterComponent}
      ListEmptyComponent={
        hasScanned && !isScanning ? <NoAccounts text={emptyMessage} /> : undefined
      }
      ItemSeparatorComponent={Gap}
      contentContainerStyle={[styles.content, !hasFooter && { paddingBottom }]}
      renderItem={({ item }) => (
        <LedgerAccountRow
          account={item}
          isSelected={selectedIndexes.has(item.derivationIndex)}
          disabled={isScanning}
          onPress={() => press(item)}
        />
      )}
    />
  );
}

/**
 * Defined outside the list because an inline component would be a new type on each render, and
 * React would mount the gaps anew.
 */
const Gap = () => <View style={useThemedStyles(createStyles).gap} />;

function NoAccounts({ text }: { text: string }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.empty}>
      <Text style={styles.title}>No accounts detected</Text>
      <Text style={styles.text}>{text}</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md },
    gap: { height: spacing.sm },
    empty: { gap: spacing.xs, padding: spacing.md },
    title: { ...typography.body, fontWeight: '600', textAlign: 'center', color: colors.text },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
