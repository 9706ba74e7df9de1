import type { Algodv2, Indexer, modelsv2, SuggestedParams } from 'algosdk';

import { type NodeAccount, readAccount } from './node/accounts';
import { readAssetParameters, readDecimals } from './node/assetParameters';
import { findAssets } from './node/assetSearch';
import { type GetPartialBalance, readAccountBalance } from './balances/balances';
import { waitForConfirmation } from './node/confirmation';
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
import { DEFAULT_NETWORK_ID, NetworkError, type NetworkFeatures, type NetworkId } from './networks';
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

const MIN_FEE = 1000n;

/** The gateway to one network. The instance that `getInstance` gives without an id follows the active network. */
export class NetworkService {
  /** An instance that was switched stands under its old network too, until someone asks for that one. */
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

  /** Stays on the network, whatever the user changes to: for work that must end where it began. */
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

  /** Makes this the active network's instance. */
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

  /** Never fails: a side that doesn't answer is reported so. */
  checkNetworkHealth(): Promise<NetworkStatus> {
    return checkHealth(this.connection);
  }

  getAccountInfo(address: string): Promise<modelsv2.Account> {
    const log = `Failed to fetch account info for ${address}:`;
    return logAndRethrow(log, 'Failed to fetch account info', () => {
      assertAddress(address);
      return this.connection.algod.accountInformation(address).do();
    });
  }

  /** Coins and holdings as the node has them: one answer, however many there are. No contract tokens. */
  getNodeAccount(address: string, options?: { holdings: boolean }): Promise<NodeAccount> {
    return readAccount(this.connection, address, options);
  }

  /** Base units of the network's coin, without anything else that an account may hold. */
  async getCoinAmount(address: string): Promise<bigint> {
    return (await this.getNodeAccount(address, { holdings: false })).amount;
  }

  /** `onNode` gets the way to look at what is there before all services have answered. */
  getAccountBalance(
    address: string,
    onNode?: (soFar: GetPartialBalance) => void,
  ): Promise<AccountBalance> {
    return readAccountBalance(this.connection, address, onNode);
  }

  /** `skipTime` spares the search for the time of the rekeying. */
  getAccountRekeyInfo(address: string, skipTime = false): Promise<RekeyInfo> {
    return readRekeyInfo(this.connection, address, skipTime);
  }

  /** An address whose state could not be read, now or before, is absent from the answer. */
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

  /** What assets are called and how they are divided; one that can't be read is missing in the answer. */
  getAssetParameters(assetIds: number[]): Promise<Map<number, AssetParameters>> {
    return readAssetParameters(this.connection, assetIds);
  }

  /**
   * How the coin (0), an asset or an ARC-200 token is divided, as the chain says now. Nothing when nobody can tell: then
   * no amount of it may be typed, sent or shown for a signature. `sender` is any account with coins for a fee.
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
   * Sends one signed transaction, or several as one group, and waits for the confirmation. Fails with a
   * `SubmissionError` that says whether sending the same bytes again can help. Remembers nothing: what a
   * person asked for goes through `services/transactions/send`.
   */
  submitTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    return submitAndConfirm(this.connection, signed);
  }

  sendRawTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    return submitWithoutWaiting(this.connection, signed);
  }

  waitForConfirmation(
    transactionId: string,
    rounds = 4,
  ): Promise<modelsv2.PendingTransactionResponse> {
    return waitForConfirmation(this.connection, transactionId, rounds);
  }
}
