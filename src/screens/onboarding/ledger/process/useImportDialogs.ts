import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { useCloseScreen } from '@/components/shell/useCloseScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import type { AuthAccountDiscoveryResult } from '@/services/accounts/discovery/discoveredAccounts';
import { useAuth } from '@/stores/auth/AuthProvider';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import type { RouteParamList } from '@/navigation/routes';

/** The dialogs after each step of the import, and the navigation from there. */
export function useImportDialogs(isFirstRun: boolean, showDiscovery: () => void) {
  const navigation = useNavigation<NavigationProp<RouteParamList>>();
  const { hasPin } = useAuth().authState;
  const isSigner = useIsSignerMode(); // offline, so it can't search for rekeyed accounts
  const leave = useCloseScreen();

  const finish = () => {
    if (!isFirstRun) leave();
    else if (hasPin) navigation.reset({ index: 0, routes: [{ name: 'Main' }] });
    else navigation.navigate('SecuritySetup', { source: 'ledger' });
  };

  return {
    leave,
    finish,

    showImported(imported: number, failed: number) {
      const summary = `Imported ${imported} Ledger account${imported === 1 ? '' : 's'}`;
      const failures = failed > 0 ? `\nFailed: ${failed}` : '';
      if (isSigner) {
        showDialog('Ledger Import Complete', summary + failures, [
          { text: 'Done', onPress: finish },
        ]);
        return;
      }
      const next = "\n\nNext: We'll search for accounts that are rekeyed to your Ledger.";
      showDialog('Ledger Import Complete', summary + failures + next, [
        ...(isFirstRun ? [{ text: 'Continue', onPress: finish }] : []),
        { text: 'Search for Rekeyed Accounts', isPreferred: true, onPress: showDiscovery },
      ]);
    },

    showAllDone(imported: number) {
      const summary = `${imported} auth account${imported === 1 ? '' : 's'}`;
      showDialog('All Done!', `Successfully imported Ledger accounts and ${summary}.`, [
        { text: isFirstRun ? 'Continue' : 'Done', onPress: finish },
      ]);
    },

    /** Asks for confirmation only if the search was incomplete, so that there may be more accounts. */
    skipDiscovery({ errors }: AuthAccountDiscoveryResult) {
      if (!errors) return finish();
      showDialog(
        'Skip Auth Discovery',
        'Are you sure you want to skip searching for auth accounts? You can always add them later.',
        [
          { text: 'Cancel', style: 'cancel' },
          { text: isFirstRun ? 'Skip and Continue' : 'Skip', onPress: finish },
        ],
      );
    },
  };
}
