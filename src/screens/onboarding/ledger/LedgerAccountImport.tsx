/*
 * Joins the scan controls and the account list into one scrolling view. The caller's header and
 * the controls become the list's header, and the caller's footer becomes its footer. Wrapping a
 * FlatList in another scroll view would instead cost it its windowing.
 */
import type { ReactElement } from 'react';
import { StyleSheet, View } from 'react-native';

import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { LedgerAccountList, type LedgerAccountListProps } from './LedgerAccountList';
import { RangeControls, type RangeControlsProps } from './RangeControls';

interface LedgerAccountImportProps {
  range: RangeControlsProps;
  list: LedgerAccountListProps;
  headerComponent: ReactElement;
  footerComponent: ReactElement;
}

/** The range of derivation indexes to scan and, below it, the accounts found. */
export function LedgerAccountImport({
  range,
  list,
  headerComponent,
  footerComponent,
}: LedgerAccountImportProps) {
  // The props after `{...list}` win over it, so an empty message, header or footer inside `list`
  // has no effect here.
  const styles = useThemedStyles(createStyles);
  return (
    <LedgerAccountList
      {...list}
      emptyMessage="No Ledger accounts found in this range. Verify the device is unlocked and the Algorand app is open."
      listHeaderComponent={
        <View style={styles.header}>
          {headerComponent}
          <RangeControls {...range} />
        </View>
      }
      listFooterComponent={<View style={styles.footer}>{footerComponent}</View>}
    />
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    header: { gap: spacing.md, marginBottom: spacing.md },
    footer: { gap: spacing.md, marginTop: spacing.md },
  });
