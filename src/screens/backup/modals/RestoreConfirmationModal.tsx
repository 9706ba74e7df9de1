import { StyleSheet, Text, View } from 'react-native';

import { CardModal } from '@/components/modals/CardModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { DetailRow } from '@/components/ui/rows/DetailRow';
import { ContentRow, accountKinds } from '@/screens/backup/parts/ContentRow';
import type { CheckedFile } from '@/services/backup/BackupService';
import type { LostKeys } from '@/services/backup/restore/keysHere';
import { describeSilence } from '@/services/keyLoss/dependents';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

interface RestoreConfirmationModalProps {
  visible: boolean;
  backupInfo?: CheckedFile;
  onCancel: () => void;
  onConfirm: () => void;
}

/** The last stop before the wallet is replaced. Only its two buttons close it. */
export function RestoreConfirmationModal(props: RestoreConfirmationModalProps) {
  const { visible, backupInfo, onCancel, onConfirm } = props;
  const styles = useThemedStyles(createStyles);
  if (!visible || !backupInfo) return null;
  const { createdAt, appVersion, accountCount, accountTypes, lostKeys } = backupInfo;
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
      {/* First: a small phone shows the rest only after scrolling */}
      {lostKeys.names.length > 0 && (
        <Note icon="key-outline" color="error">
          {describeLostKeys(lostKeys)}
        </Note>
      )}
      <View style={styles.box}>
        <DetailRow label="Created" value={createdAt ? dateOf(createdAt) : 'Unknown'} />
        <DetailRow label="App Version" value={appVersion} numberOfLines={2} />
        <DetailRow label="Total Accounts" value={accountCount} />
      </View>
      <Text accessibilityRole="header" style={styles.heading}>
        Accounts to Restore
      </Text>
      <View style={styles.box}>
        {accountKinds
          .filter(({ counted }) => accountTypes[counted] > 0)
          .map(({ counted, icon, label }) => (
            <ContentRow key={counted} icon={icon} label={label} count={accountTypes[counted]} />
          ))}
        {hasFriends && <ContentRow icon="people-outline" label="Friends" count={friendsCount} />}
      </View>
      <Note icon="warning" color="error">
        This will replace ALL existing accounts and settings. This action cannot be undone.
      </Note>
      {accountTypes.ledger > 0 && (
        <Note icon="hardware-chip-outline" color="warning">
          Ledger accounts will need to be re-paired with your device after restore.
        </Note>
      )}
    </CardModal>
  );
}

function describeLostKeys({ names, dependents }: LostKeys): string {
  const needing = dependents.names.join(', ');
  return [
    `Not in this backup, and their keys are deleted from this phone: ${names.join(', ')}. Only their recovery phrases bring them back.`,
    ...(needing ? [`Without these keys nobody can sign for ${needing} any more.`] : []),
    ...describeSilence(dependents.silent),
  ].join('\n\n');
}

const dateOf = (time: string) =>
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
