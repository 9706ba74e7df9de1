/*
 * Helpers for backup tests: they build account entries, encrypt any payload into a file that can
 * be picked, and check the keys after a restore. The payload is not validated here, so tests can
 * write incomplete ones.
 */
import { person } from '~/devnet/people';
import { files } from '../../src/platform/files/files';
import { MultiAccountWalletService as Accounts } from '../../src/services/accounts/MultiAccountWalletService';
import { encryptBackup, envelopeText } from '../../src/services/backup/format/envelope';
import { hasOwnKey } from '../../src/services/model/ownAccount';
import { SecureKeyManager } from '../../src/services/secure/SecureKeyManager';

export const PASSWORD = 'correct horse';

/** Writes a backup file with any payload. */
export async function writeBackup(payload: unknown): Promise<string> {
  const text = envelopeText(await encryptBackup(JSON.stringify(payload), PASSWORD));
  return files.writeTemporary('picked', 'any.zunbackup', text);
}

/**
 * The extra fields are spread last, so they can replace the type or even the address.
 */
export const accountEntry = (name: string, more: object = {}) => {
  const { address, mnemonic } = person(name);
  return { type: 'standard', address, mnemonic, ...more };
};

/** Checks that the PIN decrypts every key of the wallet, and returns the addresses of all accounts. */
export async function unlockAllKeys(pin: string): Promise<string[]> {
  const accounts = await Accounts.getAllAccounts();
  for (const { address } of accounts.filter(hasOwnKey)) {
    // Deriving the address again proves that the phrase belongs to this very account, not just
    // that something could be decrypted.
    const phrase = await SecureKeyManager.getMnemonic(address, pin);
    expect(Accounts.importFromMnemonic(phrase).address).toBe(address);
  }
  return accounts.map(({ address }) => address);
}
