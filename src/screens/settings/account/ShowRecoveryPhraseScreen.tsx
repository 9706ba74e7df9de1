import { type RouteProp, useNavigation, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { MnemonicDisplay } from '@/components/phrase/MnemonicDisplay';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { Screen } from '@/components/ui/layout/Screen';
import { UnifiedAuthModal } from '@/components/signing/task/UnifiedAuthModal';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { showDialog } from '@/platform/dialogs/dialogs';
import { share } from '@/platform/sharing/share';
import { nameWithAddress } from '@/services/network/names/accountName';
import { useAccounts, useActiveAccount } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { SecurityTips } from '@/components/phrase/SecurityTips';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';
import type { RouteParamList } from '@/navigation/routes';
import { PhraseWarning } from './PhraseWarning';
import { useRecoveryPhrase } from './useRecoveryPhrase';

/** Shows the recovery phrase of an account. */
export function ShowRecoveryPhraseScreen() {
  const { params } = useRoute<RouteProp<RouteParamList, 'ShowRecoveryPhrase'>>();
  const active = useActiveAccount()?.address ?? '';
  const accounts = useAccounts();
  const navigation = useNavigation();
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const bottomPadding = useBottomPadding();
  const address = params?.accountAddress ?? active;
  const name = nameWithAddress(accounts.find((one) => one.address === address) ?? { address });
  const { phrase, isPinAsked, onPin, onPinCancel } = useRecoveryPhrase(address);
  const { hasCopied, copy } = useCopiedPhrase(phrase);
  const [isHidden, setIsHidden] = useState(true);
  if (!phrase && !isHidden) setIsHidden(true);

  return (
    <Screen>
      <UniversalHeader
        title="Recovery Phrase"
        subtitle={name}
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      <ScrollView
        persistentScrollbar // tells that there are more words, even if the screen ends between two rows
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <PhraseWarning address={address} />
        {phrase ? (
          <>
            <MnemonicDisplay
              mnemonic={phrase}
              layout="grid"
              isBlurred={isHidden}
              showRevealButton
              onToggleReveal={() => setIsHidden(!isHidden)}
            />
            {!isHidden && (
              <View style={styles.buttons}>
                <GlassButton
                  variant="secondary"
                  icon={hasCopied ? 'checkmark' : 'copy-outline'}
                  label={hasCopied ? 'Copied!' : 'Copy to Clipboard'}
                  tint={hasCopied ? colors.success : undefined}
                  onPress={copy}
                />
                <GlassButton
                  variant="secondary"
                  icon="share-outline"
                  label="Share"
                  onPress={() => confirmSharing(phrase, name)}
                />
              </View>
            )}
            <SecurityTips />
          </>
        ) : (
          <PageLoading text="Loading recovery phrase..." />
        )}
      </ScrollView>
      <UnifiedAuthModal
        visible={isPinAsked}
        purpose="access_private_key"
        details={`The recovery phrase of ${name} will be shown.`}
        biometricEnabled={false}
        onSuccess={onPin}
        onCancel={onPinCancel}
      />
    </Screen>
  );
}

const confirmSharing = (phrase: string, account: string) =>
  showDialog(
    'Security Warning',
    'Sharing your recovery phrase through system sharing may not be secure. This could expose your phrase to other apps or cloud services. Are you sure you want to continue?',
    [
      { text: 'Cancel', style: 'cancel' },
      {
        text: 'Share Anyway',
        style: 'destructive',
        onPress: () => void sharePhrase(phrase, account),
      },
    ],
  );

async function sharePhrase(phrase: string, account: string): Promise<void> {
  const name = 'Zun Wallet Recovery Phrase';
  const warning = "Keep this phrase safe and never share it with anyone you don't trust.";
  await share(name, `${name} of ${account}:\n\n${phrase}\n\n${warning}`).catch((error) =>
    console.error('Failed to share:', error),
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    buttons: { gap: spacing.sm },
  });
