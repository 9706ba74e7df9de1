import { StyleSheet, Text } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { MnemonicDisplay } from '@/components/phrase/MnemonicDisplay';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { Note } from '@/components/ui/content/Note';
import { SecurityTips } from '@/components/phrase/SecurityTips';
import { confirmBackup } from './confirmBackup';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';

interface MnemonicBackupFlowProps {
  mnemonic: string;
  onBackupConfirmed: () => void;
  /** Whether the work started by `onBackupConfirmed` is still running. */
  isBusy?: boolean;
  title: string;
  subtitle: string;
  showCopyOption?: boolean;
  onBack?: () => void;
}

/** Shows a recovery phrase and continues once the user confirms that it is written down. */
export function MnemonicBackupFlow({
  mnemonic,
  onBackupConfirmed,
  isBusy = false,
  title,
  subtitle,
  showCopyOption = false,
  onBack,
}: MnemonicBackupFlowProps) {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const { hasCopied, copy } = useCopiedPhrase(mnemonic);

  return (
    <>
      <UniversalHeader
        title={title}
        showBackButton={onBack !== undefined}
        onBackPress={onBack}
        showAccountSelector={false}
      />
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <Text style={styles.subtitle}>{subtitle}</Text>
        <MnemonicDisplay
          mnemonic={mnemonic}
          showCopyButton={showCopyOption}
          onCopy={copy}
          hasCopied={hasCopied}
        />
        <Note icon="warning" color="warning">
          Write down your recovery phrase and store it in a safe place. Never share it with anyone.
        </Note>
        <SecurityTips />
        <GlassButton
          label="I've Saved My Recovery Phrase"
          size="lg"
          fullWidth
          loading={isBusy}
          onPress={() => confirmBackup('this account', onBackupConfirmed)}
        />
      </KeyboardAwareScrollView>
    </>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.md },
    subtitle: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
  });
