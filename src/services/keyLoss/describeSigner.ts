import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import type { WalletRecord } from '@/services/model/types';
import { accountName, nameWithAddress } from '@/services/network/names/accountName';
import {
  AVAILABLE_NETWORKS,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { readSigningKeysOn } from '@/services/transactions/check/signingKeys';
import { unlessSlow } from '@/utils/async/unlessSlow';

/** The address whose key signs for an account now. Undefined if the network doesn't answer. */
async function readSigner(address: string, networkId: NetworkId): Promise<string | undefined> {
  const { current, next } = await readSigningKeysOn(networkId, address);
  return next.find(({ isConfirmed }) => isConfirmed)?.address ?? current;
}

const nameOf = (wallet: WalletRecord | null, address: string) =>
  nameWithAddress(accountAt(wallet, address) ?? { address });

/** Says whose key signs for an account now. Undefined if the network doesn't answer. */
export async function describeSigner(
  address: string,
  networkId: NetworkId,
): Promise<string | undefined> {
  const [signer, wallet] = await Promise.all([
    readSigner(address, networkId),
    readWallet().catch(() => null),
  ]);
  if (!signer) return undefined;
  const account = accountName(accountAt(wallet, address) ?? { address });
  return `On ${getNetworkDisplayName(networkId)}, the key of ${nameOf(wallet, signer)} signs for ${account} now.`;
}

/**
 * For an account that gets another key on one network: says whose key still signs for it on the others, as the old one may be
 * stolen. Leaves out where the new key signs too, and where the account has no coins. Never rejects.
 */
export async function describeSignersElsewhere(
  address: string,
  networkId: NetworkId,
  newSigner: string,
): Promise<string[]> {
  const wallet = await readWallet().catch(() => null);
  const found = await Promise.all(
    AVAILABLE_NETWORKS.filter((id) => id !== networkId).map(async (id) => {
      const name = getNetworkDisplayName(id);
      const signer = await readSigner(address, id).catch(() => undefined);
      if (!signer)
        return `${name} did not answer. There, another key may still sign for this account.`;
      if (signer === newSigner) return [];
      const coins = await unlessSlow(NetworkService.getInstance(id).getCoinAmount(address));
      if (coins === 0n) return [];
      return `On ${name}, the key of ${nameOf(wallet, signer)} still signs for this account.`;
    }),
  );
  return found.flat();
}
