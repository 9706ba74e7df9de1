import { toError } from '@/utils/errors/errorCauses';
import { errorMessage } from '@/utils/errors/errorMessage';
import { findKeyHolder, type KeyHolder, ownAccount } from '@/services/model/ownAccount';
import { AccountType, type AccountRecord } from '@/services/model/types';
import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { accountName } from '@/services/network/names/accountName';
import { formatAddress } from '@/services/network/names/addressDisplay';
import {
  AVAILABLE_NETWORKS,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';

/** Who signs for an account on one network. */
export type Signer = {
  /** Set if the account is rekeyed there. */
  authAddress?: string;
  /**
   * Set if the network or this phone's storage didn't respond. The other fields are then the last known state: don't sign
   * with them.
   */
  failure?: Error;
} & (
  | {
      keyLocation: 'phone' | 'ledger' | 'remote';
      keyHolder: KeyHolder;
      cannotSignReason?: undefined;
    }
  /** The reason is shown to the user before any authorisation is requested. */
  | { keyLocation: 'none'; keyHolder?: undefined; cannotSignReason: string }
);

const keyLocations = {
  [AccountType.STANDARD]: 'phone',
  [AccountType.LEDGER]: 'ledger',
  [AccountType.REMOTE_SIGNER]: 'remote',
} as const;

/**
 * Finds out who can sign for an account on a network. Don't use the type of its record for that: it describes the
 * active network, and an account can be rekeyed on one network only.
 *
 * Never rejects. If the network doesn't respond, the last known auth address is used.
 */
export async function findSigner(address: string, networkId?: NetworkId): Promise<Signer> {
  try {
    const wallet = await readWallet();
    const account = accountAt(wallet, address);
    if (!wallet || !account) return noSigner('This account is not in the wallet.');

    const network = NetworkService.getInstance(networkId).getCurrentNetworkId();
    const name = getNetworkDisplayName(network);
    const answer = await readAuthAddress(address, network).then(
      (authAddress) => ({ authAddress, failure: undefined }),
      (failure: Error) => ({ authAddress: lastKnownAuthAddress(account), failure }),
    );
    const { authAddress, failure } = answer;
    const keyHolder = findKeyHolder(wallet, authAddress ?? address);
    if (keyHolder && (await isKeyAvailable(keyHolder)))
      return { ...answer, keyLocation: keyLocations[keyHolder.type], keyHolder };

    if (keyHolder) return noSigner(missingKeyMessage(keyHolder), answer);
    if (!authAddress) return noSigner('Watch accounts cannot sign transactions.', answer);
    return noSigner(
      failure
        ? `${name} does not answer, so the wallet cannot tell who signs for this account.`
        : `On ${name} this account is rekeyed to ${formatAddress(authAddress)}, whose key is not in this wallet.`,
      answer,
    );
  } catch (error) {
    console.error('Failed to get signing info:', error);
    const reason = `The wallet cannot tell who signs for this account: ${errorMessage(error)}`;
    return noSigner(reason, { failure: toError(error) });
  }
}

/** An account's type on the signer's network. The type of its record only describes the current network. */
export const accountTypeWith = ({ authAddress }: Signer, account: AccountRecord): AccountType =>
  authAddress ? AccountType.REKEYED : ownAccount(account).type;

/** Who signs for an account on each of the networks. The default is all of them. */
export const findSigners = (
  address: string,
  networkIds: readonly NetworkId[] = AVAILABLE_NETWORKS,
): Promise<Signer[]> => Promise.all(networkIds.map((id) => findSigner(address, id)));

/**
 * Whether this wallet signs for an account on a network. If it doesn't, a key that isn't in the wallet controls the
 * account there: it is "lost", or "unused" if it has no coins and was only added because this wallet signs elsewhere.
 */
export type Control = 'signs' | 'lost' | 'unused';

/** Networks that don't respond are missing in the result. Never rejects. */
export async function findControl(
  account: AccountRecord,
): Promise<Partial<Record<NetworkId, Control>>> {
  const signers = await findSigners(account.address);
  const isSignedElsewhere =
    ownAccount(account).type === AccountType.WATCH && signers.some(({ keyHolder }) => keyHolder);
  const read = async (id: NetworkId, { keyHolder, authAddress, failure }: Signer) => {
    if (failure) return undefined;
    if (keyHolder) return 'signs';
    if (!isSignedElsewhere || authAddress) return 'lost';
    const coins = await NetworkService.getInstance(id).getCoinAmount(account.address);
    return coins > 0n ? 'lost' : 'unused';
  };
  const found = await Promise.all(
    AVAILABLE_NETWORKS.map(async (id, i) => {
      const control = await read(id, signers[i]!).catch(() => undefined);
      return control ? [[id, control]] : [];
    }),
  );
  return Object.fromEntries(found.flat());
}

/** A key can be missing on this phone: a phone's system backup contains the accounts, but not their keys. */
export async function isKeyAvailable(keyHolder: KeyHolder): Promise<boolean> {
  return keyHolder.type !== AccountType.STANDARD || AccountSecureStorage.hasKey(keyHolder.id);
}

export const missingKeyMessage = (keyHolder: KeyHolder) =>
  `The key of ${accountName(keyHolder)} is missing on this phone. Import its recovery phrase again.`;

/** Says that an account's own key is missing on this phone. Undefined also while that can't be found out. */
export async function describeMissingKey(account: AccountRecord): Promise<string | undefined> {
  const own = ownAccount(account);
  if (own.type === AccountType.WATCH || (await isKeyAvailable(own).catch(() => true)))
    return undefined;
  return missingKeyMessage(own);
}

/** The address that signs for a rekeyed account; undefined if the account isn't rekeyed on this network. */
export async function readAuthAddress(
  address: string,
  networkId?: NetworkId,
): Promise<string | undefined> {
  const info = await NetworkService.getInstance(networkId).getAccountRekeyInfo(address, true);
  return info.isRekeyed ? info.authAddress : undefined;
}

export const lastKnownAuthAddress = (account: AccountRecord) =>
  account.type === AccountType.REKEYED ? account.authAddress : undefined;

/** The account whose key signs for `account`, according to its record. */
export const lastKnownKeyHolder = (account: AccountRecord, accounts: readonly AccountRecord[]) =>
  findKeyHolder({ accounts }, lastKnownAuthAddress(account) ?? account.address);

const noSigner = (
  cannotSignReason: string,
  answer?: Pick<Signer, 'authAddress' | 'failure'>,
): Signer => ({
  ...answer,
  keyLocation: 'none',
  cannotSignReason,
});
