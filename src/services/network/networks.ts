import type { ImageSourcePropType } from 'react-native';

import { endpoints } from '@/platform/environment';

export const NetworkId = {
  ZUN_MAINNET: 'zun-mainnet',
  ALGORAND_MAINNET: 'algorand-mainnet',
} as const;
export type NetworkId = (typeof NetworkId)[keyof typeof NetworkId];

/** The lowest fee that a transaction can have, in base units. The same on both networks. */
export const MIN_FEE = 1000n;

/** The networks ask for this fee once when an account goes online, or it gets no rewards. */
export const REWARDS_FEE = 2_000_000n;

export interface NetworkFeatures {
  /** Whether the Lodan API indexes the network's ARC-200 tokens and transfers. */
  lodan: boolean;
  /** Whether accounts can have Ilumo names. */
  ilumo: boolean;
  arc200: boolean;
  arc72: boolean;
  /** Whether USD prices are available. */
  pricing: boolean;
  swap: boolean;
}

export interface NetworkConfig {
  readonly id: NetworkId;
  readonly name: string;
  readonly currency: string;
  readonly currencyName: string;
  /** "#" and six hexadecimal digits. */
  readonly color: string;
  readonly nativeToken: string;
  readonly nativeTokenImage: ImageSourcePropType;
  readonly algodUrl: string;
  readonly indexerUrl: string;
  readonly token: string;
  /** The port of the node (`algodUrl`). */
  readonly port: number;
  readonly indexerPort: number;
  readonly lodanApiUrl?: string;
  readonly blockExplorerUrl: string;
  readonly features: Readonly<NetworkFeatures>;
}

export const NETWORK_CONFIGURATIONS: Readonly<Record<NetworkId, NetworkConfig>> = {
  'zun-mainnet': {
    id: 'zun-mainnet',
    name: 'Zun Network',
    currency: 'ZUN',
    currencyName: 'Zun',
    color: '#8B5CF6',
    nativeToken: 'ZUN',
    nativeTokenImage: require('../../../assets/coins/zun.png'),
    algodUrl: endpoints.zunAlgod,
    indexerUrl: endpoints.zunIndexer,
    token: '',
    port: portOf(endpoints.zunAlgod),
    indexerPort: portOf(endpoints.zunIndexer),
    lodanApiUrl: endpoints.lodan,
    blockExplorerUrl: endpoints.zunExplorer,
    features: { lodan: true, ilumo: true, arc200: true, arc72: true, pricing: true, swap: true },
  },
  'algorand-mainnet': {
    id: 'algorand-mainnet',
    name: 'Algorand',
    currency: 'ALGO',
    currencyName: 'ALGO',
    color: '#059669',
    nativeToken: 'ALGO',
    nativeTokenImage: require('../../../assets/coins/algo.png'),
    algodUrl: endpoints.algorandAlgod,
    indexerUrl: endpoints.algorandIndexer,
    token: '',
    port: portOf(endpoints.algorandAlgod),
    indexerPort: portOf(endpoints.algorandIndexer),
    blockExplorerUrl: endpoints.algorandExplorer,
    features: {
      lodan: false,
      ilumo: false,
      arc200: false,
      arc72: false,
      pricing: true,
      swap: true,
    },
  },
};

export const DEFAULT_NETWORK_ID: NetworkId = NetworkId.ZUN_MAINNET;

/** In the order in which pickers show them. */
export const AVAILABLE_NETWORKS = Object.keys(NETWORK_CONFIGURATIONS) as readonly NetworkId[];

/** Its message is shown to the user unchanged. */
export class NetworkError extends Error {
  override readonly name = 'NetworkError';

  constructor(
    message: string,
    readonly networkId: NetworkId,
    options?: ErrorOptions,
  ) {
    super(message, options);
  }
}

export function getNetworkConfig(networkId: NetworkId): NetworkConfig {
  if (!Object.hasOwn(NETWORK_CONFIGURATIONS, networkId))
    throw new Error(`Network configuration not found for ${networkId}`);
  return NETWORK_CONFIGURATIONS[networkId];
}

export function getNetworkDisplayName(networkId: NetworkId): string {
  return getNetworkConfig(networkId).name;
}

/** For example "Zun Network and Algorand". */
export const joinNetworkNames = (networkIds: readonly NetworkId[]): string =>
  networkIds.map(getNetworkDisplayName).join(' and ');

function portOf(address: string): number {
  const { port, protocol } = new URL(address);
  return Number(port) || (protocol === 'https:' ? 443 : 80);
}

/** For example "Zun" for "Zun Network". */
export const shortNetworkName = (networkId: NetworkId): string =>
  getNetworkConfig(networkId)
    .name.replace(/ (Network|Mainnet|Testnet)/g, '')
    .trim();
