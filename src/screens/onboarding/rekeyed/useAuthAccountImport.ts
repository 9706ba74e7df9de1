/*
 * Imports the accounts it is given one after another, then refreshes the wallet store and reports
 * the totals in a dialog. An import that fails is logged and counted, and the loop goes on with
 * the next account. `onImportComplete` is called by the button of that dialog, not by the end of
 * the import itself.
 */
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import type { DiscoveredAuthAccount } from '@/services/accounts/discovery/discoveredAccounts';
import { useWalletStore } from '@/stores/walletStore';
import { wait } from '@/utils/async/wait';

const PAUSE_MS = 100;

/** Imports the accounts found. An account that was found on several networks is imported once. */
export function useAuthAccountImport(
  found: DiscoveredAuthAccount[],
  onImportComplete: (imported: number) => void = () => undefined,
) {
  const { isBusy: isImporting, run } = useOneAtATime();

  const importAccounts = async () => {
    // Keeps one entry for each address. A later duplicate replaces the earlier one but stays in
    // its place, so the label below names the network that came last.
    const accounts = [...new Map(found.map((account) => [account.address, account])).values()];
    if (accounts.length === 0) {
      showDialog('No Accounts Selected', 'Select at least one auth account to import.');
      return;
    }
    let imported = 0;
    for (const authAccount of accounts) {
      try {
        const label = `Auth Account (${authAccount.networkName})`;
        await MultiAccountWalletService.importAuthAccount({ authAccount, label });
        imported += 1;
        await wait(PAUSE_MS);
      } catch (error) {
        console.error(`Failed to import auth account ${authAccount.address}:`, error);
      }
    }
    // Neither of these rejects
    await useWalletStore.getState().refresh();
    await useWalletStore.getState().refreshAllBalances();
    // Both counts are of addresses, not of entries found: three entries for two addresses, one of
    // which fails, give 'Imported 1 auth account' and 'Failed: 1'.
    const failed = accounts.length - imported;
    const summary = `Imported ${imported} auth account${imported === 1 ? '' : 's'}`;
    showDialog('Import Complete', failed > 0 ? `${summary}\nFailed: ${failed}` : summary, [
      { text: 'Done', onPress: () => onImportComplete(imported) },
    ]);
  };

  return { isImporting, importAccounts: () => run(importAccounts) };
}
