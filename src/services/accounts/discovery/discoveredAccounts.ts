import type { NetworkId } from '@/services/network/networks';

export interface AuthAccountDiscoveryRequest {
  /** At least one. */
  ledgerAddresses: string[];
  /** All when absent. */
  networks?: readonly NetworkId[];
  /** Keeps accounts that the wallet has already, and marks them. True when absent. */
  includeExisting?: boolean;
}

/** An account whose transactions one of the Ledger addresses signs, as one network knows it. */
export interface DiscoveredAuthAccount {
  address: string;
  /** The Ledger address that was searched for. */
  authAddress: string;
  networkId: NetworkId;
  networkName: string;
  /** Base units of the network's coin. */
  balance: bigint;
  minBalance: bigint;
  assetCount: number;
  /** Milliseconds since the epoch: the account's first transaction. */
  firstSeen?: number;
  existsInWallet: boolean;
  /** Of the account in the wallet. */
  accountId?: string;
}

/** A search that did not come to its end. What it had found until then counts all the same. */
export interface AuthAccountSearchFailure {
  networkId: NetworkId;
  ledgerAddress: string;
  /** For people. */
  error: string;
  code: 'NETWORK_SEARCH_FAILED';
}

export interface AuthAccountDiscoveryResult {
  /** In the order of the request's networks, and for each in the order of its addresses. */
  authAccounts: DiscoveredAuthAccount[];
  ledgerAddresses: string[];
  searchedNetworks: readonly NetworkId[];
  totalFound: number;
  zunAccounts: DiscoveredAuthAccount[];
  algorandAccounts: DiscoveredAuthAccount[];
  /** Absent when every search was complete. */
  errors?: AuthAccountSearchFailure[];
}
