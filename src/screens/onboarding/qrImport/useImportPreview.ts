import { type NavigationProp, useNavigation, usePreventRemove } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { openHome } from '@/screens/onboarding/showNewAccount';
import { clearAccountSecrets } from '@/services/accountImport/accountSecrets';
import { importScannedAccounts } from '@/services/accountImport/importScanned';
import { isImportable } from '@/services/accountImport/scannedAccounts';
import type { ScannedAccount } from '@/services/accountImport/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { confirmationTexts, importReport } from './importTexts';

/** The selection, the names and the import of scanned accounts. Their secrets are wiped when the screen closes. */
export function useImportPreview(scanned: ScannedAccount[]) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const [accounts, setAccounts] = useState(scanned);
  const [selectedIds, setSelected] = useState(() =>
    scanned.filter(isImportable).map(({ id }) => id),
  );
  const { isBusy: isImporting, run } = useOneAtATime();
  const selectedAccounts = accounts.filter(({ id }) => selectedIds.includes(id));

  useEffect(() => () => wipeSecrets(scanned), [scanned]);
  // Closing the screen would wipe the secrets of the accounts that aren't imported yet
  usePreventRemove(isImporting, () => {});

  const setUpPin = () =>
    navigation.navigate('SecuritySetup', { accounts: selectedAccounts, source: 'qr' });

  async function importSelected(): Promise<void> {
    const result = await importScannedAccounts(selectedAccounts);
    await useWalletStore
      .getState()
      .refresh()
      .catch((error) => console.error('Failed to reload the wallet:', error));
    if (result.imported === 0) return showDialog('Import Failed', importReport(result));
    wipeSecrets(scanned);
    showDialog('Import Complete', importReport(result), [
      { text: 'OK', onPress: () => openHome(navigation) },
    ]);
  }

  return {
    accounts,
    selectedIds,
    isImporting,
    toggle: (id: string) =>
      setSelected((ids) => (ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id])),
    rename: (id: string, name: string) =>
      setAccounts((all) => all.map((one) => (one.id === id ? { ...one, name } : one))),
    confirmImport() {
      const { title, message, button } = confirmationTexts(selectedAccounts);
      showDialog(title, message, [
        { text: 'Cancel', style: 'cancel' },
        { text: button, onPress: () => (hasPin ? void run(importSelected) : setUpPin()) },
      ]);
    },
  };
}

const wipeSecrets = (accounts: ScannedAccount[]) =>
  clearAccountSecrets(accounts.map(({ secretId }) => secretId));
