import { base64ToBytes, bytesToBase64, decodeUnsignedTransaction, type Transaction } from 'algosdk';

import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { SigningRequest, WalletConnectParams } from './types';

/** The network of a request's transactions. If the request has none, it is the network that is active now. */
export function networkOfRequest(request: SigningRequest): NetworkId {
  const { walletConnectParams, transferParams, rekeyParams, keyregParams, applParams } = request;
  const batchNetwork = walletConnectParams && networkOfBatch(walletConnectParams);
  const params = transferParams ?? rekeyParams ?? keyregParams ?? applParams;
  const networkId = batchNetwork ?? params?.networkId ?? request.networkId;
  return NetworkService.getInstance(networkId).getCurrentNetworkId();
}

/** The network of the account's own transactions: those of other senders may be for another network. */
function networkOfBatch(batch: WalletConnectParams): NetworkId | undefined {
  const transactions = decodeBatch(batch).filter((txn) => txn !== undefined);
  const own = transactions.find(({ sender }) => sender.toString() === batch.accountAddress);
  return networkOfTransaction(own ?? transactions[0]);
}

export function networkOfTransaction(transaction?: Transaction): NetworkId | undefined {
  const hash = transaction?.genesisHash;
  return hash && networkOfGenesisHash(bytesToBase64(hash));
}

/** Undefined for an entry that is not an unsigned transaction, for example because it is already signed. */
export function decodeBatch(batch: WalletConnectParams): (Transaction | undefined)[] {
  const { transactions, decodedTransactions } = batch;
  const decoded =
    decodedTransactions?.length === transactions.length ? decodedTransactions : undefined;
  return transactions.map(({ txn }, i) => {
    try {
      return decoded?.[i] ?? decodeUnsignedTransaction(base64ToBytes(txn));
    } catch {
      return undefined;
    }
  });
}
