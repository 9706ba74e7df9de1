import { errorMessage } from '@/utils/errors/errorMessage';
import { findKeyHolder, type KeyHolder } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';

/** Who signs for an account on one network. */
export type Signer = {
  /** Set while the account is rekeyed there. */
  authAddress?: string;
  /** Why the network gave no answer. The rest is then what was last known: enough to show, not to sign with. */
  failure?: Error;
} & (
  | { place: 'phone' | 'ledger' | 'remote'; holder: KeyHolder; refusal?: undefined }
  /** The refusal is for people, and is shown before they are asked to authorise anything. */
  | { place: 'nobody'; holder?: undefined; refusal: string }
);

const places = {
  [AccountType.STANDARD]: 'phone',
  [AccountType.LEDGER]: 'ledger',
  [AccountType.REMOTE_SIGNER]: 'remote',
} as const;

/**
 * The one answer to "who can sign for this account here". A record's own type can't give it: that follows
 * the active network, and an address can be rekeyed on one network and not on the other.
 *
 * Never fails. When the network can't be asked, the record tells what was last known.
 */
export async function findSigner(address: string, networkId?: NetworkId): Promise<Signer> {
  try {
    const wallet = await readWallet();
    const account = accountAt(wallet, address);
    if (!wallet || !account) return nobody('This account is not in the wallet.');

    const network = NetworkService.getInstance(networkId).getCurrentNetworkId();
    const name = getNetworkDisplayName(network);
    const answer = await readAuthAddress(address, network).then(
      (authAddress) => ({ authAddress, failure: undefined }),
      (failure: Error) => ({ authAddress: lastKnownAuthAddress(account), failure }),
    );
    const { authAddress, failure } = answer;
    const holder = findKeyHolder(wallet, authAddress ?? address);
    if (holder && (await hasItsKey(holder)))
      return { ...answer, place: places[holder.type], holder };

    if (holder) return nobody(keyIsMissing(holder), answer);
    if (!authAddress) return nobody('Watch accounts cannot sign transactions', answer);
    return nobody(
      failure
        ? `${name} does not answer, so the wallet cannot tell who signs for this account.`
        : `On ${name} this account is rekeyed to ${formatAddress(authAddress)}, whose key is not in this wallet.`,
      answer,
    );
  } catch (error) {
    console.error('Failed to get signing info:', error);
    return nobody(`The wallet cannot tell who signs for this account: ${errorMessage(error)}`);
  }
}

/** A record can outlive its key: a phone restored from a system backup has the one without the other. */
export async function hasItsKey(holder: KeyHolder): Promise<boolean> {
  if (holder.type !== AccountType.STANDARD) return true;
  return Boolean((await AccountSecureStorage.readSecret(holder.id))?.encryptedPrivateKey);
}

export const keyIsMissing = (holder: KeyHolder) =>
  `The key of ${accountName(holder)} is missing on this phone. Import its recovery phrase again.`;

/** The address that signs for another one on a network; nothing when the address signs for itself. */
export async function readAuthAddress(
  address: string,
  networkId?: NetworkId,
): Promise<string | undefined> {
  const info = await NetworkService.getInstance(networkId).getAccountRekeyInfo(address, true);
  return info.isRekeyed ? info.authAddress : undefined;
}

export const lastKnownAuthAddress = (account: AccountRecord) =>
  account.type === AccountType.REKEYED ? account.authAddress : undefined;

const nobody = (refusal: string, answer?: Pick<Signer, 'authAddress' | 'failure'>): Signer => ({
  ...answer,
  place: 'nobody',
  refusal,
});
