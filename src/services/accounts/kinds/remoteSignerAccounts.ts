import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import {
  AccountExistsError,
  AccountNotFoundError,
  InvalidAddressError,
} from '@/services/model/errors';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import type { AddRemoteSignerAccountParams } from '@/services/accounts/params';
import { ownAccount, withKind, withOwnKind } from '@/services/model/ownAccount';
import { AccountType, type RemoteSignerAccountRecord } from '@/services/model/types';
import {
  accountAt,
  countAccounts,
  existing,
  givingUpKey,
  refuseSigned,
  withAccount,
  withReplaced,
} from '@/services/accounts/record/walletAccounts';
import { changeWallet, deleteGivenUpKeys } from '@/services/accounts/record/walletRecord';

export async function addRemoteSignerAccount(
  params: AddRemoteSignerAccountParams,
): Promise<RemoteSignerAccountRecord> {
  const { address, signerDeviceId, signerDeviceName, label, color } = params;
  if (!isValidAddress(address)) throw new InvalidAddressError('Invalid Algorand address');
  try {
    return await changeWallet(async (wallet, store) => {
      const known = accountAt(wallet, address);
      refuseSigned(known);
      const number = countAccounts(wallet, AccountType.REMOTE_SIGNER) + 1;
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
      await store(withReplaced(wallet, withOwnKind(known, kind)));
      return { ...withKind(ownAccount(known), kind), ...kind };
    });
  } catch (cause) {
    if (cause instanceof AccountExistsError) throw cause;
    throw new Error(`Failed to add remote signer account: ${errorMessage(cause)}`, { cause });
  }
}

/** Hands a standard account over to a signer phone, which has its key already: here the key is deleted. */
export function convertStandardToRemoteSigner(
  accountId: string,
  signerDeviceId: string,
  signerDeviceName?: string,
): Promise<RemoteSignerAccountRecord> {
  return changeWallet(async (found, store) => {
    const wallet = existing(found);
    const account = wallet.accounts.find(({ id }) => id === accountId);
    if (!account) throw new AccountNotFoundError();
    if (account.type !== AccountType.STANDARD) {
      throw new Error(
        `Cannot convert account type ${account.type} to remote signer. Only STANDARD accounts can be converted.`,
      );
    }
    const { id, address, publicKey, label, color, isHidden, createdAt } = account;
    const now = new Date().toISOString();
    const converted: RemoteSignerAccountRecord = {
      ...{ id, address, publicKey, label, color, isHidden, createdAt },
      type: AccountType.REMOTE_SIGNER,
      lastUsed: now,
      signerDeviceId,
      signerDeviceName,
      pairedAt: now,
    };
    const changed = givingUpKey(withReplaced(wallet, converted), accountId);
    // The record goes first: the other way round, an app that ends in between shows an account without key
    await store(changed);
    await deleteGivenUpKeys(changed);
    return converted;
  });
}
