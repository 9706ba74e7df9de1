/*
 * Builds ARC-200 transfers, estimates their cost and reads amounts from token contracts. A
 * transfer takes one set of fresh parameters, checks its input, asks whether the recipient holds
 * the token, and then groups the call, with a payment in front for a new holder. The estimate asks
 * the same question, so that it covers the same transactions. Spending an allowance is passed on
 * to the claim group's builder. Balances and allowances are read by simulating a call, and a
 * failed read gives undefined instead of an error.
 */
import { ABIMethod, type SuggestedParams, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { simulateCall, type ContractCall } from '@/services/network/node/contractSimulation';
import { asGroup, assertAddress, getFreshParams } from './building';
import {
  type Arc200Claim,
  buildClaimCall,
  buildClaimGroup,
  claimCost,
  type ClaimCostEstimate,
} from './claimGroup';
import { buildContractCall, buildMbrPayment, MBR_PAYMENT } from './contractCalls';
import { estimateCallFee } from './fees';
import { readHeldTokens } from './heldTokens';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import type { ContractTransferEstimate, TransactionGroup } from '@/services/transactions/types';

const TRANSFER = ABIMethod.fromSignature('arc200_transfer(address,uint256)bool');
const ALLOWANCE = ABIMethod.fromSignature('arc200_allowance(address,address)uint256');
const BALANCE_OF = ABIMethod.fromSignature('arc200_balanceOf(address)uint256');

export interface Arc200Transfer {
  from: string;
  to: string;
  amount: bigint;
  contractId: number;
  note?: string;
  networkId?: NetworkId;
}

/**
 * The owner isn't among the arguments, because this method moves the tokens of whoever sends the
 * call. The preview of a request uses the same function, so both encode the same call.
 */
export const arc200TransferCall = ({ from, to, amount, contractId, note }: Arc200Transfer) => ({
  contractId,
  sender: from,
  method: TRANSFER,
  args: [to, amount],
  note,
});

/**
 * ARC-200 balances are stored in the token's contract. A transfer is an application call, after a payment of the
 * contract's minimum balance if the recipient is a new holder.
 */
export class Arc200TransactionService {
  /** Whether the address already holds some of the token. False if that can't be read. */
  static async checkRecipientBalance(address: string, contractId: number): Promise<boolean> {
    // An invalid address and a failed request both give an empty set, so false doesn't prove that
    // the recipient is new.
    return (await readHeldTokens(address)).has(contractId);
  }

  /** Reads the balance in base units from the contract itself. Undefined if that fails. */
  static balanceOf(
    address: string,
    contractId: number,
    network: NetworkService,
  ): Promise<bigint | undefined> {
    return readAmount(
      { contractId, sender: address, method: BALANCE_OF, args: [address] },
      network,
    );
  }

  /** Reads the spender's remaining allowance in the same way. */
  static allowanceOf(
    owner: string,
    spender: string,
    contractId: number,
    network: NetworkService,
  ): Promise<bigint | undefined> {
    const call = { contractId, sender: spender, method: ALLOWANCE, args: [owner, spender] };
    return readAmount(call, network);
  }

  static buildArc200TransferGroup(transfer: Arc200Transfer): Promise<TransactionGroup> {
    return withErrorContext('ARC-200 transaction build failed', async () => {
      const { from, to, amount, contractId, note, networkId } = transfer;
      const network = NetworkService.getInstance(networkId).pinned();
      const params = await getFreshParams(network);
      assertAddress(from, 'sender');
      assertAddress(to, 'recipient');
      assertPositive(amount);
      // If the holdings can't be read, the recipient counts as new. An unneeded payment costs a
      // little, but without a needed one the call would fail.
      const needsMbrPayment = !(await this.checkRecipientBalance(to, contractId));
      const mbrNote = note ? `MBR for ARC-200: ${note}` : 'MBR for ARC-200 transfer';
      // The payment has to come first, as a new holder's call only succeeds after it. For a
      // current holder, the call is the only member and gets no group id.
      return asGroup(
        [
          ...(needsMbrPayment ? [buildMbrPayment(contractId, from, mbrNote, params)] : []),
          await this.buildArc200TransferCall(transfer, params, network),
        ],
        needsMbrPayment,
      );
    });
  }

  /**
   * Simulates the call to find its boxes, and repeats the simulation with a payment in front if
   * the call fails alone. The caller has to add that payment to the real group itself.
   */
  static buildArc200TransferCall(
    transfer: Arc200Transfer,
    params: SuggestedParams,
    network: NetworkService,
  ): Promise<Transaction> {
    return withErrorContext('ARC-200 app call build failed', async () => {
      assertAddress(transfer.to, 'recipient');
      return buildContractCall(arc200TransferCall(transfer), params, network);
    });
  }

  /** The cost of a transfer besides the tokens. */
  static estimateArc200TransferCost(
    transfer: Pick<Arc200Transfer, 'to' | 'contractId' | 'note' | 'networkId'>,
  ): Promise<ContractTransferEstimate> {
    return withErrorContext('ARC-200 cost estimation failed', async () => {
      const params = await getFreshParams(NetworkService.getInstance(transfer.networkId));
      const networkFee = estimateCallFee(params, transfer.note);
      const needsMbrPayment = !(await this.checkRecipientBalance(transfer.to, transfer.contractId));
      // A new holder takes two transactions and the contract's minimum balance. With a network fee
      // of 1,000 that is 2 * 1,000 + 28,500 = 30,500, and for a current holder just 1,000.
      const fee = needsMbrPayment ? 2n * networkFee + MBR_PAYMENT : networkFee;
      return { fee, mbrAmount: needsMbrPayment ? MBR_PAYMENT : 0n, total: fee, needsMbrPayment };
    });
  }

  /**
   * Checks the claim before the first request to a node, then builds it as a batch of one, so that
   * a single claim gets the same cost check and simulation as many.
   */
  static buildArc200TransferFromGroup(claim: Arc200Claim): Promise<TransactionGroup> {
    return withErrorContext('ARC-200 transferFrom build failed', async () => {
      assertAddress(claim.from, 'owner');
      assertAddress(claim.to, 'recipient');
      assertAddress(claim.sender, 'sender');
      assertPositive(claim.amount);
      return buildClaimGroup([claim], claim.networkId);
    });
  }

  static readonly buildArc200TransferFromCall = buildClaimCall;

  static readonly buildBatchClaimTransactionGroup = buildClaimGroup;

  /**
   * `payments` is the number of claims that need the minimum balance paid, which the caller has to
   * count. The default of 0 suits recipients who already hold the tokens.
   */
  static async estimateClaimCost(
    claims: number,
    payments = 0,
    networkId?: NetworkId,
  ): Promise<ClaimCostEstimate> {
    const params = await getFreshParams(NetworkService.getInstance(networkId));
    return claimCost(params, claims, payments);
  }
}

async function readAmount(
  call: ContractCall,
  network: NetworkService,
): Promise<bigint | undefined> {
  try {
    // The await has to stay inside the try block, or a rejected simulation would escape the catch.
    // If the call returns no value, BigInt throws on the text "undefined", so the result is
    // undefined and not a balance of 0.
    return BigInt(String(await simulateCall(call, network.getAlgodClient())));
  } catch (error) {
    console.warn('Failed to ask a token contract:', error);
    return undefined;
  }
}

function assertPositive(amount: bigint): void {
  if (amount <= 0n) throw new Error('Amount must be greater than 0');
}
