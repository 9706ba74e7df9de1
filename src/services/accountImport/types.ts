/** An account from a scanned QR code. Its recovery phrase or key is kept in `accountSecrets` under `secretId`. */
export interface ScannedAccount {
  id: string;
  type: 'standard' | 'watch';
  address: string;
  name: string;
  /** For watch accounts. */
  notes?: string;
  secretId?: string;
  isValid: boolean;
  errorMessage?: string;
  isDuplicate: boolean;
  /** How to import the key of a duplicate nevertheless. */
  importAdvice?: string;
  /** Whether this adds the key to an existing watch account. */
  isUpgrade?: boolean;
  existingAccountId?: string;
}
