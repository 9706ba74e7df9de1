import { type Dispatch, useState } from 'react';

import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { AccountRecord, DetectedLedgerAccount } from '@/services/model/types';
import { canAddKeyTo } from '@/services/model/ownAccount';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import { useWalletStore } from '@/stores/walletStore';
import { type ImportAction, type ImportState, listAccounts } from './importReducer';
import { describeLedgerError } from './ledgerProblems';

/** Imports the selected accounts, and lets the user verify an address on the device. */
export function useLedgerImport(
  device: LedgerDeviceInfo | null,
  { accounts, selectedIndexes }: ImportState,
  dispatch: Dispatch<ImportAction>,
  labelOf: (account: DetectedLedgerAccount) => string,
  actions: { onDeviceNeeded: () => void; onImported: (imported: number, failed: number) => void },
) {
  const [lastImported, setLastImported] = useState<DetectedLedgerAccount[]>([]);

  const add = async ({ id, name }: LedgerDeviceInfo, rows: DetectedLedgerAccount[]) => {
    const failures: unknown[] = [];
    for (const row of rows) {
      const { derivationIndex, derivationPath, address, publicKey } = row;
      try {
        await MultiAccountWalletService.importLedgerAccount(
          {
            type: 'ledger',
            deviceId: id,
            deviceName: name,
            derivationIndex,
            derivationPath,
            label: labelOf(row),
          },
          { derivationIndex, derivationPath, address, publicKey },
        );
      } catch (error) {
        console.error(`Failed to import Ledger account ${address}:`, error);
        failures.push(error);
      }
    }
    return failures;
  };

  const importAccounts = async () => {
    if (!device?.connected) return actions.onDeviceNeeded();
    const rows = accounts.filter(
      ({ derivationIndex, existsInWallet }) =>
        selectedIndexes.has(derivationIndex) && !existsInWallet,
    );
    setLastImported(rows);
    if (rows.length === 0) {
      showDialog('No Accounts Selected', 'Select at least one Ledger account to import.');
      return;
    }
    dispatch({ type: 'setImporting', value: true });
    try {
      const failures = await add(device, rows);
      const { refresh } = useWalletStore.getState();
      await refresh();
      // The accounts are compared with the wallet again, which doesn't need the device
      dispatch(
        listAccounts(compareWithWallet(accounts, useWalletStore.getState().wallet?.accounts)),
      );
      if (failures.length === rows.length) throw failures[0];
      actions.onImported(rows.length - failures.length, failures.length);
    } catch (error) {
      console.error('Failed to import Ledger accounts:', error);
      showDialog('Import Failed', describeLedgerError(error, 'Failed to import Ledger accounts'));
    } finally {
      dispatch({ type: 'setImporting', value: false });
    }
  };

  const verify = async ({ derivationIndex, address }: DetectedLedgerAccount) => {
    if (!device?.connected) return actions.onDeviceNeeded();
    dispatch({ type: 'setVerifying', value: true });
    try {
      await ledgerAlgorandService.verifyApp({ requireAppOpen: true, attempts: 1 });
      const text = 'Check your Ledger device to compare the displayed address.';
      showDialog('Verify on Ledger', `${text}\n\n${address}`);
      const { matches } = await ledgerAlgorandService.verifyAddressOnDevice(
        derivationIndex,
        address,
      );
      if (!matches) throw new Error('This Ledger has another address there. Don’t use this one.');
    } catch (error) {
      console.error('Failed to verify address on Ledger:', error);
      const text = describeLedgerError(error, 'Failed to verify address on Ledger device.');
      showDialog('Verification Failed', text);
    } finally {
      dispatch({ type: 'setVerifying', value: false });
    }
  };

  return {
    importAccounts,
    verify,
    /** The accounts of the last import, including failed ones. Other accounts may be rekeyed to them. */
    lastImported,
  };
}

/** Adds to the accounts of a device whether they are in the wallet. */
export const compareWithWallet = (
  accounts: readonly LedgerDerivedAccount[],
  known: readonly AccountRecord[] = [],
): DetectedLedgerAccount[] =>
  accounts.map(({ derivationIndex, derivationPath, address, publicKey }) => {
    const own = known.find((account) => account.address === address);
    return {
      derivationIndex,
      derivationPath,
      address,
      publicKey,
      existsInWallet: !canAddKeyTo(own),
      accountId: own?.id,
      accountLabel: own?.label,
    };
  });
