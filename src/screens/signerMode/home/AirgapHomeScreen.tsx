/*
 * Shows the signer's home: buttons to scan a request, to move accounts in or out and to reach the
 * settings, with the signing accounts below. On mount it reads the wallet if the store holds none,
 * and a failed read replaces the whole screen with one that offers a retry. A single `sheet` state
 * decides whether the account list or the add-account modal is open.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { FadeIn, FadeInDown } from 'react-native-reanimated';
import { SafeAreaView } from 'react-native-safe-area-context';

import { AccountAvatar } from '@/components/accounts/avatar/AccountAvatar';
import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AddAccountModal } from '@/components/accounts/add/AddAccountModal';
import { ButtonRow } from '@/components/ui/buttons/ButtonRow';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { EnteringView } from '@/components/ui/motion/EnteringView';
import { Icon } from '@/components/ui/Icon';
import { WalletUnreadable } from '@/components/lock/WalletUnreadable';
import { openOnTabRoot } from '@/components/shell/openOnTabRoot';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { useActiveAccount, useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { SignerHero } from './SignerHero';
import { SigningAccounts } from './SigningAccounts';

/** The home screen in signer mode. */
export function AirgapHomeScreen() {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { navigate } = navigation;
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // One value for both sheets, so they can't be open together: adding from the account list sets
  // `add`, which hides the list in the same update. `undefined` means that neither is open.
  const [sheet, setSheet] = useState<'accounts' | 'add'>();
  const close = () => setSheet(undefined);

  // Changes only after a read that this screen started, so an error that the store notes for
  // another reason doesn't take the screen away.
  const [isUnreadable, setIsUnreadable] = useState(false);

  // Serves the first read and the retry alike. A retry that succeeds sets the flag back to
  // `false`, which brings the normal screen back.
  async function readWallet(): Promise<void> {
    await useWalletStore.getState().initialize();
    // Fetched anew after the await, because a state object taken before `initialize` would not
    // show its outcome. Both conditions are needed: no wallet and no error means that there is
    // none yet, and the normal screen with its ways to add an account appears; an error beside a
    // loaded wallet doesn't hide that wallet.
    const { wallet, lastError } = useWalletStore.getState();
    setIsUnreadable(!wallet && lastError !== null);
  }

  // A wallet that is already in the store is not read again. The empty dependency list ties the
  // check to mounting, so a wallet that goes away later starts no new read.
  useEffect(() => {
    // eslint-disable-next-line react-hooks/set-state-in-effect -- the first read starts here
    if (!useWalletStore.getState().wallet) void readWallet();
  }, []);

  // Has to stay below the hooks: React needs the same hooks in the same order on each render, and
  // this return comes and goes with the flag.
  if (isUnreadable) return <WalletUnreadable onRetry={readWallet} />;

  // The parts enter one after another, from 100 ms for the hero to 500 ms for the closing note, so
  // a part put in between needs a delay between those of its neighbours. Settings lies in another
  // tab, hence `openOnTabRoot` with the tab and its first route, where the other buttons simply
  // navigate.
  return (
    <SafeAreaView edges={['top']} style={styles.screen}>
      <EnteringView entering={FadeIn.duration(300)}>
        <UniversalHeader
          title="Zun Signer"
          subtitle="Air-gapped Signing Device"
          showAccountSelector={false}
          rightAction={<ActiveAccount onPress={() => setSheet('accounts')} />}
        />
      </EnteringView>
      <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
        <EnteringView entering={FadeInDown.delay(100)}>
          <SignerHero />
        </EnteringView>
        <EnteringView entering={FadeInDown.delay(200)}>
          <GlassButton
            size="lg"
            fullWidth
            glow
            icon="scan-outline"
            label="Scan Signing Request"
            onPress={() => navigate('SignRequestScanner')}
          />
        </EnteringView>
        <EnteringView entering={FadeInDown.delay(300)}>
          <ButtonRow>
            <GlassButton
              variant="secondary"
              fullWidth
              label="Import from Wallet"
              onPress={() => navigate('ImportFromOnlineWallet')}
            />
            <GlassButton
              variant="secondary"
              fullWidth
              label="Export Accounts"
              onPress={() => navigate('ExportAccounts')}
            />
          </ButtonRow>
        </EnteringView>
        <EnteringView entering={FadeInDown.delay(350)}>
          <GlassButton
            variant="secondary"
            icon="settings-outline"
            label="Settings"
            onPress={() => openOnTabRoot(navigation, 'Settings', 'SettingsMain')}
          />
        </EnteringView>
        <EnteringView entering={FadeInDown.delay(400)}>
          <SigningAccounts onAdd={() => setSheet('add')} />
        </EnteringView>
        <EnteringView entering={FadeInDown.delay(500)}>
          <GlassCard>
            <Text style={styles.text}>
              This device operates offline. Scan QR codes from your online wallet to sign
              transactions securely.
            </Text>
          </GlassCard>
        </EnteringView>
      </ScrollView>
      <AccountListModal
        isVisible={sheet === 'accounts'}
        onClose={close}
        onAddAccount={() => setSheet('add')}
        filterSignable
        hideBalances
      />
      <AddAccountModal
        airgapMode
        isVisible={sheet === 'add'}
        onClose={close}
        onCreateAccount={() => navigate('CreateAccount')}
        onImportAccount={() => navigate('MnemonicImport')}
        onImportLedgerAccount={() => navigate('LedgerAccountImport')}
        onImportQRAccount={() => navigate('QRAccountImport')}
      />
    </SafeAreaView>
  );
}

/**
 * Stays a working button without an active account: it then shows a generic icon, is read as "no
 * account" and still opens the account list. `hitSlop` adds 8 on each side, so the 36 wide picture
 * can be hit across 52.
 */
function ActiveAccount({ onPress }: { onPress: () => void }) {
  const account = useActiveAccount();
  const { textMuted } = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`Account selector, ${account?.label ?? 'no account'}`}
      hitSlop={8}
      onPress={onPress}
    >
      {account ? (
        <AccountAvatar address={account.address} size={36} useIlumoAvatar={false} />
      ) : (
        <View>
          <Icon name="person-circle-outline" size={36} color={textMuted} />
        </View>
      )}
    </Pressable>
  );
}

/**
 * The screen's own `paddingBottom` replaces the bottom part of `content`'s padding, so the last
 * card can scroll clear of what lies below.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1 },
    content: { gap: spacing.md, padding: spacing.md },
    text: { ...typography.bodySmall, textAlign: 'center', color: colors.textSecondary },
  });
