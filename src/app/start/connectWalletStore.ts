import { transactionHooks } from '@/services/transactions/send/transactionHooks';
import { useWalletStore } from '@/stores/walletStore';
import { setLocaleSource } from '@/utils/numbers/formatting';

/** What services and formatters ask of the wallet store. */
export function connectWalletStore(): void {
  setLocaleSource(() => useWalletStore.getState().wallet?.settings.numberLocale);
  transactionHooks.reloadBalances = reloadBalancesAt;
}

/** Of the wallet's own accounts among the addresses. */
function reloadBalancesAt(addresses: string[]): void {
  const { wallet, loadMultiNetworkBalance } = useWalletStore.getState();
  for (const { id, address } of wallet?.accounts ?? []) {
    if (addresses.includes(address)) void loadMultiNetworkBalance(id, true);
  }
}
