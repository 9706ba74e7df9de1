/*
 * Handles accounts whose key is on another phone, the signer. An account is either added by its
 * address, as a new record or as a new kind of a known account, or converted from a standard
 * account of this wallet. Both ways run inside `changeWallet`, and the conversion also removes the
 * local key once the new record is stored.
 */
import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import {
  AccountExistsError,
  AccountNotFoundError,
  InvalidAddressError,
} from '@/services/model/errors';
import { isKeyMissing } from '@/services/accounts/record/missingKeys';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import type { AddRemoteSignerAccountParams } from '@/services/accounts/params';
import { ownAccount, withKind, withOwnKind } from '@/services/model/ownAccount';
import { AccountType, type RemoteSignerAccountRecord } from '@/services/model/types';
import {
  accountAt,
  countAccounts,
  requireWallet,
  withKeyToDelete,
  assertCanAddKeyTo,
  withAccount,
  withReplaced,
} from '@/services/accounts/record/walletAccounts';
import { changeWallet, deleteMarkedKeys } from '@/services/accounts/record/walletRecord';

export async function addRemoteSignerAccount(
  params: AddRemoteSignerAccountParams,
): Promise<RemoteSignerAccountRecord> {
  const { address, signerDeviceId, signerDeviceName, label, color } = params;
  if (!isValidAddress(address)) throw new InvalidAddressError('Invalid Algorand address');
  try {
    return await changeWallet(async (wallet, store) => {
      const known = accountAt(wallet, address);
      // After a move to a new phone, the key may be missing here, and only the signer has it
      if (!known || !(await isKeyMissing(known))) assertCanAddKeyTo(known);
      // With two signer accounts in the wallet, the next default label is 'Remote Signer 3'.
      const number = countAccounts(wallet, AccountType.REMOTE_SIGNER) + 1;
      // For a known address only `createdAt` is used from here, as the pairing time; the other
      // values go only into a new record.
      const fields = newAccountFields(address, label || `Remote Signer ${number}`, color);
      const kind = {
        type: AccountType.REMOTE_SIGNER,
        signerDeviceId,
        signerDeviceName,
        pairedAt: fields.createdAt,
      };
      if (!wallet || !known) {
        await store(withAccount(wallet, { ...fields, ...kind }));
        return { ...fields, ...kind };
      }
      // If the known account is rekeyed, the stored record remains rekeyed and only its own kind
      // changes. The result describes the account as a signer account in either case.
      await store(withReplaced(wallet, withOwnKind(known, kind)));
      return { ...withKind(ownAccount(known), kind), ...kind };
    });
  } catch (cause) {
    // Lets callers recognise a duplicate by its class; other failures get a general message.
    if (cause instanceof AccountExistsError) throw cause;
    throw new Error(`Failed to add remote signer account: ${errorMessage(cause)}`, { cause });
  }
}

/** Converts a standard account whose key is already on a signer phone, and deletes the key on this phone. */
export function convertStandardToRemoteSigner(
  accountId: string,
  signerDeviceId: string,
  signerDeviceName?: string,
): Promise<RemoteSignerAccountRecord> {
  return changeWallet(async (found, store) => {
    const wallet = requireWallet(found);
    const account = wallet.accounts.find(({ id }) => id === accountId);
    if (!account) throw new AccountNotFoundError();
    // This also refuses a rekeyed account, even if its own kind is standard.
    if (account.type !== AccountType.STANDARD) {
      throw new Error(
        `Cannot convert account type ${account.type} to remote signer. Only STANDARD accounts can be converted.`,
      );
    }
    // The fields to keep are listed one by one, so that whatever belongs to a local key, such as
    // `mnemonic` and `hasBackup`, doesn't get into the new record.
    const { id, address, publicKey, label, color, isHidden, createdAt } = account;
    const now = new Date().toISOString();
    const converted: RemoteSignerAccountRecord = {
      id,
      address,
      publicKey,
      label,
      color,
      isHidden,
      createdAt,
      type: AccountType.REMOTE_SIGNER,
      lastUsed: now,
      signerDeviceId,
      signerDeviceName,
      pairedAt: now,
    };
    // The new record and the mark on the key are stored in one write. If the app stops before the
    // key is deleted, the mark remains, and the deletion can be made up for later.
    const changed = withKeyToDelete(withReplaced(wallet, converted), accountId);
    // The record is stored first: if the app is killed in between, no standard account may be without its key
    await store(changed);
    await deleteMarkedKeys(changed);
    return converted;
  });
}
