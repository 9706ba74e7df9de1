import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { clearAccountSecret, getAccountSecret } from './accountSecrets';
import { generateDefaultName } from './scannedAccounts';
import type { ScannedAccount } from './types';

export interface ImportTally {
  imported: number;
  failures: { account: string; error: string }[];
}

/** Adds the accounts one by one; what fails is noted, keeps its secret, and the rest still come in. */
export async function importScannedAccounts(accounts: ScannedAccount[]): Promise<ImportTally> {
  const failures: ImportTally['failures'] = [];
  for (const account of accounts) {
    const { type, address, notes } = account;
    const label = account.name.trim() || generateDefaultName(type);
    try {
      if (type === 'standard') await importWithSecret(account, label);
      else await MultiAccountWalletService.addWatchAccount({ type, address, label, notes });
    } catch (error) {
      console.error(`Failed to import account ${address}:`, error);
      const message = error instanceof Error && error.message;
      failures.push({ account: address, error: message || 'Unknown error' });
    }
  }
  return { imported: accounts.length - failures.length, failures };
}

async function importWithSecret(account: ScannedAccount, label: string): Promise<void> {
  const { secretId } = account;
  const { mnemonic, privateKey } = (secretId && getAccountSecret(secretId)) || {};
  if (!mnemonic && !privateKey) {
    throw new Error('Secure account data unavailable for import');
  }
  await MultiAccountWalletService.importStandardAccount({
    type: 'standard',
    label,
    ...(mnemonic ? { mnemonic } : { privateKey }),
  });
  clearAccountSecret(secretId);
}
