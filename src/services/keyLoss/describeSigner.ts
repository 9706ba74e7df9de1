import { accountAt } from '@/services/accounts/record/walletAccounts';
import { readWallet } from '@/services/accounts/record/walletRecord';
import { accountName, nameWithAddress } from '@/services/network/names/accountName';
import { getNetworkDisplayName, type NetworkId } from '@/services/network/networks';
import { readSigningKeysOn } from '@/services/transactions/check/signingKeys';

/** Says whose key signs for an account now. Undefined if the network doesn't answer. */
export async function describeSigner(
  address: string,
  networkId: NetworkId,
): Promise<string | undefined> {
  const [{ current, next }, wallet] = await Promise.all([
    readSigningKeysOn(networkId, address),
    readWallet().catch(() => null),
  ]);
  const signer = next.find(({ isConfirmed }) => isConfirmed)?.address ?? current;
  if (!signer) return undefined;
  const holder = nameWithAddress(accountAt(wallet, signer) ?? { address: signer });
  const account = accountName(accountAt(wallet, address) ?? { address });
  return `On ${getNetworkDisplayName(networkId)}, the key of ${holder} signs for ${account} now.`;
}
