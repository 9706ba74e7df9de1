import { type NavigationProp, useNavigation, usePreventRemove } from '@react-navigation/native';
import { useEffect, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { clearAccountSecrets } from '@/services/accountImport/accountSecrets';
import { importScannedAccounts } from '@/services/accountImport/importScanned';
import { isImportable } from '@/services/accountImport/scannedAccounts';
import type { ScannedAccount } from '@/services/accountImport/types';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useWalletStore } from '@/stores/walletStore';
import { importQuestion, importReport } from './importTexts';

/** Which of a code's accounts come in, under which names. Their secrets last as long as the screen. */
export function useImportPreview(scanned: ScannedAccount[]) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const [accounts, setAccounts] = useState(scanned);
  const [selected, setSelected] = useState(() => scanned.filter(isImportable).map(({ id }) => id));
  const { isBusy: isImporting, run } = useOneAtATime();
  const chosen = accounts.filter(({ id }) => selected.includes(id));

  useEffect(() => () => wipeSecrets(scanned), [scanned]);
  // Leaving would wipe the secrets of the accounts that are still to come
  usePreventRemove(isImporting, () => {});

  const setUpPin = () => navigation.navigate('SecuritySetup', { accounts: chosen, source: 'qr' });
  // Going to the wallet would leave scanner and preview open beneath it
  const openWallet = () =>
    navigation.reset({ index: 0, routes: [{ name: 'Main', params: { screen: 'Home' } }] });

  async function bringIn(): Promise<void> {
    const tally = await importScannedAccounts(chosen);
    await useWalletStore
      .getState()
      .refresh()
      .catch((error) => console.error('Failed to reload the wallet:', error));
    if (tally.imported === 0) return showDialog('Import Failed', importReport(tally));
    wipeSecrets(scanned);
    showDialog('Import Complete', importReport(tally), [{ text: 'OK', onPress: openWallet }]);
  }

  return {
    accounts,
    selected,
    isImporting,
    toggle: (id: string) =>
      setSelected((ids) => (ids.includes(id) ? ids.filter((one) => one !== id) : [...ids, id])),
    rename: (id: string, name: string) =>
      setAccounts((all) => all.map((one) => (one.id === id ? { ...one, name } : one))),
    askToImport() {
      const { title, message, button } = importQuestion(chosen);
      showDialog(title, message, [
        { text: 'Cancel', style: 'cancel' },
        { text: button, onPress: () => (hasPin ? void run(bringIn) : setUpPin()) },
      ]);
    },
  };
}

const wipeSecrets = (accounts: ScannedAccount[]) =>
  clearAccountSecrets(accounts.map(({ secretId }) => secretId));
