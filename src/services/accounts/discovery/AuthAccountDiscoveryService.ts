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

/** What was found before a search ended, and why it ended early if it did. */
interface Found {
  accounts: DiscoveredAuthAccount[];
  failures: AuthAccountSearchFailure[];
}

/** Finds the accounts that were rekeyed to Ledger accounts. */
export class AuthAccountDiscoveryService {
  private static instance?: AuthAccountDiscoveryService;

  static getInstance(): AuthAccountDiscoveryService {
    return (this.instance ??= new AuthAccountDiscoveryService());
  }

  /** Fails only when the request itself is wrong: searches that fail are listed in the result. */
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
          (error): Found => ({
            accounts: [],
            failures: ledgerAddresses.map((address) => describeFailure(networkId, address, error)),
          }),
        ),
      ),
    );
    const { accounts, failures } = join(searches);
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
  ): Promise<Found> {
    const networkName = getNetworkDisplayName(networkId);
    const searches = ledgerAddresses.map(async (address): Promise<Found> => {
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
    return join(await Promise.all(searches));
  }

  /** Never fails: a page that can't be read ends the search. */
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

  /** Nothing for a row that describes no account. */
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
        assetCount: row.assets?.length ?? 0,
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

const join = (searches: Found[]): Found => ({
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
