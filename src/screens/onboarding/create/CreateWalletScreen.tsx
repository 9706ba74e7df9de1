import { useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { useSecretScreen } from '@/components/hooks/useSecretScreen';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { MnemonicDisplay } from '@/components/phrase/MnemonicDisplay';
import { Screen } from '@/components/ui/layout/Screen';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { generatePhrase } from './generatePhrase';
import { confirmBackup } from './confirmBackup';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';
import { TextBacking, useTextBacking } from '@/components/ui/surfaces/TextBacking';
import { usePhraseSetup } from '@/screens/onboarding/usePhraseSetup';
import { useConfirmPhraseLoss } from './useConfirmPhraseLoss';

/** Shows the recovery phrase of a new wallet. The security setup, which comes next, adds its account. */
export function CreateWalletScreen() {
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const bottomPadding = useBottomPadding();
  const backing = useTextBacking();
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
        <TextBacking style={styles.texts}>
          <Text accessibilityRole="header" style={styles.title}>
            Your Recovery Phrase
          </Text>
          <Text style={styles.subtitle}>
            Write down these 25 words in order and store them safely. This is the only way to
            recover your wallet.
          </Text>
        </TextBacking>
        {mnemonic === '' ? (
          <Text style={[styles.subtitle, backing]}>Generating your wallet...</Text>
        ) : (
          <>
            <MnemonicDisplay
              mnemonic={mnemonic}
              layout="grid"
              showCopyButton
              onCopy={copy}
              hasCopied={hasCopied}
            />
            <GlassCard variant="light">
              <View style={styles.warning}>
                <View style={styles.badge}>
                  <Icon name="warning" size={20} color={colors.warning} />
                </View>
                <Text style={styles.warningText}>
                  Never share your recovery phrase with anyone. Store it safely offline.
                </Text>
              </View>
            </GlassCard>
            <GlassButton
              label="I've Saved My Recovery Phrase"
              icon="checkmark-circle"
              size="lg"
              fullWidth
              glow
              onPress={() => confirmBackup(() => openSetup(mnemonic))}
            />
          </>
        )}
      </KeyboardAwareScrollView>
    </Screen>
  );
}

const BADGE = 36;

const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    content: { padding: spacing.md, gap: spacing.md },
    texts: { gap: spacing.xs },
    title: { ...typography.heading2, textAlign: 'center', color: colors.text },
    subtitle: { ...typography.bodySmall, textAlign: 'center', color: colors.textMuted },
    warning: { flexDirection: 'row', alignItems: 'center', gap: spacing.md },
    badge: {
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.sm,
      backgroundColor: withAlpha(colors.warning, 0.15),
    },
    warningText: { ...typography.bodySmall, flex: 1, color: colors.text },
  });
