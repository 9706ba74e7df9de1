import { transactionHooks } from '@/services/transactions/transactionHooks';
import { useWalletStore } from '@/stores/walletStore';
import { setLocaleSource } from '@/utils/numbers/formatting';

/** Gives services and formatters access to the wallet store, which they must not import. */
export function connectWalletStore(): void {
  setLocaleSource(() => useWalletStore.getState().wallet?.settings.numberLocale);
  transactionHooks.reloadBalances = reloadBalancesAt;
}

/** Reloads the balances of those addresses that are accounts of the wallet. */
function reloadBalancesAt(addresses: string[]): void {
  const { wallet, loadMultiNetworkBalance } = useWalletStore.getState();
  for (const { id, address } of wallet?.accounts ?? []) {
    if (addresses.includes(address)) void loadMultiNetworkBalance(id, true);
  }
}
