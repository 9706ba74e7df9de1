import { ABIMethod, type SuggestedParams, type Transaction } from 'algosdk';

import { isValidAddress } from '@/utils/codecs/address';
import { LodanApiService } from '@/services/network/api/lodan';
import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { askContract, type ContractCall } from '@/services/network/node/contractQuestions';
import { asGroup, assertAddress, getFreshParams } from './building';
import { buildContractCall, buildMbrPayment, ContractRefusal, MBR_PAYMENT } from './contractCalls';
import { estimateCallFee } from './fees';
import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import type { ContractTransferEstimate, TransactionGroup } from '@/services/transactions/types';

const TRANSFER = ABIMethod.fromSignature('arc200_transfer(address,uint256)bool');
const TRANSFER_FROM = ABIMethod.fromSignature('arc200_transferFrom(address,address,uint256)bool');
const ALLOWANCE = ABIMethod.fromSignature('arc200_allowance(address,address)uint256');
const BALANCE_OF = ABIMethod.fromSignature('arc200_balanceOf(address)uint256');
const CLAIM_MBR_NOTE = 'MBR for ARC-200 claim';

export interface Arc200Transfer {
  from: string;
  to: string;
  amount: bigint;
  contractId: number;
  note?: string;
  networkId?: NetworkId;
}

/** Spends an allowance: `sender` moves what `from` approved. */
export interface Arc200Claim {
  contractId: number;
  from: string;
  to: string;
  amount: bigint;
  sender: string;
  note?: string;
  networkId?: NetworkId;
}

export interface ClaimCostEstimate {
  feePerTxn: bigint;
  totalFees: bigint;
  totalMbr: bigint;
  total: bigint;
}

/** Some of several claims would fail, and all the others with them. */
export class RefusedClaims extends Error {
  constructor(
    readonly claims: readonly Arc200Claim[],
    cause: Error,
  ) {
    super(cause.message, { cause });
  }
}

/** ARC-200 tokens live in contracts: moving one is a call, and a first holding has to be paid for. */
export class Arc200TransactionService {
  /** Whether the address already holds some of the token. False when that can't be told. */
  static async checkRecipientBalance(address: string, contractId: number): Promise<boolean> {
    if (!isValidAddress(address)) return false;
    try {
      const assets = await LodanApiService.getInstance().getAllAccountAssets(address);
      return assets.some(
        (asset) =>
          asset.assetType === 'arc200' &&
          asset.contractId === contractId &&
          BigInt(asset.balance) > 0n,
      );
    } catch {
      return false;
    }
  }

  /** Base units, as the contract itself says. Nothing when it can't be asked. */
  static balanceOf(
    address: string,
    contractId: number,
    network: NetworkService,
  ): Promise<bigint | undefined> {
    return askAmount({ contractId, sender: address, method: BALANCE_OF, args: [address] }, network);
  }

  /** What the spender may still take from the owner, in the same way. */
  static allowanceOf(
    owner: string,
    spender: string,
    contractId: number,
    network: NetworkService,
  ): Promise<bigint | undefined> {
    const call = { contractId, sender: spender, method: ALLOWANCE, args: [owner, spender] };
    return askAmount(call, network);
  }

  static buildArc200TransferGroup(transfer: Arc200Transfer): Promise<TransactionGroup> {
    return withErrorContext('ARC-200 transaction build failed', async () => {
      const { from, to, amount, contractId, note, networkId } = transfer;
      const network = NetworkService.getInstance(networkId).pinned();
      const params = await getFreshParams(network);
      assertAddress(from, 'sender');
      assertAddress(to, 'recipient');
      assertPositive(amount);
      const needsMbrPayment = !(await this.checkRecipientBalance(to, contractId));
      const mbrNote = note ? `MBR for ARC-200: ${note}` : 'MBR for ARC-200 transfer';
      return asGroup(
        [
          ...(needsMbrPayment ? [buildMbrPayment(contractId, from, mbrNote, params)] : []),
          await this.buildArc200TransferCall(transfer, params, network),
        ],
        needsMbrPayment,
      );
    });
  }

  static buildArc200TransferCall(
    { from, to, amount, contractId, note }: Arc200Transfer,
    params: SuggestedParams,
    network: NetworkService,
  ): Promise<Transaction> {
    return withErrorContext('ARC-200 app call build failed', async () => {
      assertAddress(to, 'recipient');
      const call = { contractId, sender: from, method: TRANSFER, args: [to, amount], note };
      return buildContractCall(call, params, network);
    });
  }

  /** What a transfer costs besides the tokens. */
  static estimateArc200TransferCost(
    transfer: Pick<Arc200Transfer, 'to' | 'contractId' | 'note' | 'networkId'>,
  ): Promise<ContractTransferEstimate> {
    return withErrorContext('ARC-200 cost estimation failed', async () => {
      const params = await getFreshParams(NetworkService.getInstance(transfer.networkId));
      const networkFee = estimateCallFee(params, transfer.note);
      const needsMbrPayment = !(await this.checkRecipientBalance(transfer.to, transfer.contractId));
      const fee = needsMbrPayment ? 2n * networkFee + MBR_PAYMENT : networkFee;
      return { fee, mbrAmount: needsMbrPayment ? MBR_PAYMENT : 0n, total: fee, needsMbrPayment };
    });
  }

  static buildArc200TransferFromGroup(claim: Arc200Claim): Promise<TransactionGroup> {
    return withErrorContext('ARC-200 transferFrom build failed', async () => {
      const { contractId, from, to, amount, sender, networkId } = claim;
      const network = NetworkService.getInstance(networkId).pinned();
      const params = await getFreshParams(network);
      assertAddress(from, 'owner');
      assertAddress(to, 'recipient');
      assertAddress(sender, 'sender');
      assertPositive(amount);
      const needsMbrPayment = !(await this.checkRecipientBalance(to, contractId));
      return asGroup(
        [
          ...(needsMbrPayment ? [buildMbrPayment(contractId, sender, CLAIM_MBR_NOTE, params)] : []),
          await this.buildArc200TransferFromCall(claim, params, network),
        ],
        needsMbrPayment,
      );
    });
  }

  static buildArc200TransferFromCall(
    { contractId, from, to, amount, sender, note }: Arc200Claim,
    params: SuggestedParams,
    network: NetworkService,
  ): Promise<Transaction> {
    return withErrorContext('ARC-200 transferFrom call build failed', () => {
      const call = { contractId, sender, method: TRANSFER_FROM, args: [from, to, amount], note };
      return buildContractCall(call, params, network);
    });
  }

  /** All claims, or none of them, in one group. */
  static async buildBatchClaimTransactionGroup(
    claims: readonly Arc200Claim[],
    networkId?: NetworkId,
  ): Promise<TransactionGroup> {
    if (claims.length === 0) throw new Error('No claims provided');
    const network = NetworkService.getInstance(networkId).pinned();
    const params = await getFreshParams(network);
    const transactions: Transaction[] = [];
    const refused = new Map<Arc200Claim, ContractRefusal>();
    // A recipient needs the payment once per contract, and a node refuses a group with two equal ones
    const holders = new Set<string>();
    let needsMbrPayment = false;
    for (const claim of claims) {
      const { contractId, to, sender } = claim;
      const holder = `${contractId}/${to}`;
      if (!holders.has(holder) && !(await this.checkRecipientBalance(to, contractId))) {
        transactions.push(buildMbrPayment(contractId, sender, CLAIM_MBR_NOTE, params));
        needsMbrPayment = true;
      }
      holders.add(holder);
      const call = { ...claim, note: undefined };
      try {
        transactions.push(await this.buildArc200TransferFromCall(call, params, network));
      } catch (error) {
        const refusal = findCause(error, ContractRefusal);
        if (!refusal) throw error;
        refused.set(claim, refusal);
      }
    }
    const [refusal] = refused.values();
    if (refusal) throw new RefusedClaims([...refused.keys()], refusal);
    return asGroup(transactions, needsMbrPayment);
  }

  static async estimateClaimCost(
    claims: number,
    payments = 0,
    networkId?: NetworkId,
  ): Promise<ClaimCostEstimate> {
    const feePerTxn = estimateCallFee(await getFreshParams(NetworkService.getInstance(networkId)));
    const totalFees = feePerTxn * BigInt(claims + payments);
    const totalMbr = MBR_PAYMENT * BigInt(payments);
    return { feePerTxn, totalFees, totalMbr, total: totalFees + totalMbr };
  }
}

async function askAmount(call: ContractCall, network: NetworkService): Promise<bigint | undefined> {
  try {
    return BigInt(String(await askContract(call, network.getAlgodClient())));
  } catch (error) {
    console.warn('Failed to ask a token contract:', error);
    return undefined;
  }
}

function assertPositive(amount: bigint): void {
  if (amount <= 0n) throw new Error('Amount must be greater than 0');
}
