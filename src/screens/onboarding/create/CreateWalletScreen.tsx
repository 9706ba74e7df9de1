import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { MnemonicDisplay } from '@/components/phrase/MnemonicDisplay';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemedStyles } from '@/theme/useTheme';
import { generatePhrase } from './generatePhrase';
import { confirmBackup } from './confirmBackup';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';
import { useConfirmPhraseLoss } from './useConfirmPhraseLoss';

/** Shows the recovery phrase of a new wallet. The security setup, which comes next, adds its account. */
export function CreateWalletScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const [mnemonic, setMnemonic] = useState('');
  const openSetup = usePhraseSetup('create');
  const { hasCopied, copy } = useCopiedPhrase(mnemonic);

  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the screen opens before this work
    setMnemonic(generatePhrase());
  }, []);
  useSecretScreen(); // keeps the phrase, as the user can come back to it from the security setup
  useConfirmPhraseLoss(mnemonic !== '');

  return (
    <Screen>
      <UniversalHeader
        title="Create New Wallet"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <KeyboardAwareScrollView
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <View style={styles.texts}>
          <Text
            accessibilityRole="header"
            maxFontSizeMultiplier={MAX_LABEL_SCALE}
            style={styles.title}
          >
            Your Recovery Phrase
          </Text>
          <Text style={styles.subtitle}>
            Write down these 25 words in order and store them safely. This is the only way to
            recover your wallet.
          </Text>
        </View>
        {mnemonic === '' ? (
          <Text style={styles.subtitle}>Generating your wallet...</Text>
        ) : (
          <>
            <MnemonicDisplay
              mnemonic={mnemonic}
              layout="grid"
              showCopyButton
              onCopy={copy}
              hasCopied={hasCopied}
            />
            <Note icon="warning" color="warning">
              Never share your recovery phrase with anyone. Store it safely offline.
            </Note>
            <GlassButton
              label="I've Saved My Recovery Phrase"
              icon="checkmark-circle"
              size="lg"
              fullWidth
              glow
              onPress={() => confirmBackup('your wallet', () => openSetup(mnemonic))}
            />
          </>
        )}
      </KeyboardAwareScrollView>
    </Screen>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.md },
    texts: { gap: spacing.xs },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    subtitle: { ...typography.bodySmall, textAlign: 'center', color: colors.textMuted },
  });
