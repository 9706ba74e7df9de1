/*
 * Adds an address that the wallet follows without having its key. The address is validated before
 * the wallet change begins; inside it, an address that the wallet already has is refused, and the
 * new record is stored and returned.
 */
import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import { AccountExistsError, InvalidAddressError } from '@/services/model/errors';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import type { AddWatchAccountParams } from '@/services/accounts/params';
import { AccountType, type WatchAccountRecord } from '@/services/model/types';
import {
  countAccounts,
  assertAddressIsNew,
  withAccount,
} from '@/services/accounts/record/walletAccounts';
import { changeWallet } from '@/services/accounts/record/walletRecord';

export async function addWatchAccount(params: AddWatchAccountParams): Promise<WatchAccountRecord> {
  const { address, label, notes } = params;
  if (!isValidAddress(address)) throw new InvalidAddressError('Invalid Algorand address');
  try {
    return await changeWallet(async (wallet, store) => {
      assertAddressIsNew(wallet, address);
      // Only watch accounts are counted: with two of them, the default label is 'Watch Account 3',
      // however many other accounts there are.
      const number = countAccounts(wallet, AccountType.WATCH) + 1;
      const account: WatchAccountRecord = {
        ...newAccountFields(address, label || `Watch Account ${number}`),
        type: AccountType.WATCH,
        source: 'manual_import',
        notes,
      };
      await store(withAccount(wallet, account));
      return account;
    });
  } catch (cause) {
    // A duplicate keeps its class so that callers can recognise it, while other errors are wrapped
    // with their cause.
    if (cause instanceof AccountExistsError) throw cause;
    throw new Error(`Failed to add watch account: ${errorMessage(cause)}`, { cause });
  }
}
