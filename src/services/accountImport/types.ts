/** An account found in a scanned code. Its phrase or key stays in memory under `secretId`. */
export interface ScannedAccount {
  id: string;
  type: 'standard' | 'watch';
  address: string;
  name: string;
  /** Of an account to watch. */
  notes?: string;
  secretId?: string;
  isValid: boolean;
  errorMessage?: string;
  isDuplicate: boolean;
  /** A full account whose address the wallet only watches so far. */
  isUpgrade?: boolean;
  existingAccountId?: string;
}
