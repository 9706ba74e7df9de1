/*
 * Builds ARC-72 transfers as a group of two, a payment to the contract followed by the call, and
 * estimates what they cost. Both transactions share one set of fresh parameters, and the call is
 * simulated while it is built, so a transfer that the contract refuses is rejected before anything
 * is signed. The current owner can be read separately by a simulated call. Nothing here is kept
 * between calls.
 */
import { ABIMethod, type SuggestedParams, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { simulateCall } from '@/services/network/node/contractSimulation';
import { NetworkService } from '@/services/network/NetworkService';
import { asGroup, assertAddress, getFreshParams } from './building';
import { buildContractCall, buildMbrPayment, MBR_PAYMENT } from './contractCalls';
import { estimateCallFee } from './fees';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import type { ContractTransferEstimate, TransactionGroup } from '@/services/transactions/types';

const TRANSFER_FROM = ABIMethod.fromSignature('arc72_transferFrom(address,address,uint256)void');
const OWNER_OF = ABIMethod.fromSignature('arc72_ownerOf(uint256)address');

export interface Arc72Transfer {
  from: string;
  to: string;
  tokenId: bigint;
  contractId: number;
  note?: string;
  networkId?: NetworkId;
}

/**
 * `from` appears twice: as the sender of the call and as the owner in the contract's arguments.
 * The owner therefore transfers the NFT directly, without an approved operator.
 */
export const arc72TransferCall = ({ from, to, tokenId, contractId, note }: Arc72Transfer) => ({
  contractId,
  sender: from,
  method: TRANSFER_FROM,
  args: [from, to, tokenId],
  note,
});

/**
 * ARC-72 NFTs are stored in contracts, and a transfer is an application call. Whether the recipient already has storage
 * in the contract can't be read from their balances, so every transfer pays the contract's minimum balance for it.
 */
export class Arc72TransactionService {
  /**
   * Checks both addresses before it builds anything, but after the node has been asked for
   * parameters. A rejection from any step carries the same error context.
   */
  static buildArc72TransferGroup(transfer: Arc72Transfer): Promise<TransactionGroup> {
    return withErrorContext('ARC-72 transaction build failed', async () => {
      const { from, to, contractId, note, networkId } = transfer;
      const network = NetworkService.getInstance(networkId).pinned();
      const params = await getFreshParams(network);
      assertAddress(from, 'sender');
      assertAddress(to, 'recipient');
      const mbrNote = note ? `MBR for ARC-72: ${note}` : 'MBR for ARC-72 transfer';
      const payment = buildMbrPayment(contractId, from, mbrNote, params);
      const call = await this.buildArc72TransferCall(transfer, params, network);
      // The order matters: the contract must receive the payment before the call stores something
      // for the new owner. The flag is always true here, as the payment is never left out.
      return asGroup([payment, call], true);
    });
  }

  /**
   * Returns the call without a payment and without a group id. The id must be assigned after all
   * members are final, which `asGroup` does.
   */
  static buildArc72TransferCall(
    transfer: Arc72Transfer,
    params: SuggestedParams,
    network: NetworkService,
  ): Promise<Transaction> {
    return withErrorContext('ARC-72 app call build failed', async () => {
      assertAddress(transfer.to, 'recipient');
      return buildContractCall(arc72TransferCall(transfer), params, network);
    });
  }

  /** Reads the owner from the contract itself, as an indexer may be behind. Undefined if that fails. */
  static async findOwner(
    contractId: number,
    tokenId: bigint,
    sender: string,
    network: NetworkService,
  ): Promise<string | undefined> {
    try {
      // The contract's method only takes the token id, but a simulated transaction still needs a
      // sender.
      const call = { contractId, sender, method: OWNER_OF, args: [tokenId] };
      return String(await simulateCall(call, network.getAlgodClient()));
    } catch (error) {
      console.warn("Failed to read an NFT's owner:", error);
      return undefined;
    }
  }

  static async estimateArc72TransferCost({
    note,
    networkId,
  }: Pick<Arc72Transfer, 'note' | 'networkId'>): Promise<ContractTransferEstimate> {
    const params = await getFreshParams(NetworkService.getInstance(networkId));
    // Both transactions are counted at the size of a token call, although the payment is smaller.
    // With an estimated fee of 1,000 each, `fee` is 2,000 and the total 2,000 + 28,500 = 30,500.
    const fee = 2n * estimateCallFee(params, note);
    return { fee, mbrAmount: MBR_PAYMENT, total: fee + MBR_PAYMENT, needsMbrPayment: true };
  }
}
