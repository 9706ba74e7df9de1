import { useState } from 'react';
import { View } from 'react-native';

import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { ChoiceRow } from '@/components/ui/rows/ChoiceRow';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { AccountRecord } from '@/services/model/types';
import { useStandardAccounts, useWalletStore } from '@/stores/walletStore';
import { TransferToAirgapFlow } from './TransferToAirgapFlow';

/** The settings row that transfers a key to a signer phone. The user selects the account first. */
export function TransferAction() {
  const accounts = useStandardAccounts();
  const [isSelecting, setIsSelecting] = useState(false);
  const [selected, setSelected] = useState<AccountRecord>();
  const isAvailable = accounts.length > 0;

  const start = () => (accounts.length === 1 ? setSelected(accounts[0]) : setIsSelecting(true));

  /** Reloads the wallet after a failure, too, because the account may have been changed before it. */
  async function close(): Promise<void> {
    setSelected(undefined);
    await useWalletStore.getState().refresh();
  }

  async function finish(): Promise<void> {
    await close();
    showDialog(
      'Transfer Complete',
      'The account has been transferred to your airgap device and will now sign transactions via QR codes.',
    );
  }

  return (
    <>
      <View aria-disabled={!isAvailable} style={!isAvailable && { opacity: 0.5 }}>
        <ChoiceRow
          icon="swap-horizontal-outline"
          title="Transfer to Airgap Device"
          text="Move an existing account to your signer device"
          onPress={isAvailable ? start : undefined}
        />
      </View>
      <AccountListModal
        filterSignable
        isVisible={isSelecting}
        onClose={() => setIsSelecting(false)}
        onAccountSelect={(accountId) => setSelected(accounts.find(({ id }) => id === accountId))}
      />
      {selected && <TransferToAirgapFlow account={selected} onSuccess={finish} onCancel={close} />}
    </>
  );
}
