/*
 * Presents a recovery phrase with warnings and tips, and reports when the user confirms having
 * saved it. The phrase and the work that follows belong to the parent; this component only
 * displays, offers copying and asks. The confirming button leads to askIfBackedUp, which gets the
 * parent's callback, so a press alone doesn't count as confirmation.
 */
import { StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '../../components/GlassButton';
import { KeyboardAwareScrollView } from '../../components/KeyboardAwareScrollView';
import { MnemonicDisplay } from '../../components/MnemonicDisplay';
import { UniversalHeader } from '../../components/UniversalHeader';
import { useEndSpace } from '../../components/useEndSpace';
import type { Theme } from '../../theme/theme';
import { useThemedStyles } from '../../theme/useTheme';
import { Note } from './Note';
import { askIfBackedUp } from './askIfBackedUp';
import { useCopiedPhrase } from './useCopiedPhrase';

interface MnemonicBackupFlowProps {
  mnemonic: string;
  /**
   * Handed to askIfBackedUp and not called from the button directly.
   */
  onBackupConfirmed: () => void;
  /** What follows the confirmation is under way. */
  isBusy?: boolean;
  title: string;
  subtitle: string;
  /**
   * Governs the copy button alone. Left out, it counts as false and the phrase can only be read.
   */
  showCopyOption?: boolean;
  /**
   * Without it the header has no back button, for uses where there is nothing to return to.
   */
  onBack?: () => void;
}

/**
 * Each text is also the React key of its line, so no two tips may be the same.
 */
const tips = [
  'Write down your phrase on paper and store it safely',
  'Never store it digitally or take screenshots',
  'Keep multiple copies in separate secure locations',
  'Never share your phrase with anyone',
];

/** Has the user write a phrase down before anything depends on it. */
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
  const endSpace = useEndSpace();
  // The hook is tied to the phrase it is given. Its copy and hasCopied go to MnemonicDisplay
  // together, so the button can reflect that the copy was made.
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
        contentContainerStyle={[styles.content, { paddingBottom: endSpace }]}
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
        <View style={styles.tips}>
          <Text style={styles.tipsTitle}>Security Tips:</Text>
          {tips.map((tip) => (
            <Text key={tip} style={styles.tip}>{`• ${tip}`}</Text>
          ))}
        </View>
        <GlassButton
          label="I've Saved My Recovery Phrase"
          size="lg"
          fullWidth
          loading={isBusy}
          onPress={() => askIfBackedUp(onBackupConfirmed)}
        />
      </KeyboardAwareScrollView>
    </>
  );
}

/**
 * The bottom padding is replaced by endSpace when the screen renders, so the value here holds for
 * the top and the sides.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.md },
    subtitle: { ...typography.body, textAlign: 'center', color: colors.textSecondary },
    tips: {
      gap: spacing.xs,
      padding: spacing.md,
      borderRadius: borderRadius.lg,
      backgroundColor: colors.card,
    },
    tipsTitle: { ...typography.body, fontWeight: '600', color: colors.text },
    tip: { ...typography.bodySmall, color: colors.textSecondary },
  });
