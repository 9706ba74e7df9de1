import { describeMessageLoss } from '@/services/messaging/storage/messageStorage';
import type { AccountRecord } from '@/services/model/types';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { accountStateOf } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';

/** Describes what is lost with an account, for the confirmation before it is deleted. Sends requests to the networks. */
export async function describeDeletion(account: AccountRecord): Promise<string> {
  const { describeKeyLoss } = await import('@/services/keyLoss/describeKeyLoss');
  const isOffline = useRemoteSignerStore.getState().appMode === 'signer';
  const { control } = accountStateOf(useWalletStore.getState(), account.id);
  const losses = await Promise.all([
    describeKeyLoss(account, isOffline ? [] : AVAILABLE_NETWORKS, control),
    describeMessageLoss(account.address),
  ]);
  return losses.join('');
}
