import type { Algodv2, Indexer, modelsv2, SuggestedParams } from 'algosdk';

import { type NodeAccount, readAccount } from './node/accounts';
import { readAssetParameters, readDecimals } from './node/assetParameters';
import { findAssets } from './node/assetSearch';
import { type GetPartialBalance, readAccountBalance, readCoinBalance } from './balances/balances';
import { readPending, waitForConfirmation } from './node/confirmation';
import { openConnection, type Connection } from './node/connection';
import { assertAddress, logAndRethrow } from './api/failures';
import { checkHealth } from './node/health';
import {
  readAssetHistory,
  readCombinedHistory,
  readFirstTransaction,
  readRecentHistory,
} from './history/histories';
import { IlumoService } from './names/ilumo';
import {
  DEFAULT_NETWORK_ID,
  MIN_FEE,
  NetworkError,
  type NetworkFeatures,
  type NetworkId,
} from './networks';
import { SHORT_TIMEOUT } from './node/httpClient';
import { readRekeyInfo, readRekeyInfos } from './node/rekeyInfo';
import type { AssetParameters } from './node/tokenParameters';
import { submitAndConfirm, submitWithoutWaiting } from './node/submission';
import type {
  AccountBalance,
  AssetSearchPage,
  CombinedHistoryPage,
  FirstTransaction,
  NetworkStatus,
  RekeyInfo,
  TransactionHistoryPage,
  TransactionRecord,
} from './types';

/** Access to one network. `getInstance()` without an id returns an instance that follows the active network. */
export class NetworkService {
  /**
   * An instance that was switched to another network is also still listed under the old one, until `getInstance`
   * replaces it there.
   */
  private static readonly instances = new Map<NetworkId, NetworkService>();
  private static activeNetworkId: NetworkId = DEFAULT_NETWORK_ID;

  private constructor(private connection: Connection) {}

  static getInstance(networkId?: NetworkId): NetworkService {
    const key = networkId ?? NetworkService.activeNetworkId;
    let instance = NetworkService.instances.get(key);
    if (!instance || (networkId && instance.getCurrentNetworkId() !== networkId)) {
      instance = new NetworkService(openConnection(key));
      NetworkService.instances.set(key, instance);
    }
    return instance;
  }

  /** An instance that stays on this network when the user switches to another, for operations of several steps. */
  pinned(): NetworkService {
    return new NetworkService(this.connection);
  }

  getCurrentNetworkId(): NetworkId {
    return this.connection.networkId;
  }

  isFeatureAvailable(feature: keyof NetworkFeatures): boolean {
    return this.connection.config.features[feature] === true;
  }

  getAlgodClient(): Algodv2 {
    return this.connection.algod;
  }

  getIndexerClient(): Indexer {
    return this.connection.indexer;
  }

  /** Switches this instance and makes the network the active one. */
  async switchNetwork(networkId: NetworkId): Promise<void> {
    if (networkId === this.getCurrentNetworkId()) return;
    try {
      this.connection = openConnection(networkId);
    } catch (error) {
      throw new NetworkError(`Failed to switch to ${networkId}`, networkId, { cause: error });
    }
    NetworkService.instances.set(networkId, this);
    NetworkService.activeNetworkId = networkId;
    IlumoService.getInstance().configureForNetwork(networkId);
    console.log(`Switched to network: ${this.connection.config.name} (${networkId})`);
  }

  /** Never rejects: the result says whether the node and the indexer respond. */
  checkNetworkHealth(): Promise<NetworkStatus> {
    return checkHealth(this.connection);
  }

  getAccountInfo(address: string, { holdings = true } = {}): Promise<modelsv2.Account> {
    const log = `Failed to fetch account info for ${address}:`;
    return logAndRethrow(log, 'Failed to fetch account info', () => {
      assertAddress(address);
      const request = this.connection.algod.accountInformation(address);
      return (holdings ? request : request.exclude('all')).do();
    });
  }

  /** The coins and assets of an account, without ARC-200 tokens. One request, however many assets there are. */
  getNodeAccount(address: string, options?: { holdings: boolean }): Promise<NodeAccount> {
    return readAccount(this.connection, address, options);
  }

  /** The balance of the network's coin in base units. */
  async getCoinAmount(address: string): Promise<bigint> {
    return (await this.getNodeAccount(address, { holdings: false })).amount;
  }

  /** The coins of an account and who signs for it, without its assets. */
  getCoinBalance(address: string): Promise<AccountBalance> {
    return readCoinBalance(this.connection, address);
  }

  /** `onPartial` is called once the node has responded, with a function that returns what is known at any moment. */
  getAccountBalance(
    address: string,
    onPartial?: (getPartial: GetPartialBalance) => void,
  ): Promise<AccountBalance> {
    return readAccountBalance(this.connection, address, onPartial);
  }

  /** `skipTime` leaves out the search for the time of the rekeying. */
  getAccountRekeyInfo(address: string, skipTime = false): Promise<RekeyInfo> {
    return readRekeyInfo(this.connection, address, skipTime);
  }

  /** By address. Addresses whose state could never be read are missing. */
  getMultipleAccountRekeyInfo(addresses: string[]): Promise<Record<string, RekeyInfo>> {
    return readRekeyInfos(this.connection, addresses);
  }

  getTransactionHistory(address: string, limit = 50): Promise<TransactionRecord[]> {
    return readRecentHistory(this.connection, address, limit);
  }

  getAllTransactionHistory(
    address: string,
    limit = 50,
    nextToken?: string,
  ): Promise<CombinedHistoryPage> {
    return readCombinedHistory(this.connection, address, limit, nextToken);
  }

  getAssetTransactionHistory(
    address: string,
    assetId: number,
    isArc200 = false,
    limit = 50,
    nextToken?: string,
  ): Promise<TransactionHistoryPage> {
    return readAssetHistory(this.connection, address, assetId, isArc200, limit, nextToken);
  }

  searchAssets(query: string, limit = 20, nextToken?: string): Promise<AssetSearchPage> {
    return findAssets(this.connection, query, limit, nextToken);
  }

  /**
   * Names and decimals by asset id. Assets that can't be read are missing. With a `sender` (see `getDecimals`), the ids
   * can also be those of ARC-200 tokens, of which only the decimals are read.
   */
  getAssetParameters(assetIds: number[], sender?: string): Promise<Map<number, AssetParameters>> {
    return readAssetParameters(this.connection, assetIds, sender);
  }

  /**
   * The decimals of the coin (0), an asset or an ARC-200 token, always fetched from the chain. Undefined when they
   * can't be read reliably: then don't let the user enter, send or sign an amount. `sender` is any account with enough
   * coins for a fee; nothing is charged.
   */
  getDecimals(tokenId: number, sender: string): Promise<number | undefined> {
    return readDecimals(this.connection, tokenId, sender);
  }

  getFirstTransaction(address: string): Promise<FirstTransaction | undefined> {
    return readFirstTransaction(this.connection, address);
  }

  /** Base units of the native coin. */
  estimateTransactionFee(): bigint {
    return MIN_FEE;
  }

  getSuggestedParams(): Promise<SuggestedParams> {
    return logAndRethrow(
      'Failed to get suggested params:',
      'Failed to get network parameters',
      () => this.connection.algod.getTransactionParams().do(undefined, { timeout: SHORT_TIMEOUT }),
    );
  }

  /**
   * Submits one signed transaction, or several as one group, and waits for the confirmation. Rejects with a
   * `SubmissionError`. It doesn't protect against sending twice: submit what the user asked for through
   * `services/transactions/send`.
   */
  submitTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    return submitAndConfirm(this.connection, signed);
  }

  sendRawTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    return submitWithoutWaiting(this.connection, signed);
  }

  /** What the node knows of a transaction of the latest rounds. Rejects with status 404 if it knows none. */
  getPendingTransaction(transactionId: string): Promise<modelsv2.PendingTransactionResponse> {
    return readPending(this.connection, transactionId);
  }

  waitForConfirmation(
    transactionId: string,
    rounds = 4,
  ): Promise<modelsv2.PendingTransactionResponse> {
    return waitForConfirmation(this.connection, transactionId, rounds);
  }
}
