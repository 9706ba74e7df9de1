/*
 * Puts accounts with their own key into the wallet, from a phrase, a private key or a newly
 * generated key. Both exported functions obtain the secret key and pass it to `addWithKey` with a
 * callback that builds the record, since the address and the number in the default label are
 * worked out only inside the wallet change. `addWithKey` then restores a lost key, refuses a
 * duplicate, gives a key to a known account or adds a new one. Afterwards the key bytes are
 * overwritten, whether or not this succeeded.
 */
import { errorMessage } from '@/utils/errors/errorMessage';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import {
  accountOf,
  generateSecretKey,
  parsePrivateKey,
  phraseOfSecretKey,
  secretKeyFromPhrase,
} from '@/services/keyStore/keyMaterial';
import { AccountExistsError, InvalidMnemonicError } from '@/services/model/errors';
import { cleanMnemonic, validateMnemonic } from '@/services/accounts/record/keyConversions';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import { importAdvice } from '@/services/accounts/record/importAdvice';
import { ownAccount, standardKind, withKind, withOwnKind } from '@/services/model/ownAccount';
import type {
  CreateStandardAccountParams,
  ImportStandardAccountParams,
} from '@/services/accounts/params';
import { AccountType, type StandardAccountRecord, type WalletRecord } from '@/services/model/types';
import {
  accountAt,
  countAccounts,
  withAccount,
  withReplaced,
} from '@/services/accounts/record/walletAccounts';
import { markNewKeysForDeletion, changeWallet } from '@/services/accounts/record/walletRecord';

/** The result contains the recovery phrase in `mnemonic`, the stored record doesn't. */
export async function importStandardAccount(
  params: ImportStandardAccountParams,
): Promise<StandardAccountRecord> {
  // Declared outside the `try` block so that `finally` can reach it; it stays undefined if reading
  // the key fails.
  let secretKey: Uint8Array | undefined;
  try {
    const key = (secretKey = readSecretKey(params));
    // The `await` matters: without it, `finally` would overwrite the key while `addWithKey` is
    // still using it. `hasBackup` is true only if the caller supplied the phrase.
    return await addWithKey(key, params.label, (wallet, address) => ({
      ...newAccountFields(
        address,
        params.label || params.defaultLabel || `Imported Account ${countAccounts(wallet) + 1}`,
        params.color,
      ),
      type: AccountType.STANDARD,
      mnemonic: '',
      hasBackup: Boolean(params.mnemonic),
    }));
  } catch (cause) {
    if (cause instanceof InvalidMnemonicError || cause instanceof AccountExistsError) throw cause;
    throw new Error(`Failed to import account: ${errorMessage(cause)}`, { cause });
  } finally {
    secretKey?.fill(0);
  }
}

/** Adds an account with a new key. The result contains its recovery phrase in `mnemonic`. */
export async function createStandardAccount(
  params: CreateStandardAccountParams,
): Promise<StandardAccountRecord> {
  const secretKey = generateSecretKey();
  try {
    // `importedAt` comes after the spread fields and clears any value from them, as this account
    // wasn't imported.
    return await addWithKey(secretKey, undefined, (wallet, address) => ({
      ...newAccountFields(
        address,
        params.label || `Account ${countAccounts(wallet) + 1}`,
        params.color,
      ),
      importedAt: undefined,
      type: AccountType.STANDARD,
      mnemonic: '',
      hasBackup: false,
    }));
  } catch (cause) {
    throw new Error(`Failed to create account: ${errorMessage(cause)}`, { cause });
  } finally {
    secretKey.fill(0);
  }
}

function readSecretKey({ mnemonic, privateKey }: ImportStandardAccountParams): Uint8Array {
  // The phrase wins if both are given, and an empty string counts as not given. Cleaning comes
  // before validation, so case and extra white space don't make a phrase invalid.
  if (mnemonic) {
    const phrase = cleanMnemonic(mnemonic);
    if (!validateMnemonic(phrase)) throw new InvalidMnemonicError();
    return secretKeyFromPhrase(phrase);
  }
  if (privateKey) return parsePrivateKey(privateKey);
  throw new Error('Either mnemonic or private key must be provided');
}

/** Adds an account with its key, or adds the key to an account that the wallet has without it. */
function addWithKey(
  secretKey: Uint8Array,
  label: string | undefined,
  build: (wallet: WalletRecord | null, address: string) => StandardAccountRecord,
): Promise<StandardAccountRecord> {
  return changeWallet(async (wallet, store, clearOldSecrets) => {
    const { address } = accountOf(secretKey);
    const mnemonic = () => phraseOfSecretKey(secretKey);
    const known = accountAt(wallet, address);
    // Looks beneath a rekeying, so the decisions below depend on what the account is by itself.
    const own = known && ownAccount(known);
    // The record already describes a standard account, so only the key is written, under the
    // existing id, and `store` isn't needed.
    if (own?.type === AccountType.STANDARD && !(await AccountSecureStorage.hasUsableKey(own.id))) {
      // The key is damaged, or missing because the phone was restored from a system backup
      await AccountSecureStorage.storeAccount(own, secretKey);
      return { ...own, mnemonic: mnemonic() };
    }
    // What is left here is a standard account with a usable key or an account whose key is on a
    // Ledger device. Watch and signer accounts go on and receive the key.
    if (own?.type === AccountType.STANDARD || own?.type === AccountType.LEDGER) {
      const error = new AccountExistsError('Account already exists in wallet');
      error.advice = importAdvice(own);
      throw error;
    }
    const built = build(wallet, address);
    const kind = { ...standardKind, hasBackup: built.hasBackup };
    // A label chosen by the caller replaces the known one, but a default label doesn't: a watch
    // account 'Savings' keeps its name.
    const relabelled = known && { ...known, label: label || known.label };
    const account = relabelled ? withOwnKind(relabelled, kind) : built;
    await clearOldSecrets();
    // The order protects against interruptions: the id is marked for deletion, then the key is
    // stored, then the record. If the app stops before the last step, the mark allows the key
    // without a record to be removed.
    await markNewKeysForDeletion(wallet, [account.id], store);
    await AccountSecureStorage.storeAccount(ownAccount(account), secretKey);
    await store(wallet && known ? withReplaced(wallet, account) : withAccount(wallet, account));
    // A known account that is rekeyed stays so in the wallet, but the result describes it as a
    // standard account.
    return { ...withKind(ownAccount(account), kind), ...kind, mnemonic: mnemonic() };
  });
}
