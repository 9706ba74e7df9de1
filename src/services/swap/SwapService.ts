/*
 * Chooses the swap provider for a network and tells whether there is one. Callers can pass a
 * network id or leave it out, and should ask `isSwapAvailable` first, as `getProvider` throws for
 * other networks.
 */
import { swapProviders } from '@/platform/environment';
import { NetworkService } from '@/services/network/NetworkService';
import { NetworkId } from '@/services/network/networks';
import { DeflexSwapService } from './DeflexSwapService';
import { SnowballSwapAdapter } from './SnowballSwapAdapter';
import { SwapServiceError, type SwapProvider, type SwapProviderInfo } from './types';

/**
 * Used as a default parameter, so it is evaluated at each call and follows a change of the
 * network.
 */
const activeNetwork = (): string => NetworkService.getInstance().getCurrentNetworkId();

/** Each network has one swap provider. The default is the active network. */
export class SwapService {
  private static snowball?: SnowballSwapAdapter;

  static getProvider(networkId = activeNetwork()): SwapProvider {
    if (networkId === NetworkId.ZUN_MAINNET) return (this.snowball ??= new SnowballSwapAdapter());
    if (networkId === NetworkId.ALGORAND_MAINNET) return DeflexSwapService.getInstance();
    throw new SwapServiceError(`Swap not supported on network: ${networkId}`);
  }

  /**
   * Must accept the same networks as `getProvider`, or callers would be offered a swap that
   * throws.
   */
  static isSwapAvailable(networkId = activeNetwork()): boolean {
    return networkId === NetworkId.ZUN_MAINNET || networkId === NetworkId.ALGORAND_MAINNET;
  }

  /**
   * Doesn't throw for an unsupported network, but returns the details of SnowballSwap.
   */
  static getProviderInfo(networkId = activeNetwork()): SwapProviderInfo {
    return networkId === NetworkId.ALGORAND_MAINNET
      ? { name: 'Deflex', url: swapProviders.deflexWebsite, provider: 'deflex' }
      : { name: 'SnowballSwap', url: swapProviders.snowballWebsite, provider: 'snowball' };
  }
}
