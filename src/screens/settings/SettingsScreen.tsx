import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';

import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { AddAccountModal } from '@/components/accounts/add/AddAccountModal';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { showDialog } from '@/platform/dialogs/dialogs';
import { endpoints } from '@/platform/environment';
import { accountName } from '@/services/network/names/accountName';
import { useCurrentNetworkConfig } from '@/stores/networkStore';
import { useWalletSettings, useWalletStore } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';
import { useAddAccountSheet } from '@/components/accounts/add/accountRoutes';
import type { RouteParamList } from '@/navigation/routes';
import { BackgroundDim } from './appearance/BackgroundDim';
import { HealthDot } from './network/HealthDot';
import { LocaleSwitcher } from './appearance/LocaleSwitcher';
import { NetworkIndicator } from './network/NetworkIndicator';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { NetworkSwitcher } from './network/NetworkSwitcher';
import { findNumberLocale } from './appearance/numberLocales';
import { RenameAccountModal } from './account/RenameAccountModal';
import { SettingsRow } from '@/components/ui/rows/SettingsRow';
import { SettingsSection } from '@/components/ui/rows/SettingsSection';
import { ThemeSheets } from './appearance/ThemeSheets';
import { useThemeLabel } from './appearance/ThemeSwitcher';
import { useAccountSettings } from './account/useAccountSettings';

/** The main menu of the settings, in wallet mode and in signer mode. */
export function SettingsScreen() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const numberLocale = useWalletSettings()?.numberLocale;
  const network = useCurrentNetworkConfig();
  const accounts = useAccountSettings();
  const isSigner = useIsSignerMode();
  const addAccount = useAddAccountSheet();
  const [sheet, setSheet] = useState<'accounts' | 'network' | 'theme' | 'locale'>();
  const closeSheet = () => setSheet(undefined);

  let rekeyHint: string | undefined;
  if (isSigner) rekeyHint = 'Needs a network: do it on your wallet phone';
  else if (accounts.isCheckingSigner) rekeyHint = 'Checking who signs for it...';

  const openPage = (title: string, path: string) => () =>
    navigate('WebView', { title, url: endpoints.website + path });

  return (
    <SafeAreaView edges={['top']} style={styles.screen}>
      <UniversalHeader title="Settings" onAccountSelectorPress={() => setSheet('accounts')} />
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
      >
        <SettingsSection title="Account" icon="person">
          <SettingsRow icon="pencil" label="Rename Account" onPress={accounts.rename} />
          <SettingsRow
            icon="key"
            label="Rekey Account"
            disabled={isSigner || accounts.isCheckingSigner}
            subtitle={rekeyHint}
            onPress={accounts.rekey}
          />
        </SettingsSection>

        <SettingsSection title="Security" icon="shield">
          <SettingsRow
            icon="settings"
            label="Security Settings"
            onPress={() => navigate('SecuritySettings')}
          />
          <SettingsRow
            icon="document-text"
            label="Show Recovery Phrase"
            disabled={!accounts.showRecoveryPhrase}
            subtitle={
              accounts.account && !accounts.showRecoveryPhrase
                ? 'Not available for this account type'
                : undefined
            }
            onPress={() => accounts.showRecoveryPhrase?.()}
          />
          <SettingsRow icon="save" label="Backup Wallet" onPress={() => navigate('BackupWallet')} />
          <SettingsRow
            icon="cloud-download"
            label="Restore from Backup"
            onPress={() => navigate('RestoreWallet')}
          />
        </SettingsSection>

        <SettingsSection title="Network & Connections" icon="globe">
          <SettingsRow
            icon="radio"
            label="Current Network"
            subtitle={network.name}
            onPress={() => setSheet('network')}
          >
            <NetworkIndicator />
            <HealthDot />
          </SettingsRow>
          <SettingsRow
            icon="apps"
            label="Connected dApps"
            onPress={() => navigate('WalletConnectSessions')}
          />
          <SettingsRow
            icon="qr-code"
            label="Air-gapped Signing"
            onPress={() => navigate('RemoteSignerSettings')}
          />
        </SettingsSection>

        <SettingsSection title="Preferences" icon="options">
          <SettingsRow
            icon="moon"
            label="Theme"
            value={useThemeLabel()}
            onPress={() => setSheet('theme')}
          />
          <BackgroundDim />
          <SettingsRow
            icon="calculator"
            label="Number Format"
            value={findNumberLocale(numberLocale).label}
            onPress={() => setSheet('locale')}
          />
          <SettingsRow
            icon="notifications"
            label="Push Notifications"
            onPress={() => navigate('NotificationSettings')}
          />
          <SettingsRow
            icon="flask"
            label="Experimental Features"
            onPress={() => navigate('ExperimentalFeatures')}
          />
        </SettingsSection>

        <SettingsSection title="About" icon="information-circle">
          <SettingsRow
            icon="help-circle"
            label="About Zun Wallet"
            onPress={() => navigate('AboutScreen')}
          />
          <SettingsRow
            icon="document"
            label="Terms of Service"
            onPress={openPage('Terms of Service', '/terms-of-service')}
          />
          <SettingsRow
            icon="lock-closed"
            label="Privacy Policy"
            onPress={openPage('Privacy Policy', '/privacy-policy')}
          />
        </SettingsSection>

        <GlassCard padding="none" noHighlight>
          <SettingsRow
            icon="trash"
            label={
              accounts.account ? `Delete "${accountName(accounts.account)}"` : 'Delete Account'
            }
            subtitle={accounts.isCheckingDeletion ? 'Checking what depends on it...' : undefined}
            disabled={accounts.isCheckingDeletion}
            danger
            showChevron={false}
            onPress={accounts.remove}
          />
        </GlassCard>
      </ScrollView>

      <AccountListModal
        isVisible={sheet === 'accounts'}
        onClose={closeSheet}
        onAddAccount={() => {
          closeSheet();
          addAccount.open();
        }}
        onEditAccount={(accountId) => {
          closeSheet();
          accounts.renameById(accountId);
        }}
      />
      <AddAccountModal {...addAccount.sheet} />
      {accounts.renaming && <RenameAccountModal {...accounts.renaming} />}
      <NetworkSwitcher visible={sheet === 'network'} onClose={closeSheet} />
      <ThemeSheets visible={sheet === 'theme'} onClose={closeSheet} />
      <LocaleSwitcher
        visible={sheet === 'locale'}
        onClose={closeSheet}
        currentLocale={numberLocale}
        onLocaleSelect={(locale) => {
          closeSheet();
          void changeNumberFormat(locale);
        }}
      />
    </SafeAreaView>
  );
}

async function changeNumberFormat(numberLocale: string | null): Promise<void> {
  try {
    await useWalletStore.getState().updateWalletSettings({ numberLocale });
  } catch (error) {
    showDialog('Error', errorMessage(error, 'Failed to update number format setting.'));
  }
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    screen: { flex: 1 },
    content: { gap: spacing.md, padding: spacing.md },
  });
