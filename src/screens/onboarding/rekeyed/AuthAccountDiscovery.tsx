import { Pressable, StyleSheet, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Icon } from '@/components/ui/Icon';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import type { AuthAccountDiscoveryResult } from '@/services/accounts/discovery/discoveredAccounts';
import type { DetectedLedgerAccount } from '@/services/model/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { ImportBar } from '@/screens/onboarding/preview/ImportBar';
import { Note } from '@/components/ui/content/Note';
import { LiveText } from '@/components/ui/content/LiveText';
import { AuthAccountList } from './AuthAccountList';
import { AuthAccountPreview } from './AuthAccountPreview';
import { countFound } from './foundText';
import { useAuthAccountImport } from './useAuthAccountImport';
import { useAuthAccountSearch } from './useAuthAccountSearch';

interface AuthAccountDiscoveryProps {
  /** The search finds accounts that are rekeyed to these. */
  ledgerAccounts: readonly DetectedLedgerAccount[];
  onImportComplete?: (imported: number) => void;
  /** Called with the result of the search when the user continues without an import. */
  onSkip: (result: AuthAccountDiscoveryResult) => void;
}

/** Finds accounts that are rekeyed to accounts of the Ledger, and imports them. */
export function AuthAccountDiscovery({
  ledgerAccounts,
  onImportComplete,
  onSkip,
}: AuthAccountDiscoveryProps) {
  const styles = useThemedStyles(createStyles);
  const paddingBottom = useBottomPadding();
  const search = useAuthAccountSearch(ledgerAccounts);
  const { result, accounts, selected, isLoading } = search;
  const { isImporting, importAccounts } = useAuthAccountImport(
    accounts.filter(({ address }) => selected.has(address)),
    onImportComplete,
  );
  const canImport = result && accounts.length > 0;
  return (
    <>
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.content, !canImport && { paddingBottom }]}
      >
        <Header
          text={describe(isLoading, result)}
          onRefresh={result && !isImporting ? search.start : undefined}
        />
        {result?.errors && (
          <Note icon="warning" color="warning">
            Some networks could not be searched completely. Results may be incomplete.
          </Note>
        )}
        <AuthAccountList
          accounts={accounts}
          selectedAddresses={selected}
          isLoading={isLoading}
          emptyMessage="No accounts found that are rekeyed to your Ledger accounts on Zun or Algorand networks."
          onToggleSelect={search.toggle}
          onPreviewAccount={search.preview}
        />
        {accounts.length > 0 && <AuthAccountPreview account={search.previewed} />}
        {result && accounts.length === 0 && (
          <GlassButton
            label="Continue - No Rekeyed Accounts Found"
            labelStyle={styles.longLabel}
            fullWidth
            onPress={() => onSkip(result)}
          />
        )}
      </KeyboardAwareScrollView>
      {canImport && (
        <ImportBar
          noun="Auth Account"
          hint="Imported accounts will be added to your wallet as rekeyed accounts."
          selectedCount={selected.size}
          isImporting={isImporting}
          importDisabled={false}
          onImport={importAccounts}
          onContinue={() => onSkip(result)}
        />
      )}
    </>
  );
}

function Header({ text, onRefresh }: { text: string; onRefresh?: () => void }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  return (
    <View style={styles.header}>
      <Icon name="shield-checkmark" size={32} color={primary} />
      <LiveText style={styles.text}>{text}</LiveText>
      {onRefresh && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Search again"
          hitSlop={4}
          onPress={onRefresh}
          style={({ pressed }) => [styles.refresh, pressed && styles.pressed]}
        >
          <Icon name="refresh" size={20} color={primary} />
        </Pressable>
      )}
    </View>
  );
}

function describe(isLoading: boolean, result?: AuthAccountDiscoveryResult): string {
  if (isLoading) return 'Searching for accounts rekeyed to your Ledger...';
  if (!result) return 'Search for accounts that use your Ledger for signing';
  return countFound(result);
}

const REFRESH = 40;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    header: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    text: { ...typography.body, flex: 1, fontWeight: '600', color: colors.text },
    longLabel: { fontSize: typography.bodySmall.fontSize },
    refresh: {
      width: REFRESH,
      height: REFRESH,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: REFRESH / 2,
      backgroundColor: colors.surfacePressed,
    },
    pressed: { opacity: 0.6 },
  });
