/*
 * Lets the user pick accounts of this signer and shows them as a pairing code for a wallet. The
 * screen first settles whether there is a config and which accounts have their keys on the phone.
 * `Export` then holds the selection, derives the payload from it and draws the code, or a hint if
 * nothing is selected or the payload is too large. `MAX_STATIC_BYTES` bounds both the first
 * selection and the drawn code.
 */
import { useNavigation } from '@react-navigation/native';
import { useMemo, useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { Screen } from '@/components/ui/layout/Screen';

import { useKeysOnPhone } from '@/components/accounts/useKeysOnPhone';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import { StaticQRCode } from '@/components/qr/StaticQRCode';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import type { AccountRecord } from '@/services/model/types';
import { MAX_STATIC_BYTES } from '@/utils/codecs/animatedQr';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { type SignerConfig, useSignerConfig } from '@/stores/remoteSignerStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { AccountCheckboxes } from '@/components/accounts/AccountCheckboxes';

/** Exports this signer's accounts to a wallet as one QR code, which contains no secrets. */
export function ExportAccountsScreen() {
  const navigation = useNavigation();
  const config = useSignerConfig();
  const accounts = useKeysOnPhone();
  // The config is checked first, so an unconfigured signer gets that notice whatever its accounts.
  // After that an empty list gives a notice, while `accounts` that are not there yet leave the
  // space under the header blank, so that no false "No signable accounts" flashes up.
  return (
    <Screen>
      <UniversalHeader
        title="Export Accounts"
        showBackButton
        onBackPress={() => navigation.goBack()}
        showAccountSelector={false}
      />
      {!config ? (
        <Notice
          icon="warning-outline"
          text="Signer mode not configured. Please set up signer mode first."
        />
      ) : accounts?.length === 0 ? (
        <Notice
          icon="wallet-outline"
          text="No signable accounts found. Create or import an account first."
        />
      ) : (
        accounts && <Export config={config} accounts={accounts} />
      )}
    </Screen>
  );
}

/**
 * Used both to measure and to show, so that the size tested is that of the payload in the code.
 */
const createPairing = (
  { deviceId, deviceName }: SignerConfig,
  accounts: readonly AccountRecord[],
) => RemoteSignerService.createPairingPayload(deviceId, deviceName, accounts);

/** The first accounts that fit into one code that cameras can read well. Wallets don't accept several codes. */
function firstFitting(config: SignerConfig, accounts: readonly AccountRecord[]): Set<string> {
  // Drops accounts from the end and measures again until the payload fits: if three of five fit,
  // it measures 5, 4 and 3 and stops. A single account is kept unmeasured, so `Export` has to
  // check the size itself before it draws. `slice` copies, which leaves the caller's list whole.
  let first = accounts;
  while (
    first.length > 1 &&
    RemoteSignerService.getPayloadSize(createPairing(config, first)) > MAX_STATIC_BYTES
  )
    first = first.slice(0, -1);
  return new Set(first.map(({ address }) => address));
}

function Export({ config, accounts }: { config: SignerConfig; accounts: AccountRecord[] }) {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  // The initialiser runs on the first render alone. Accounts that appear later start unticked, and
  // the user's own choice is not overwritten when `accounts` or `config` change.
  const [selected, setSelected] = useState(() => firstFitting(config, accounts));
  // Filtering the list keeps its order, whatever the order of ticking, and passes over selected
  // addresses that are no longer in it. The memo compares by identity, so a changed selection has
  // to arrive as a new `Set`; one altered in place would leave the old code on screen.
  const payload = useMemo(() => {
    const exported = accounts.filter(({ address }) => selected.has(address));
    return createPairing(config, exported);
  }, [config, accounts, selected]);

  // "All" may select more than fits. The selection is then left as it is and a hint takes the
  // place of the code, so the user decides which accounts to leave for a second export. The empty
  // selection is handled first, since a pairing without accounts is of no use to a wallet.
  return (
    <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
      <GlassCard>
        <Text style={styles.heading}>Export to Wallet</Text>
        <Text style={styles.text}>
          Scan this QR code with your online wallet device to import these accounts as air-gapped
          signer accounts. You&apos;ll be able to approve transactions from this device.
        </Text>
      </GlassCard>
      <GlassCard>
        <Text style={styles.text}>Signer Device</Text>
        <Text style={styles.heading}>{config.deviceName}</Text>
        <Text style={styles.text}>{`ID: ${config.deviceId}`}</Text>
      </GlassCard>
      <View style={styles.row}>
        <Text accessibilityRole="header" style={[styles.heading, styles.fill]}>
          {`Select Accounts (${selected.size}/${accounts.length})`}
        </Text>
        <GlassButton
          variant="ghost"
          size="sm"
          label="All"
          onPress={() => setSelected(new Set(accounts.map(({ address }) => address)))}
        />
        <GlassButton
          variant="ghost"
          size="sm"
          label="None"
          onPress={() => setSelected(new Set())}
        />
      </View>
      <AccountCheckboxes accounts={accounts} selected={selected} onChange={setSelected} />
      {selected.size === 0 ? (
        <Text style={[styles.text, styles.centred]}>
          Select at least one account to generate the QR code
        </Text>
      ) : RemoteSignerService.getPayloadSize(payload) > MAX_STATIC_BYTES ? (
        <Text style={[styles.text, styles.centred]}>
          These are too many accounts for one QR code. Export some of them now and the others after
          that.
        </Text>
      ) : (
        <View style={styles.code}>
          <Text accessibilityRole="header" style={styles.heading}>
            Scan with Wallet Device
          </Text>
          <StaticQRCode text={RemoteSignerService.encodePayload(payload)} label="Pairing code" />
          <Text style={[styles.text, styles.centred]}>
            Open the Zun Wallet app on your online device and scan this QR code to import these
            accounts.
          </Text>
        </View>
      )}
    </ScrollView>
  );
}

function Notice({ icon, text }: { icon: IconName; text: string }) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <View style={styles.notice}>
      <Icon name={icon} size={48} color={textMuted} />
      <Text style={[styles.text, styles.centred]}>{text}</Text>
    </View>
  );
}

/**
 * `content` pads all four sides, but the screen adds a `paddingBottom`, which wins at the bottom
 * because it is more specific. `notice` needs its `flex: 1` to centre itself in the space under
 * the header.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
    centred: { textAlign: 'center' },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm },
    fill: { flex: 1 },
    code: { alignItems: 'center', gap: spacing.md },
    notice: {
      flex: 1,
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.md,
      padding: spacing.lg,
    },
  });
