import { useState } from 'react';
import { View } from 'react-native';

import { AccountListModal } from '@/components/accounts/list/AccountListModal';
import { ChoiceRow } from '@/components/ui/rows/ChoiceRow';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { AccountRecord } from '@/services/model/types';
import { useStandardAccounts, useWalletStore } from '@/stores/walletStore';
import { TransferToAirgapFlow } from './TransferToAirgapFlow';

/** The settings' way to move a key: which account's, and what follows. */
export function TransferAction() {
  const accounts = useStandardAccounts();
  const [isChoosing, setIsChoosing] = useState(false);
  const [chosen, setChosen] = useState<AccountRecord>();
  const isOffered = accounts.length > 0;

  const start = () => (accounts.length === 1 ? setChosen(accounts[0]) : setIsChoosing(true));

  /** Also after a failure: the record may have changed before it. */
  async function close(): Promise<void> {
    setChosen(undefined);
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
      <View aria-disabled={!isOffered} style={!isOffered && { opacity: 0.5 }}>
        <ChoiceRow
          icon="swap-horizontal-outline"
          title="Transfer to Airgap Device"
          text="Move an existing account to your signer device"
          onPress={isOffered ? start : undefined}
        />
      </View>
      <AccountListModal
        filterSignable
        isVisible={isChoosing}
        onClose={() => setIsChoosing(false)}
        onAccountSelect={(accountId) => setChosen(accounts.find(({ id }) => id === accountId))}
      />
      {chosen && <TransferToAirgapFlow account={chosen} onSuccess={finish} onCancel={close} />}
    </>
  );
}
