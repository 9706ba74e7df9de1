import type { NetworkId } from '@/services/network/networks';

export interface AuthAccountDiscoveryRequest {
  /** Must not be empty. */
  ledgerAddresses: string[];
  /** All networks by default. */
  networks?: readonly NetworkId[];
  /** Whether the result contains accounts that are already in the wallet. True by default. */
  includeExisting?: boolean;
}

/** An account that is rekeyed to one of the Ledger addresses on a network. */
export interface DiscoveredAuthAccount {
  address: string;
  /** The Ledger address that was searched for. */
  authAddress: string;
  networkId: NetworkId;
  networkName: string;
  /** In base units of the network's coin. */
  balance: bigint;
  minBalance: bigint;
  assetCount: number;
  /** The time of the account's first transaction, in milliseconds since the epoch. */
  firstSeen?: number;
  existsInWallet: boolean;
  /** The id of the account in the wallet. */
  accountId?: string;
}

/** A search that ended early. The accounts found before that are still in the result. */
export interface AuthAccountSearchFailure {
  networkId: NetworkId;
  ledgerAddress: string;
  /** A message for the user. */
  error: string;
  code: 'NETWORK_SEARCH_FAILED';
}

export interface AuthAccountDiscoveryResult {
  /** Ordered by the request's networks, and for each network by the request's addresses. */
  authAccounts: DiscoveredAuthAccount[];
  ledgerAddresses: string[];
  searchedNetworks: readonly NetworkId[];
  totalFound: number;
  zunAccounts: DiscoveredAuthAccount[];
  algorandAccounts: DiscoveredAuthAccount[];
  /** Missing if all searches were complete. */
  errors?: AuthAccountSearchFailure[];
}
