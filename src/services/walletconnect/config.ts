import { endpoints } from '@/platform/environment';
import { chainIdOf } from '@/services/network/genesisHashes';
import { NetworkId } from '@/services/network/networks';
import type { PeerMetadata } from './types';

const chainData = (networkId: NetworkId, name: string) => ({
  chainId: chainIdOf(networkId),
  name,
  networkId,
});

export const ZUN_CHAIN_DATA = chainData(NetworkId.ZUN_MAINNET, 'Zun Network');
export const ALGORAND_MAINNET_CHAIN_DATA = chainData(
  NetworkId.ALGORAND_MAINNET,
  'Algorand Mainnet',
);

export const WALLET_METADATA: PeerMetadata = {
  name: 'Zun Wallet',
  description: 'Mobile wallet for Zun Network and Algorand ecosystem',
  url: endpoints.website,
  icons: [192, 512].map((size) => `${endpoints.website}/android-chrome-${size}x${size}.png`),
};

/** The only supported method. The others are listed in the namespaces because some dApps require them. */
export const SIGN_METHOD = 'algo_signTxn';

export const DEFAULT_NAMESPACES = {
  algorand: {
    methods: ['algo_accounts', SIGN_METHOD, 'algo_signAndPostTxn', 'algo_signData'],
    events: ['accountsChanged', 'chainChanged'],
    chains: [ZUN_CHAIN_DATA.chainId, ALGORAND_MAINNET_CHAIN_DATA.chainId],
  },
};

export const NO_PROPOSAL =
  'No pending session request. It may have expired: reject it here, then connect again in the dApp.';

/** In both versions, all error responses have this code. Only the messages differ. */
export const USER_REJECTED = { code: 5001, message: 'User rejected the request' };
