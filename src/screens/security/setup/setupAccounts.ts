import { clearAccountSecret, getAccountSecret } from '@/services/accountImport/accountSecrets';
import type { ScannedAccount } from '@/services/accountImport/types';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';

/** Adds the accounts one by one; what fails is counted and the rest still come in. */
export async function addScannedAccounts(
  accounts: ScannedAccount[],
): Promise<{ added: number; failed: number }> {
  let added = 0;
  for (const account of accounts) {
    try {
      if (account.type === 'standard') await importWithSecret(account);
      else await watch(account);
      added += 1;
    } catch (error) {
      console.error(`Failed to import account ${account.address}:`, error);
    }
  }
  return { added, failed: accounts.length - added };
}

async function importWithSecret(account: ScannedAccount): Promise<void> {
  const { name, secretId, isUpgrade, existingAccountId } = account;
  const { mnemonic, privateKey } = (secretId && getAccountSecret(secretId)) || {};
  if (!mnemonic && !privateKey) {
    throw new Error('Secure account data unavailable for import');
  }
  await MultiAccountWalletService.importStandardAccount({
    type: 'standard',
    label: name || `Imported Account ${today()}`,
    ...(mnemonic ? { mnemonic } : { privateKey }),
    // One step: a watch account deleted first would be lost if the import then failed
    replacesWatchAccountId: isUpgrade ? existingAccountId : undefined,
  });
  clearAccountSecret(secretId);
}

async function watch({ address, name, notes }: ScannedAccount): Promise<void> {
  const label = name || `Watch Account ${today()}`;
  await MultiAccountWalletService.addWatchAccount({ type: 'watch', address, label, notes });
}

const today = () => new Date().toLocaleDateString();
