/*
 * Writes reviewed accounts to the wallet: those with a key through their stored secret, the others
 * as watch accounts. The loop waits for each import before it starts the next, and collects errors
 * instead of throwing them.
 */
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { clearAccountSecret, getAccountSecret } from './accountSecrets';
import { generateDefaultName } from './scannedAccounts';
import type { ScannedAccount } from './types';

export interface ImportResult {
  imported: number;
  failures: { account: string; error: string }[];
}

/**
 * Imports the accounts one after another. If one fails, its secret is kept for another attempt, and the rest continue.
 */
export async function importScannedAccounts(accounts: ScannedAccount[]): Promise<ImportResult> {
  const failures: ImportResult['failures'] = [];
  for (const account of accounts) {
    const { type, address, notes } = account;
    const label = account.name.trim();
    const defaultLabel = generateDefaultName(type);
    try {
      // Passes both labels on separately, whereas a watch account gets the default in place of an
      // empty label.
      if (type === 'standard') await importWithSecret(account, { label, defaultLabel });
      else
        await MultiAccountWalletService.addWatchAccount({
          type,
          address,
          label: label || defaultLabel,
          notes,
        });
    } catch (error) {
      console.error(`Failed to import account ${address}:`, error);
      const message = error instanceof Error && error.message;
      failures.push({ account: address, error: message || 'Unknown error' });
    }
  }
  // Three accounts with one failure give `imported: 2`.
  return { imported: accounts.length - failures.length, failures };
}

async function importWithSecret(
  account: ScannedAccount,
  labels: { label: string; defaultLabel: string },
): Promise<void> {
  const { secretId } = account;
  const { mnemonic, privateKey } = (secretId && getAccountSecret(secretId)) || {};
  // Also the case when an account is imported twice, as the first success clears its secret.
  if (!mnemonic && !privateKey) {
    throw new Error('Secure account data unavailable for import');
  }
  await MultiAccountWalletService.importStandardAccount({
    type: 'standard',
    ...labels,
    ...(mnemonic ? { mnemonic } : { privateKey }),
  });
  // Must come last: an import that throws skips this line and keeps the secret.
  clearAccountSecret(secretId);
}
