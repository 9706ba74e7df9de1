import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { Form } from '@/components/shell/Form';
import { Screen } from '@/components/ui/layout/Screen';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { isImportable } from '@/services/accountImport/scannedAccounts';
import type { ScannedAccount } from '@/services/accountImport/types';
import type { Theme } from '@/theme/theme';
import { MAX_FONT_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { AccountImportItem } from './AccountImportItem';
import { formatAccountCount } from './importTexts';
import { useImportPreview } from './useImportPreview';

/** Lets the user select and name the accounts of a scanned code before they are imported. */
export function AccountImportPreviewScreen() {
  const navigation = useNavigation();
  const { params } = useRoute<RouteProp<RouteParamList, 'AccountImportPreview'>>();
  const styles = useThemedStyles(createStyles);
  const { accounts, selectedIds, isImporting, ...preview } = useImportPreview(params.accounts);
  return (
    <Screen>
      <UniversalHeader
        title="Import Preview"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <Form
        contentContainerStyle={styles.content}
        notice={
          <Text style={styles.hint}>
            {`${selectedIds.length} of ${accounts.filter(isImportable).length} selected`}
          </Text>
        }
        button={
          <GlassButton
            fullWidth
            icon={isImporting ? undefined : 'download-outline'}
            label={isImporting ? 'Importing...' : 'Import Selected'}
            loading={isImporting}
            disabled={selectedIds.length === 0}
            onPress={preview.confirmImport}
          />
        }
      >
        <Summary accounts={accounts} />
        {accounts.map((account) => (
          <AccountImportItem
            key={account.id}
            account={account}
            isSelected={selectedIds.includes(account.id)}
            onToggleSelection={preview.toggle}
            onNameChange={preview.rename}
          />
        ))}
      </Form>
    </Screen>
  );
}

function Summary({ accounts }: { accounts: ScannedAccount[] }) {
  const styles = useThemedStyles(createStyles);
  const count = (test: (account: ScannedAccount) => boolean) => accounts.filter(test).length;
  const brings = (type: ScannedAccount['type']) =>
    accounts.some((account) => account.type === type && isImportable(account));
  const blockedCount = accounts.length - count(isImportable);
  const counts = {
    'Full Accounts': count(({ type }) => type === 'standard'),
    'Watch Accounts': count(({ type }) => type === 'watch'),
    Duplicates: count(({ isDuplicate }) => isDuplicate),
  };
  return (
    <DetailCard title="Review Accounts">
      <Text style={styles.text}>{`Found ${formatAccountCount(accounts.length)} in QR code`}</Text>
      {brings('standard') && (
        <Note icon="warning" color="warning">
          If somebody sent you this code, they can take the money of its accounts.
        </Note>
      )}
      {brings('watch') && !brings('standard') && (
        <Note icon="eye" color="primary">
          You can see the money of watch accounts, but not send it.
        </Note>
      )}
      {blockedCount > 0 && (
        <Note
          icon="warning"
          color="warning"
        >{`${formatAccountCount(blockedCount)} cannot be imported`}</Note>
      )}
      <View style={styles.counts}>
        {Object.entries(counts).map(([label, number]) => (
          <View key={label} accessible style={styles.count}>
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.number}>
              {number}
            </Text>
            <Text maxFontSizeMultiplier={MAX_FONT_SCALE} style={styles.label}>
              {label}
            </Text>
          </View>
        ))}
      </View>
    </DetailCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    hint: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    counts: { flexDirection: 'row', gap: spacing.xs },
    count: { flex: 1, alignItems: 'center' },
    number: { ...typography.heading2, color: colors.text },
    label: { ...typography.caption, textAlign: 'center', color: colors.textSecondary },
  });
