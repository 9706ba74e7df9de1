import { TokenMappingService } from '@/services/network/tokens/tokenMapping';
import { accountStateOf } from '@/stores/wallet/accountState';
import { useWalletStore } from '@/stores/walletStore';

/** Whether the active account has an asset of this name or symbol, or the wallet knows it otherwise. */
export function isAssetName(text: string): boolean {
  const state = useWalletStore.getState();
  const { multiNetworkBalance } = accountStateOf(state, state.wallet?.activeAccountId);
  const mappings = TokenMappingService.getInstance().getCachedMappings();
  return (
    !!multiNetworkBalance?.assets.some(({ name, symbol }) => [name, symbol].includes(text)) ||
    mappings.some(({ name, tokens }) =>
      [name, ...tokens.map(({ symbol }) => symbol)].includes(text),
    )
  );
}
