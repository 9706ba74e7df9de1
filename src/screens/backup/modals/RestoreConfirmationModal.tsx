import { StyleSheet, Text, View } from 'react-native';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { CardModal } from '@/components/modals/CardModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { ListRow } from '@/components/ui/rows/ListRow';
import { ContentRow, accountKinds } from '@/screens/backup/parts/ContentRow';
import type { CheckedFile } from '@/services/backup/BackupService';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { MovedFriends } from './MovedFriends';
import { NewKeys } from './NewKeys';
import { RestoreLosses } from './RestoreLosses';

interface RestoreConfirmationModalProps {
  visible: boolean;
  backupInfo?: CheckedFile;
  onCancel: () => void;
  onConfirm: () => void;
}

/** The last confirmation before the wallet is replaced. */
export function RestoreConfirmationModal(props: RestoreConfirmationModalProps) {
  const { visible, backupInfo, onCancel, onConfirm } = props;
  const styles = useThemedStyles(createStyles);
  if (!visible || !backupInfo) return null;
  const { createdAt, appVersion, accountCount, accountTypes, newAccounts } = backupInfo;
  const { hasFriends, friendsCount } = backupInfo;
  return (
    <CardModal
      title="Restore Backup"
      text="You are about to restore the following backup:"
      footer={
        <ButtonRow>
          <GlassButton variant="secondary" label="Cancel" fullWidth onPress={onCancel} />
          <GlassButton label="Restore" icon="download-outline" fullWidth onPress={onConfirm} />
        </ButtonRow>
      }
    >
      {/* At the top, because small phones show the rest only after scrolling */}
      <RestoreLosses {...backupInfo} />
      <NewKeys accounts={backupInfo.newKeys} />
      <MovedFriends friends={backupInfo.movedFriends} />
      <View style={styles.box}>
        <DetailRow label="Created" value={createdAt ? formatDate(createdAt) : 'Unknown'} />
        <DetailRow label="App Version" value={appVersion} numberOfLines={2} />
        <DetailRow label="Total Accounts" value={accountCount} />
      </View>
      <Text accessibilityRole="header" style={styles.heading}>
        Accounts to Restore
      </Text>
      <View style={styles.box}>
        {accountKinds
          .filter(({ summaryKey }) => accountTypes[summaryKey] > 0)
          .map(({ summaryKey, icon, label }) => (
            <ContentRow
              key={summaryKey}
              icon={icon}
              label={label}
              count={accountTypes[summaryKey]}
            />
          ))}
        {hasFriends && <ContentRow icon="people-outline" label="Friends" count={friendsCount} />}
      </View>
      {newAccounts.length > 0 && (
        <>
          <Text accessibilityRole="header" style={styles.heading}>
            New on This Phone
          </Text>
          <View style={styles.box}>
            {newAccounts.map((account) => (
              <ListRow
                key={account.id}
                picture={<AccountAvatar address={account.address} useIlumoAvatar={false} />}
                title={accountName(account)}
                subtitle={formatAddress(account.address)}
                isCode
                wraps
              />
            ))}
          </View>
        </>
      )}
      <Note icon="warning" color="error">
        This will replace ALL existing accounts and settings. This action cannot be undone.
      </Note>
      {accountTypes.ledger > 0 && (
        <Note icon="hardware-chip-outline" color="warning">
          Ledger accounts will need to be re-paired with your device after restore.
        </Note>
      )}
      {accountTypes.remoteSigner > 0 && (
        <Note icon="qr-code-outline" color="warning">
          The keys of air-gapped accounts are not in this backup. They are only on the signer phone.
        </Note>
      )}
    </CardModal>
  );
}

const formatDate = (time: string) =>
  new Date(time).toLocaleString(undefined, {
    year: 'numeric',
    month: 'long',
    day: 'numeric',
    hour: '2-digit',
    minute: '2-digit',
  });

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    box: {
      gap: spacing.sm,
      padding: spacing.md,
      borderRadius: borderRadius.md,
      borderWidth: StyleSheet.hairlineWidth,
      borderColor: colors.border,
    },
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
  });
