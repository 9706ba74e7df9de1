import { useNavigation } from '@react-navigation/native';
import { Fragment } from 'react';
import { StyleSheet, View } from 'react-native';

import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import { BackupProgressModal } from '@/screens/backup/modals/BackupProgressModal';
import { PasswordInputModal } from '@/screens/backup/modals/PasswordInputModal';
import { BackupPage } from '@/screens/backup/parts/BackupPage';
import { ContentRow, accountKinds } from '@/screens/backup/parts/ContentRow';
import type { AccountType } from '@/services/model/types';
import { useIsMessagingEnabled } from '@/stores/experimentalStore';
import { useAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { BackupReady } from './BackupReady';
import { useBackup } from './useBackup';

const notes: Partial<Record<AccountType, string>> = {
  standard: 'Recovery phrases will be encrypted',
  ledger: 'Metadata only - device re-pairing required on restore',
  remote_signer: 'Without their keys - the signer phone has them and needs its own backup',
};

/** Writes the whole wallet into one encrypted file. */
export function BackupWalletScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const accounts = useAccounts();
  const backup = useBackup(accounts);
  const hasMessages = useIsMessagingEnabled();

  if (backup.result) return <BackupReady backup={backup.result} />;
  return (
    <>
      <BackupPage
        header="Backup Wallet"
        onBack={() => navigation.goBack()}
        icon="cloud-upload-outline"
        title="Secure Backup"
        text="Create an encrypted backup of your entire wallet, including all accounts, settings, and preferences. The backup will be protected with a password of your choice."
        action={
          <GlassButton
            label="Create Backup"
            size="lg"
            fullWidth
            disabled={accounts.length === 0 || backup.stage !== undefined}
            onPress={backup.start}
          />
        }
      >
        <DetailCard title="What's Included">
          {accountKinds.map(({ type, icon, label }) => {
            const count = accounts.filter((account) => account.type === type).length;
            if (count === 0 && type === 'remote_signer') return null; // few people have one
            const note = count > 0 ? notes[type] : undefined;
            return (
              <Fragment key={type}>
                <ContentRow icon={icon} label={label} count={count} note={note} />
                <View style={styles.divider} />
              </Fragment>
            );
          })}
          <ContentRow icon="settings-outline" label="Settings & Preferences" />
          <View style={styles.divider} />
          <ContentRow icon="people-outline" label="Friends List" />
          {hasMessages && (
            <>
              <View style={styles.divider} />
              <ContentRow
                icon="chatbubbles-outline"
                label="Messages"
                note="Only those that you have received"
              />
            </>
          )}
        </DetailCard>
        <Note icon="shield-checkmark" color="warning">
          Your backup will be encrypted with AES-256 encryption. Make sure to store your backup
          password securely - you will need it to restore your wallet.
        </Note>
      </BackupPage>
      <PasswordInputModal
        visible={backup.stage === 'password'}
        mode="create"
        onCancel={backup.cancel}
        onConfirm={backup.onPassword}
      />
      <UnifiedAuthModal
        visible={backup.stage === 'pin'}
        purpose="access_private_key"
        details="The backup will contain the recovery phrases of your accounts."
        biometricEnabled={false}
        onCancel={backup.cancel}
        onSuccess={backup.onPin}
      />
      <BackupProgressModal
        visible={backup.stage === 'working'}
        mode="backup"
        progress={backup.progress}
      />
    </>
  );
}

const createStyles = ({ colors }: Theme) =>
  StyleSheet.create({
    divider: { height: StyleSheet.hairlineWidth, backgroundColor: colors.border },
  });
