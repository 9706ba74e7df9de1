import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import { Screen } from '@/components/ui/layout/Screen';

import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { ownAccount } from '@/services/model/ownAccount';
import { AccountType } from '@/services/model/types';
import {
  useAppMode,
  usePairedSignersArray,
  useRemoteSignerInitialized,
  useRemoteSignerStore,
  useSignerConfig,
} from '@/stores/remoteSignerStore';
import { useAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { RouteParamList } from '@/navigation/routes';
import { ChoiceRow } from '@/components/ui/rows/ChoiceRow';
import { TransferAction } from '@/screens/remoteSigner/keyTransfer/TransferAction';
import { SignerDevice } from './SignerDevice';
import { SignerSetUpDialog } from './SignerSetUpDialog';
import { pairedDevices } from './pairedDevices';
import { useModeSwitch } from './useModeSwitch';

/** The app's mode, wallet or signer, and the actions that pair the two phones. */
export function RemoteSignerSettingsScreen() {
  const navigation = useNavigation();
  const isInitialized = useRemoteSignerInitialized();
  useEffect(() => {
    if (!isInitialized) void useRemoteSignerStore.getState().initialize();
  }, [isInitialized]);

  return (
    <Screen>
      <UniversalHeader
        title="Air-gapped Signing"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      {isInitialized ? <Settings /> : <PageLoading text="Loading..." />}
    </Screen>
  );
}

function Settings() {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const appMode = useAppMode();
  const config = useSignerConfig();
  const modeSwitch = useModeSwitch();
  const { choose, isBusy } = modeSwitch;
  return (
    <KeyboardAwareScrollView
      extraScrollHeight={50} // for the buttons below the device's name
      contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}
    >
      <ChoiceRow
        icon="shield-checkmark-outline"
        title="Air-Gapped Security"
        text="Use two devices for enhanced security. Keep your signing device offline (airplane mode) and use QR codes to sign transactions."
      />
      <Group title="Current Mode">
        <ChoiceRow
          icon="wallet-outline"
          title="Wallet Mode"
          text="Full wallet functionality. Use air-gapped signer accounts for enhanced security."
          isCurrent={appMode === 'wallet'}
          onPress={isBusy ? undefined : () => choose('wallet')}
        />
        <ChoiceRow
          icon="key-outline"
          title="Signer Mode"
          text="Air-gapped signing only. Keep this device offline and sign via QR codes."
          isCurrent={appMode === 'signer'}
          onPress={isBusy ? undefined : () => choose('signer')}
        />
      </Group>
      {config && (
        <Group title="Signer Device">
          <SignerDevice config={config} />
        </Group>
      )}
      <Group title="Actions">{appMode === 'signer' ? <SignerActions /> : <WalletActions />}</Group>
      {modeSwitch.isSettingUp && (
        <SignerSetUpDialog
          isBusy={isBusy}
          onSubmit={modeSwitch.setUp}
          onCancel={modeSwitch.cancelSetUp}
        />
      )}
    </KeyboardAwareScrollView>
  );
}

function SignerActions() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  return (
    <>
      <ChoiceRow
        icon="scan-outline"
        title="Scan Signing Request"
        text="Scan a transaction QR code from your wallet device to sign"
        onPress={() => navigate('SignRequestScanner')}
      />
      <ChoiceRow
        icon="qr-code-outline"
        title="Export Accounts"
        text="Generate QR code to pair accounts with wallet device"
        onPress={() => navigate('ExportAccounts')}
      />
    </>
  );
}

function WalletActions() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const accounts = useAccounts();
  const devices = pairedDevices(accounts, usePairedSignersArray());
  const hasSigner = accounts.some((one) => ownAccount(one).type === AccountType.REMOTE_SIGNER);
  return (
    <>
      {!hasSigner && (
        <Text style={styles.text}>
          First open this page on your second phone, and choose &quot;Signer Mode&quot; there. If
          that phone is new, &quot;Continue without account&quot; leads to its settings.
        </Text>
      )}
      <ChoiceRow
        icon="download-outline"
        title="Import from Signer"
        text="Scan QR code from signer device to import accounts"
        onPress={() => navigate('ImportRemoteSigner')}
      />
      <TransferAction />
      {devices.length > 0 && (
        <Text style={styles.text}>{`Paired Signer Devices (${devices.length})`}</Text>
      )}
      {devices.map(({ name, accountCount }, index) => (
        <ChoiceRow
          key={index}
          icon="phone-portrait-outline"
          title={name}
          text={`${accountCount} account${accountCount === 1 ? '' : 's'}`}
        />
      ))}
    </>
  );
}

function Group({ title, children }: { title: string; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.group}>
      <Text accessibilityRole="header" style={styles.heading}>
        {title}
      </Text>
      {children}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.lg, padding: spacing.md },
    group: { gap: spacing.sm },
    heading: { ...typography.heading3, alignSelf: 'flex-start', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
