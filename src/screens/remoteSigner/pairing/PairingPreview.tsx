import { useMemo, useState } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';

import { useKeysOnPhone } from '@/components/accounts/useKeysOnPhone';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Note } from '@/components/ui/content/Note';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { showDialog } from '@/platform/dialogs/dialogs';
import { distinctLabel } from '@/services/accounts/record/distinctLabel';
import { canAddKeyTo, hasOwnKey } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { nameWithAddress } from '@/services/network/names/accountName';
import type { RemoteSignerPairing } from '@/services/signer/protocol';
import { usePairedSigners } from '@/stores/remoteSignerStore';
import { useAccounts } from '@/stores/walletStore';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import { errorMessage } from '@/utils/errors/errorMessage';
import { AccountCheckboxes } from '@/components/accounts/AccountCheckboxes';
import { sanitizeText } from '@/utils/sanitizeText';
import { importPairing } from './importPairing';

interface PairingPreviewProps {
  pairing: RemoteSignerPairing;
  onScanAgain: () => void;
  onDone: () => void;
}

/** Lets the user select which of a signer's accounts to import. */
export function PairingPreview({ pairing, onScanAgain, onDone }: PairingPreviewProps) {
  const styles = useThemedStyles(createStyles);
  const bottomPadding = useBottomPadding();
  const wallet = useAccounts();
  const accts = useMemo(
    () =>
      pairing.accts.map((account) => ({
        ...account,
        label: distinctLabel(account.label, account.addr, wallet),
      })),
    [pairing, wallet],
  );
  const accounts = accts.map(({ addr, label }) => ({ address: addr, label }));
  const keysOnPhone = useKeysOnPhone();
  const isKeyMissing = (account: AccountRecord) =>
    keysOnPhone !== undefined && hasOwnKey(account) && !keysOnPhone.includes(account);
  const imported = wallet.filter((account) => !canAddKeyTo(account) && !isKeyMissing(account));
  const importedReasons = new Map(imported.map(({ address }) => [address, 'In this wallet']));
  // Others can't be transferred
  const keysOnBoth = (keysOnPhone ?? []).filter(
    ({ type, address }) =>
      type === AccountType.STANDARD && accounts.some((account) => account.address === address),
  );
  const [checkedAddresses, setCheckedAddresses] = useState(() =>
    accounts.map(({ address }) => address),
  );
  const selected = new Set(checkedAddresses.filter((address) => !importedReasons.has(address)));
  const { isBusy: isImporting, run } = useOneAtATime();
  const count = selected.size;
  const knownName = usePairedSigners().get(pairing.dev)?.deviceName;
  const isRenamed = count === 0 && knownName !== undefined && knownName !== pairing.name;

  const importSelected = async () => {
    try {
      await importPairing({ ...pairing, accts }, selected);
    } catch (error) {
      showDialog('Error', errorMessage(error));
      return false;
    }
    showDialog(
      'Success',
      isRenamed
        ? `The signer is now called ${pairing.name}.`
        : `Successfully imported ${count} account${count === 1 ? '' : 's'} from the air-gapped signer.`,
      [{ text: 'OK', onPress: onDone }],
    );
    return true;
  };

  if (isImporting) {
    return <PageLoading text="Importing accounts..." />;
  }
  return (
    <ScrollView contentContainerStyle={[styles.content, { paddingBottom: bottomPadding }]}>
      <GlassCard>
        <Text style={styles.heading}>{pairing.name || 'Unknown Signer'}</Text>
        <Text style={styles.text}>{`Device ID: ${sanitizeText(pairing.dev)}`}</Text>
      </GlassCard>
      <Text accessibilityRole="header" style={styles.heading}>
        {`Select Accounts to Import (${count}/${accounts.length})`}
      </Text>
      <AccountCheckboxes
        accounts={accounts}
        selected={selected}
        onChange={(addresses) => setCheckedAddresses([...addresses])}
        disabledReasons={importedReasons}
      />
      {keysOnBoth.length > 0 && (
        <Note icon="key-outline" color="warning" isLive>
          {`This phone has the key of ${keysOnBoth.map(nameWithAddress).join(', ')}, too. To remove it here, go back and tap "Transfer to Airgap Device".`}
        </Note>
      )}
      <GlassButton
        size="lg"
        fullWidth
        label={isRenamed ? 'Update Signer' : `Import ${count} Account${count === 1 ? '' : 's'}`}
        disabled={count === 0 && !isRenamed}
        onPress={() => run(importSelected)}
      />
      <GlassButton
        variant="secondary"
        fullWidth
        label="Scan Different QR Code"
        onPress={onScanAgain}
      />
    </ScrollView>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    heading: { ...typography.body, fontWeight: '600', color: colors.text },
    text: { ...typography.bodySmall, color: colors.textSecondary },
  });
