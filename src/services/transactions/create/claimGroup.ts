/*
 * Turns claims of ARC-200 allowances into one group that is checked before it is signed. It first
 * finds the claims that need a minimum balance payment, which also gives the total cost to compare
 * with the sender's coins. Then it builds each claim's call, collects those that the contract
 * refuses, and finally simulates the whole group. Failures that can be traced to claims are
 * reported with them, so that a caller can tell which ones are to blame.
 */
import { ABIMethod, type SuggestedParams, type Transaction } from 'algosdk';

import type { NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { simulateGroup } from '@/services/network/node/contractSimulation';
import { explainMissingCoins } from '@/services/transactions/refusals';
import type { TransactionGroup } from '@/services/transactions/types';
import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { asGroup, getFreshParams } from './building';
import {
  buildContractCall,
  buildMbrPayment,
  ContractRefusal,
  MBR_PAYMENT,
  toContractRefusal,
} from './contractCalls';
import { estimateCallFee } from './fees';
import { readHeldTokens } from './heldTokens';

const TRANSFER_FROM = ABIMethod.fromSignature('arc200_transferFrom(address,address,uint256)bool');
const MBR_NOTE = 'MBR for ARC-200 claim';

/** Spends an allowance: `sender` transfers tokens that `from` has approved. */
export interface Arc200Claim {
  contractId: number;
  from: string;
  to: string;
  amount: bigint;
  /**
   * Signs the group and pays its fees and minimum balance payments. The tokens come from `from`,
   * so this account needs coins but none of the token.
   */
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

/** These claims would fail, and with them the whole group. */
export class RefusedClaims extends Error {
  constructor(
    readonly claims: readonly Arc200Claim[],
    cause: Error,
  ) {
    // Takes over the cause's message, so the reason can be shown without unwrapping the error.
    super(cause.message, { cause });
  }
}

/**
 * Payments cost a fee too, and are counted at the fee of a call. With 3 claims, 2 payments and a
 * fee of 1,000, the fees are 5,000, the minimum balance is 57,000 and the total is 62,000.
 */
export function claimCost(
  params: SuggestedParams,
  claims: number,
  payments: number,
): ClaimCostEstimate {
  const feePerTxn = estimateCallFee(params);
  const totalFees = feePerTxn * BigInt(claims + payments);
  const totalMbr = MBR_PAYMENT * BigInt(payments);
  return { feePerTxn, totalFees, totalMbr, total: totalFees + totalMbr };
}

export const buildClaimCall = (
  { contractId, from, to, amount, sender, note }: Arc200Claim,
  params: SuggestedParams,
  network: NetworkService,
): Promise<Transaction> =>
  withErrorContext('ARC-200 transferFrom call build failed', () => {
    const call = { contractId, sender, method: TRANSFER_FROM, args: [from, to, amount], note };
    return buildContractCall(call, params, network);
  });

/**
 * Builds one group for all claims, which succeeds or fails as a whole. The group is simulated before the user signs it,
 * including the payments of the contracts' minimum balance for new holders. Rejects if the simulation fails.
 */
export async function buildClaimGroup(
  claims: readonly Arc200Claim[],
  networkId?: NetworkId,
): Promise<TransactionGroup> {
  // The first claim's sender stands for all: only its coins are checked, and refusals of the group
  // are explained for it. The claims of one batch must therefore have the same sender.
  const [first] = claims;
  if (!first) throw new Error('No claims provided');
  const network = NetworkService.getInstance(networkId).pinned();
  const params = await getFreshParams(network);
  const claimsWithPayment = await findClaimsWithMbrPayment(claims);
  await assertAffordable(
    claimCost(params, claims.length, claimsWithPayment.size).total,
    first,
    network,
  );

  // Payments have no `claim`, which lets a failed position in the group be traced back to a claim,
  // or to none.
  const members: { transaction: Transaction; claim?: Arc200Claim }[] = [];
  const refused = new Map<Arc200Claim, Error>();
  for (const claim of claims) {
    if (claimsWithPayment.has(claim)) {
      const payment = buildMbrPayment(claim.contractId, claim.sender, MBR_NOTE, params);
      members.push({ transaction: payment });
    }
    try {
      members.push({ transaction: await buildClaimCall(claim, params, network), claim });
    } catch (error) {
      // The refusal is wrapped in an error with context, so it has to be searched for among the
      // causes. The loop goes on after a refusal to report all refused claims at once, while other
      // errors, such as a failed request, end the build.
      const refusal = findCause(error, ContractRefusal);
      if (!refusal) throw error;
      refused.set(claim, refusal);
    }
  }
  const [refusal] = refused.values();
  if (refusal) throw new RefusedClaims([...refused.keys()], refusal);

  const group = asGroup(
    members.map(({ transaction }) => transaction),
    claimsWithPayment.size > 0,
  );
  const simulation = await simulateGroup(group.transactions, network.getAlgodClient());
  if (!simulation?.failureMessage) return group;
  const failure = await toContractRefusal(simulation.failureMessage, first.sender, network);
  // The first element of `failedAt` is a position in the group. For a payment followed by two
  // calls, 2 leads to the second claim, while 0 is the payment and leads to the plain refusal. A
  // missing position becomes NaN and finds no member either.
  const claim = members[Number(simulation.failedAt?.[0])]?.claim;
  throw claim ? new RefusedClaims([claim], failure) : failure;
}

/**
 * The first claim of each token that the recipient doesn't hold yet. Only these need the payment of the contract's
 * minimum balance.
 */
export function selectClaimsWithMbrPayment<T extends Pick<Arc200Claim, 'contractId'>>(
  claims: readonly T[],
  held: ReadonlySet<number>,
): T[] {
  // Comparing with `indexOf` keeps the first claim of a token and drops later ones. For contracts
  // 7, 9 and 7 with 9 already held, only the claim at index 0 remains.
  const contractIds = claims.map(({ contractId }) => contractId);
  return claims.filter(
    ({ contractId }, i) => !held.has(contractId) && contractIds.indexOf(contractId) === i,
  );
}

async function findClaimsWithMbrPayment(claims: readonly Arc200Claim[]): Promise<Set<Arc200Claim>> {
  const found: Arc200Claim[] = [];
  // Recipients are handled separately, because the same token claimed for two new holders needs
  // two payments.
  for (const to of new Set(claims.map((claim) => claim.to))) {
    const claimsOfRecipient = claims.filter((claim) => claim.to === to);
    found.push(...selectClaimsWithMbrPayment(claimsOfRecipient, await readHeldTokens(to)));
  }
  // Holds the same objects as `claims`, not copies, as the group's builder looks them up by
  // identity.
  return new Set(found);
}

/** Checks the total cost, as the simulation only reports what is missing for the first transaction that fails. */
async function assertAffordable(
  cost: bigint,
  { sender }: Arc200Claim,
  network: NetworkService,
): Promise<void> {
  const account = await network.getNodeAccount(sender, { holdings: false });
  const reason = explainMissingCoins(account, cost, network.getCurrentNetworkId());
  // Not a `RefusedClaims`, since the missing coins can't be blamed on a single claim.
  if (reason) throw new ContractRefusal(`${reason} Nothing was sent.`);
}
