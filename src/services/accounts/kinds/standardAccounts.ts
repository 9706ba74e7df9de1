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
import { announceKeys, changeWallet } from '@/services/accounts/record/walletRecord';

/** The answer carries the recovery phrase in `mnemonic`; no stored copy does. */
export async function importStandardAccount(
  params: ImportStandardAccountParams,
): Promise<StandardAccountRecord> {
  let secretKey: Uint8Array | undefined;
  try {
    const key = (secretKey = readSecretKey(params));
    return await addWithKey(key, params.label, (wallet, address) => ({
      ...newAccountFields(
        address,
        params.label || `Imported Account ${countAccounts(wallet) + 1}`,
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

/** An account with a new key. The answer carries its recovery phrase as that of an import does. */
export async function createStandardAccount(
  params: CreateStandardAccountParams,
): Promise<StandardAccountRecord> {
  const secretKey = generateSecretKey();
  try {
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
  if (mnemonic) {
    const phrase = cleanMnemonic(mnemonic);
    if (!validateMnemonic(phrase)) throw new InvalidMnemonicError();
    return secretKeyFromPhrase(phrase);
  }
  if (privateKey) return parsePrivateKey(privateKey);
  throw new Error('Either mnemonic or private key must be provided');
}

const WITHOUT_KEY =
  'Its key is on a Ledger. To use a recovery phrase instead, delete it from the account list first.';

/** Of an account that the wallet has without its key, this import brings or takes it back. */
function addWithKey(
  secretKey: Uint8Array,
  label: string | undefined,
  build: (wallet: WalletRecord | null, address: string) => StandardAccountRecord,
): Promise<StandardAccountRecord> {
  return changeWallet(async (wallet, store, makeRoom) => {
    const { address } = accountOf(secretKey);
    const mnemonic = () => phraseOfSecretKey(secretKey);
    const known = accountAt(wallet, address);
    const own = known && ownAccount(known);
    if (own?.type === AccountType.STANDARD && !(await AccountSecureStorage.hasUsableKey(own.id))) {
      // A phone's backup restores the account without its key, or it was damaged
      await AccountSecureStorage.storeAccount(own, secretKey);
      return { ...own, mnemonic: mnemonic() };
    }
    if (own?.type === AccountType.STANDARD || own?.type === AccountType.LEDGER) {
      const refusal = new AccountExistsError('Account already exists in wallet');
      if (own.type === AccountType.LEDGER) refusal.advice = WITHOUT_KEY;
      throw refusal;
    }
    const built = build(wallet, address);
    const kind = { ...standardKind, hasBackup: built.hasBackup };
    const named = known && { ...known, label: label || known.label };
    const account = named ? withOwnKind(named, kind) : built;
    await makeRoom();
    await announceKeys(wallet, [account.id], store);
    await AccountSecureStorage.storeAccount(ownAccount(account), secretKey);
    await store(wallet && known ? withReplaced(wallet, account) : withAccount(wallet, account));
    return { ...withKind(ownAccount(account), kind), ...kind, mnemonic: mnemonic() };
  });
}
