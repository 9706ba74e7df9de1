import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import { NetworkService } from '@/services/network/NetworkService';
import {
  AVAILABLE_NETWORKS,
  getNetworkConfig,
  getNetworkDisplayName,
  NetworkId,
} from '@/services/network/networks';
import { findAccountByAddress } from '@/services/accounts/accountList';
import { type IndexerAccount, pagesOfAuthAccounts } from './authAccountPages';
import type {
  AuthAccountDiscoveryRequest,
  AuthAccountDiscoveryResult,
  AuthAccountSearchFailure,
  DiscoveredAuthAccount,
} from './discoveredAccounts';
import { InvalidAddressError } from '@/services/model/errors';

/** The accounts found, and why searches ended early. */
interface SearchResult {
  accounts: DiscoveredAuthAccount[];
  failures: AuthAccountSearchFailure[];
}

/** Finds accounts that are rekeyed to Ledger accounts. */
export class AuthAccountDiscoveryService {
  private static instance?: AuthAccountDiscoveryService;

  static getInstance(): AuthAccountDiscoveryService {
    return (this.instance ??= new AuthAccountDiscoveryService());
  }

  /** Rejects only if the request is invalid. Failed searches are listed in the result. */
  async discoverAuthAccounts({
    ledgerAddresses,
    networks = AVAILABLE_NETWORKS,
    includeExisting = true,
  }: AuthAccountDiscoveryRequest): Promise<AuthAccountDiscoveryResult> {
    if (ledgerAddresses.length === 0) throw new Error('At least one Ledger address is required');
    const invalid = ledgerAddresses.find((address) => !isValidAddress(address));
    if (invalid !== undefined)
      throw new InvalidAddressError(`Invalid Algorand address: ${invalid}`);

    const searches = await Promise.all(
      networks.map((networkId) =>
        this.searchNetworkForAuthAccounts(networkId, ledgerAddresses, includeExisting).catch(
          (error): SearchResult => ({
            accounts: [],
            failures: ledgerAddresses.map((address) => describeFailure(networkId, address, error)),
          }),
        ),
      ),
    );
    const { accounts, failures } = mergeResults(searches);
    const foundOn = (id: NetworkId) => accounts.filter(({ networkId }) => networkId === id);
    return {
      authAccounts: accounts,
      ledgerAddresses,
      searchedNetworks: networks,
      totalFound: accounts.length,
      zunAccounts: foundOn(NetworkId.ZUN_MAINNET),
      algorandAccounts: foundOn(NetworkId.ALGORAND_MAINNET),
      ...(failures.length > 0 && { errors: failures }),
    };
  }

  async searchNetworkForAuthAccounts(
    networkId: NetworkId,
    ledgerAddresses: string[],
    includeExisting: boolean,
  ): Promise<SearchResult> {
    const networkName = getNetworkDisplayName(networkId);
    const searches = ledgerAddresses.map(async (address): Promise<SearchResult> => {
      const report = (error: unknown) => {
        const text = `Failed to search for auth accounts with address ${address} on ${networkName}:`;
        console.error(text, error);
        return [describeFailure(networkId, address, error)];
      };
      try {
        const found = await this.searchIndexerForAuthAccounts(address, networkId, networkName);
        return {
          accounts: await compareWithWallet(found.accounts, includeExisting),
          failures: found.failure ? report(found.failure) : [],
        };
      } catch (error) {
        return { accounts: [], failures: report(error) };
      }
    });
    return mergeResults(await Promise.all(searches));
  }

  /** Never rejects. The search ends at the first page that can't be read. */
  async searchIndexerForAuthAccounts(
    ledgerAddress: string,
    networkId: NetworkId,
    networkName: string,
  ): Promise<{ accounts: DiscoveredAuthAccount[]; failure?: unknown }> {
    const accounts: DiscoveredAuthAccount[] = [];
    try {
      for await (const rows of pagesOfAuthAccounts(getNetworkConfig(networkId), ledgerAddress)) {
        for (const row of rows) {
          const account = await this.parseIndexerAccount(
            row,
            ledgerAddress,
            networkId,
            networkName,
          );
          if (account) accounts.push(account);
        }
      }
      return { accounts };
    } catch (failure) {
      return { accounts, failure };
    }
  }

  /** Returns undefined if the row contains no valid account. */
  async parseIndexerAccount(
    row: IndexerAccount,
    authAddress: string,
    networkId: NetworkId,
    networkName: string,
  ): Promise<DiscoveredAuthAccount | undefined> {
    try {
      const { address } = row;
      if (!address || !isValidAddress(address)) return undefined;
      const first = await NetworkService.getInstance(networkId).getFirstTransaction(address);
      return {
        address,
        authAddress,
        networkId,
        networkName,
        balance: BigInt(row.amount ?? 0),
        minBalance: BigInt(row['min-balance'] ?? 0),
        assetCount: row['total-assets-opted-in'] ?? 0,
        firstSeen: first?.timestamp,
        existsInWallet: false,
      };
    } catch (error) {
      console.error('Failed to parse indexer account:', error);
      return undefined;
    }
  }
}

async function compareWithWallet(
  accounts: DiscoveredAuthAccount[],
  includeExisting: boolean,
): Promise<DiscoveredAuthAccount[]> {
  const compared: DiscoveredAuthAccount[] = [];
  for (const account of accounts) {
    const known = await findAccountByAddress(account.address);
    if (!known) compared.push(account);
    else if (includeExisting)
      compared.push({ ...account, existsInWallet: true, accountId: known.id });
  }
  return compared;
}

const mergeResults = (searches: SearchResult[]): SearchResult => ({
  accounts: searches.flatMap(({ accounts }) => accounts),
  failures: searches.flatMap(({ failures }) => failures),
});

const describeFailure = (
  networkId: NetworkId,
  ledgerAddress: string,
  error: unknown,
): AuthAccountSearchFailure => ({
  networkId,
  ledgerAddress,
  error: errorMessage(error),
  code: 'NETWORK_SEARCH_FAILED',
});

export const authAccountDiscoveryService = AuthAccountDiscoveryService.getInstance();
