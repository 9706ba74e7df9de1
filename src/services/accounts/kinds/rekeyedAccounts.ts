/*
 * Adds accounts for which another address, the auth address, signs. Both exported functions check
 * the addresses first, then use `changeWallet` to make sure the account is new, find out whether
 * the wallet has the auth account, and store the record through `withRekeyed`. `importAuthAccount`
 * takes the auth address as given, while `detectRekeyedAccount` compares it with the network
 * beforehand. Neither stores a key.
 */
import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import { NetworkService } from '@/services/network/NetworkService';
import { AccountError, InvalidAddressError, RekeyVerificationError } from '@/services/model/errors';
import { newAccountFields } from '@/services/accounts/record/newRecords';
import { watchKind } from '@/services/model/ownAccount';
import type {
  DetectRekeyedAccountParams,
  ImportAuthAccountParams,
} from '@/services/accounts/params';
import { AccountType, type RekeyedAccountRecord, type WalletRecord } from '@/services/model/types';
import {
  accountAt,
  assertAddressIsNew,
  withAccount,
} from '@/services/accounts/record/walletAccounts';
import { changeWallet } from '@/services/accounts/record/walletRecord';

/** Adds an account that `AuthAccountDiscoveryService` has found. */
export async function importAuthAccount({
  authAccount: { address, authAddress, networkName, firstSeen },
  label,
  color,
}: ImportAuthAccountParams): Promise<RekeyedAccountRecord> {
  try {
    if (!isValidAddress(address)) {
      throw new InvalidAddressError(`Invalid account address: ${address}`);
    }
    if (!isValidAddress(authAddress)) {
      throw new InvalidAddressError(`Invalid auth address: ${authAddress}`);
    }
    return await changeWallet(async (wallet, store) => {
      // Checked inside `changeWallet`, against the same wallet that the new record is added to.
      assertAddressIsNew(wallet, address, `Account ${address} already exists in wallet`);
      // A missing auth account is no error: the account is added with `canSign: false` and a
      // warning.
      const canSign = accountAt(wallet, authAddress) !== undefined;
      if (!canSign) {
        console.warn(`Auth account ${authAddress} not found in wallet. Import as watch-only.`);
      }
      // `firstSeen` is in milliseconds: 1_700_000_000_000 becomes '2023-11-14T22:13:20.000Z', and
      // a missing value leaves `rekeyedAt` undefined. `ownKind` records that, apart from the
      // rekeying, the wallet can only watch this address.
      const account: RekeyedAccountRecord = {
        ...newAccountFields(address, label || `Auth Account (${networkName})`, color),
        type: AccountType.REKEYED,
        authAddress,
        originalOwner: false,
        canSign,
        rekeyedAt: firstSeen ? new Date(firstSeen).toISOString() : undefined,
        ownKind: watchKind,
      };
      await store(withRekeyed(wallet, account));
      return account;
    });
  } catch (error) {
    console.error('Failed to import auth account:', error);
    // The same error is passed on after logging, so callers can still tell its class.
    throw error;
  }
}

/** Adds an account after checking its auth address on the active network. */
export async function detectRekeyedAccount(
  params: DetectRekeyedAccountParams,
): Promise<RekeyedAccountRecord> {
  const { originalAddress, authAddress, canSign, label, rekeyedFrom } = params;
  for (const address of [originalAddress, authAddress]) {
    if (!isValidAddress(address)) throw new InvalidAddressError();
  }
  try {
    const network = NetworkService.getInstance();
    const info = await network.getAccountRekeyInfo(originalAddress, true);
    // Also rejects an account that isn't rekeyed, as its information has no auth address to match.
    // This happens before the wallet change begins, so a failed check writes nothing.
    if (info.authAddress !== authAddress) throw new RekeyVerificationError();
    return await changeWallet(async (wallet, store) => {
      assertAddressIsNew(wallet, originalAddress);
      // An explicit `canSign`, even false, takes precedence; only without one does the wallet
      // lookup decide.
      const account: RekeyedAccountRecord = {
        ...newAccountFields(originalAddress, label || 'Rekeyed Account'),
        type: AccountType.REKEYED,
        authAddress,
        originalOwner: false,
        canSign: canSign ?? accountAt(wallet, authAddress) !== undefined,
        rekeyedFrom,
        ownKind: watchKind,
      };
      await store(withRekeyed(wallet, account));
      return account;
    });
  } catch (cause) {
    // Errors of the account model keep their class for the caller. Others are wrapped, with the
    // original in `cause`.
    if (cause instanceof AccountError) throw cause;
    throw new Error(`Failed to detect rekeyed account: ${errorMessage(cause)}`, { cause });
  }
}

/** A rekeyed account can't be the first one, as another account of the wallet has to sign for it. */
function withRekeyed(wallet: WalletRecord | null, account: RekeyedAccountRecord): WalletRecord {
  // Callers evaluate this before `store` runs, so nothing is written when there is no wallet.
  if (!wallet) throw new Error('Cannot create wallet with this account type');
  return withAccount(wallet, account);
}
