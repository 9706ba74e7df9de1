import { useNavigation, usePreventRemove } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { showDialog } from '@/platform/dialogs/dialogs';
import { files } from '@/platform/files/files';
import { BackupPage } from '@/screens/backup/parts/BackupPage';
import { type BackupFileResult, BackupService } from '@/services/backup/BackupService';
import { monospace } from '@/theme/monospace';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';
import { formatFixed } from '@/utils/numbers/formatting';

/** The finished backup file, which is lost unless the user saves or shares it here. */
export function BackupReady({ backup }: { backup: BackupFileResult }) {
  const navigation = useNavigation();
  const { filename, fileUri, fileContent, size, accountCount } = backup;
  const styles = useThemedStyles(createStyles);
  const [isSaved, setIsSaved] = useState(false);
  const { run } = useOneAtATime();

  async function save(): Promise<void> {
    try {
      await files.save(filename, fileContent);
      setIsSaved(true);
      showDialog('Saved', 'Backup saved to your selected folder.');
    } catch (error) {
      const message = errorMessage(error);
      if (/[cC]ancel/.test(message)) return;
      console.error('Save error:', error);
      showDialog('Save Failed', `Could not save the backup file: ${message}`);
    }
  }

  async function share(): Promise<void> {
    try {
      const isShared = await BackupService.shareBackup(fileUri);
      if (isShared ?? (await askWhetherSaved())) setIsSaved(true);
    } catch (error) {
      console.warn('Share error:', error);
      showDialog('Share Failed', 'Could not share the backup file. Please try again.');
    }
  }

  // This covers all ways to leave the screen: the button, the system's back gesture and the tab bar
  usePreventRemove(!isSaved, ({ data }) => {
    if (!navigation.isFocused()) return; // navigation from another tab must not close this screen
    showDialog(
      'Backup Not Saved',
      'Your backup has not been saved yet. If you leave now, the backup file will be lost.',
      [
        { text: 'Go Back', style: 'cancel' },
        {
          text: 'Discard Backup',
          style: 'destructive',
          onPress: () => navigation.dispatch(data.action),
        },
      ],
    );
  });

  const saveButton = (
    <GlassButton
      label={isSaved ? 'Save Another Copy' : 'Save to Device'}
      icon="download-outline"
      variant={isSaved ? 'secondary' : 'primary'}
      size={isSaved ? 'md' : 'lg'}
      fullWidth
      onPress={() => void run(save)}
    />
  );
  const doneButton = (
    <GlassButton
      variant={isSaved ? 'primary' : 'secondary'}
      size={isSaved ? 'lg' : 'md'}
      label="Done"
      fullWidth
      onPress={() => navigation.goBack()}
    />
  );

  return (
    <BackupPage
      header="Backup Ready"
      {...(isSaved ? saved : unsaved)}
      action={isSaved ? doneButton : saveButton}
    >
      <DetailCard title="Backup Details">
        <View>
          <Text style={styles.label}>Filename</Text>
          <Text style={styles.filename}>{filename}</Text>
        </View>
        <DetailRow label="Accounts" value={accountCount} />
        <DetailRow label="Size" value={`${formatFixed(size / 1024, 1)} KB`} />
      </DetailCard>
      {!isSaved && (
        <Note icon="warning" color="error">
          Your backup has not been saved yet! Save it now or it will be lost.
        </Note>
      )}
      {isSaved && saveButton}
      <GlassButton
        variant="secondary"
        label="Share to Cloud or Other Apps"
        fullWidth
        onPress={() => void share()}
      />
      {!isSaved && doneButton}
    </BackupPage>
  );
}

const askWhetherSaved = () =>
  new Promise<boolean>((resolve) =>
    showDialog(
      'Is Your Backup Saved?',
      'This phone does not tell whether another app has taken the file. Make sure that you find it there.',
      [
        { text: 'Not Yet', style: 'cancel', onPress: () => resolve(false) },
        { text: 'Yes, It Is', onPress: () => resolve(true) },
      ],
      { cancelable: false },
    ),
  );

const unsaved = {
  icon: 'document-outline',
  title: 'Backup Created',
  text: 'Your encrypted backup is ready. Save it to your device or share it to cloud storage.',
} as const;

const saved = {
  icon: 'checkmark-circle',
  color: 'success',
  title: 'Backup Saved!',
  text: 'Your backup has been saved. Store it in a safe place.',
} as const;

const createStyles = ({ colors, typography }: Theme) =>
  StyleSheet.create({
    label: { ...typography.bodySmall, color: colors.textSecondary },
    filename: { ...typography.bodySmall, fontFamily: monospace, color: colors.text },
  });
