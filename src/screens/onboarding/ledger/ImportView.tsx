/*
 * Lays out the import step from a single `process` object and keeps no state of its own. Values
 * flow down from the reducer's state, and changes go back as dispatched actions or as calls to the
 * scanner and importer. The status and the details are handed over as elements, so they scroll
 * with the list as its header and footer, while the import bar stays below it.
 */
import { ActivityIndicator, StyleSheet } from 'react-native';

import { LiveText } from '@/components/ui/content/LiveText';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { ImportBar } from '@/screens/onboarding/preview/ImportBar';
import { Note } from '@/components/ui/content/Note';
import { DeviceBanner } from './DeviceBanner';
import { LedgerAccountImport } from './LedgerAccountImport';
import { LedgerAccountPreview } from './LedgerAccountPreview';
import type { ImportProcess } from './process/useImportProcess';

interface ImportViewProps {
  process: ImportProcess;
  /** Continues without importing more accounts. */
  onContinue?: () => void;
}

/** Shows the device, its accounts and the details of one of them. */
export function ImportView({ process, onContinue }: ImportViewProps) {
  const { state, dispatch, device, scanner, importer, rows } = process;
  // With a device but no accounts yet, scanning is the first step and its button becomes the
  // primary one. Without a device, the banner has the primary border instead.
  const { accounts, selectedIndexes, startIndex, count, isScanning, hasScanned } = state;
  // Used twice, and both uses must agree: it shows the import bar and tells the list that a footer
  // follows, so that the list leaves out its own bottom padding. If all accounts found are already
  // in the wallet, the bar is shown but importing is disabled.
  const canImport = accounts.length > 0;
  return (
    <>
      <LedgerAccountImport
        headerComponent={<ScanStatus process={process} />}
        range={{
          startIndex,
          count,
          isScanning,
          isFirstStep: device !== null && accounts.length === 0,
          // The reducer has the last word on both numbers: it keeps the start at 0 or later and
          // the count at 1 or more.
          onChangeStart: (value) => dispatch({ type: 'setStartIndex', value }),
          onChangeCount: (value) => dispatch({ type: 'setCount', value }),
          onScan: scanner.scan,
        }}
        list={{
          accounts: rows,
          selectedIndexes,
          isScanning,
          hasScanned,
          hasFooter: canImport,
          onToggleSelect: (account) => dispatch({ type: 'toggleIndex', account }),
          // Needed for accounts already in the wallet, whose press toggles nothing. After a toggle
          // it merely chooses the same account again.
          onPreviewAccount: (account) => dispatch({ type: 'setPreview', account }),
        }}
        footerComponent={<Details process={process} />}
      />
      {canImport && (
        <ImportBar
          noun="Account"
          hint="Imported accounts will be added to your wallet in sequence."
          selectedCount={selectedIndexes.size}
          isImporting={state.isImporting}
          importDisabled={isScanning || accounts.every((row) => row.existsInWallet)}
          onImport={importer.importAccounts}
          onContinue={onContinue}
        />
      )}
    </>
  );
}

function ScanStatus({ process }: { process: ImportProcess }) {
  const styles = useThemedStyles(createStyles);
  // The message and the instruction are independent, so both can be on screen at once. An empty
  // message takes no room.
  const { device, scanner, state } = process;
  return (
    <>
      <DeviceBanner device={device} onPress={process.chooseDevice} />
      {state.statusMessage !== '' && (
        <LiveText style={styles.status}>{state.statusMessage}</LiveText>
      )}
      {scanner.instruction && (
        <Note isLive icon="hardware-chip-outline" color="primary">
          {scanner.instruction}
        </Note>
      )}
    </>
  );
}

function Details({ process }: { process: ImportProcess }) {
  const { primary } = useThemeColors();
  // The name is looked up by account and not held in the input, so the field follows the previewed
  // account. Without one, the label is empty and a change of name is dropped.
  const { device, importer, names, state } = process;
  const { previewAccount, isScanning, isVerifying } = state;
  return (
    <>
      {isScanning && <ActivityIndicator color={primary} />}
      <LedgerAccountPreview
        account={previewAccount}
        device={device}
        isVerifying={isVerifying}
        onVerifyAddress={importer.verify}
        accountLabel={previewAccount ? names.nameOf(previewAccount) : ''}
        onAccountLabelChange={(name) => previewAccount && names.rename(previewAccount, name)}
      />
    </>
  );
}

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    status: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
