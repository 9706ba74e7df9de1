import type { Algodv2, Indexer, modelsv2, SuggestedParams } from 'algosdk';

import type { NetworkFeatures, NetworkId } from './networks';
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

/** The gateway to one network. Without an id, `getInstance` gives the active network's. */
export class NetworkService {
  static getInstance(networkId?: NetworkId): NetworkService {
    throw new Error('Not built yet');
  }

  getCurrentNetworkId(): NetworkId {
    throw new Error('Not built yet');
  }

  isFeatureAvailable(feature: keyof NetworkFeatures): boolean {
    throw new Error('Not built yet');
  }

  getAlgodClient(): Algodv2 {
    throw new Error('Not built yet');
  }

  getIndexerClient(): Indexer {
    throw new Error('Not built yet');
  }

  async switchNetwork(networkId: NetworkId): Promise<void> {
    throw new Error('Not built yet');
  }

  async checkNetworkHealth(): Promise<NetworkStatus> {
    throw new Error('Not built yet');
  }

  async getAccountInfo(address: string): Promise<modelsv2.Account> {
    throw new Error('Not built yet');
  }

  async getAccountBalance(address: string): Promise<AccountBalance> {
    throw new Error('Not built yet');
  }

  async getAccountRekeyInfo(address: string, skipTime = false): Promise<RekeyInfo> {
    throw new Error('Not built yet');
  }

  /** An address whose state could not be read, now or before, is absent from the answer. */
  async getMultipleAccountRekeyInfo(addresses: string[]): Promise<Record<string, RekeyInfo>> {
    throw new Error('Not built yet');
  }

  async getTransactionHistory(address: string, limit = 50): Promise<TransactionRecord[]> {
    throw new Error('Not built yet');
  }

  async getAllTransactionHistory(
    address: string,
    limit = 50,
    nextToken?: string,
  ): Promise<CombinedHistoryPage> {
    throw new Error('Not built yet');
  }

  async getAssetTransactionHistory(
    address: string,
    assetId: number,
    isArc200 = false,
    limit = 50,
    nextToken?: string,
  ): Promise<TransactionHistoryPage> {
    throw new Error('Not built yet');
  }

  async searchAssets(query: string, limit = 20, nextToken?: string): Promise<AssetSearchPage> {
    throw new Error('Not built yet');
  }

  async getFirstTransaction(address: string): Promise<FirstTransaction | undefined> {
    throw new Error('Not built yet');
  }

  /** Base units of the native coin. */
  estimateTransactionFee(): bigint {
    throw new Error('Not built yet');
  }

  async getSuggestedParams(): Promise<SuggestedParams> {
    throw new Error('Not built yet');
  }

  /** Sends one signed transaction, or several as one group, and waits for the confirmation. */
  async submitTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    throw new Error('Not built yet');
  }

  async sendRawTransaction(signed: Uint8Array | Uint8Array[]): Promise<string> {
    throw new Error('Not built yet');
  }

  async waitForConfirmation(
    transactionId: string,
    rounds = 4,
  ): Promise<modelsv2.PendingTransactionResponse> {
    throw new Error('Not built yet');
  }
}
