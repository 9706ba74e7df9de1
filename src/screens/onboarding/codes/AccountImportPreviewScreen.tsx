import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { Screen } from '@/components/ui/layout/Screen';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { BottomBar } from '@/screens/onboarding/preview/ImportBar';
import { isImportable } from '@/services/accountImport/scannedAccounts';
import type { ScannedAccount } from '@/services/accountImport/types';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountImportItem } from './AccountImportItem';
import { counted } from './importTexts';
import { useImportPreview } from './useImportPreview';

/** The accounts of a scanned code, to choose and name before any of them comes in. */
export function AccountImportPreviewScreen() {
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParamList, 'AccountImportPreview'>>();
  const styles = useThemedStyles(createStyles);
  const { accounts, selected, isImporting, ...preview } = useImportPreview(params.accounts);
  return (
    <Screen>
      <UniversalHeader
        title="Import Preview"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <KeyboardAwareScrollView contentContainerStyle={styles.content}>
        <Summary accounts={accounts} />
        {accounts.map((account) => (
          <AccountImportItem
            key={account.id}
            account={account}
            isSelected={selected.includes(account.id)}
            onToggleSelection={preview.toggle}
            onNameChange={preview.rename}
          />
        ))}
      </KeyboardAwareScrollView>
      <BottomBar hint={`${selected.length} of ${accounts.filter(isImportable).length} selected`}>
        <GlassButton
          icon={isImporting ? undefined : 'download-outline'}
          label={isImporting ? 'Importing...' : 'Import Selected'}
          loading={isImporting}
          disabled={selected.length === 0}
          onPress={preview.askToImport}
        />
      </BottomBar>
    </Screen>
  );
}

function Summary({ accounts }: { accounts: ScannedAccount[] }) {
  const styles = useThemedStyles(createStyles);
  const count = (test: (account: ScannedAccount) => boolean) => accounts.filter(test).length;
  const refused = accounts.length - count(isImportable);
  const counts = {
    'Full Accounts': count(({ type }) => type === 'standard'),
    'Watch Accounts': count(({ type }) => type === 'watch'),
    Duplicates: count(({ isDuplicate }) => isDuplicate),
  };
  return (
    <DetailCard title="Review Accounts">
      <Text style={styles.text}>{`Found ${counted(accounts.length)} in QR code`}</Text>
      {refused > 0 && (
        <Note icon="warning" color="warning">{`${counted(refused)} cannot be imported`}</Note>
      )}
      <View style={styles.counts}>
        {Object.entries(counts).map(([label, number]) => (
          <View key={label} accessible style={styles.count}>
            <Text style={styles.number}>{number}</Text>
            <Text style={styles.label}>{label}</Text>
          </View>
        ))}
      </View>
    </DetailCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    counts: { flexDirection: 'row', gap: spacing.xs },
    count: { flex: 1, alignItems: 'center' },
    number: { ...typography.heading2, color: colors.text },
    label: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
  });
