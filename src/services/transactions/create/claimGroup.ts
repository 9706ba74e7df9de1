import { ABIMethod, type SuggestedParams, type Transaction } from 'algosdk';

import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import { simulateGroup } from '@/services/network/node/contractSimulation';
import { explainLack } from '@/services/transactions/refusals';
import type { TransactionGroup } from '@/services/transactions/types';
import { findCause } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { asGroup, getFreshParams } from './building';
import {
  buildContractCall,
  buildMbrPayment,
  ContractRefusal,
  MBR_PAYMENT,
  refusalOf,
} from './contractCalls';
import { estimateCallFee } from './fees';
import { readHeldTokens } from './heldTokens';

const TRANSFER_FROM = ABIMethod.fromSignature('arc200_transferFrom(address,address,uint256)bool');
const MBR_NOTE = 'MBR for ARC-200 claim';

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
 * All claims, or none of them. What can't go through is not built: the group is tried as a whole, with what it pays
 * for the places of new holders, before anybody is asked to sign it.
 */
export async function buildClaimGroup(
  claims: readonly Arc200Claim[],
  networkId?: NetworkId,
): Promise<TransactionGroup> {
  const [first] = claims;
  if (!first) throw new Error('No claims provided');
  const network = NetworkService.getInstance(networkId).pinned();
  const params = await getFreshParams(network);
  const newPlaces = await findNewPlaces(claims);
  await assertAffordable(claimCost(params, claims.length, newPlaces.size).total, first, network);

  const members: { transaction: Transaction; claim?: Arc200Claim }[] = [];
  const refused = new Map<Arc200Claim, Error>();
  for (const claim of claims) {
    if (newPlaces.has(claim)) {
      const payment = buildMbrPayment(claim.contractId, claim.sender, MBR_NOTE, params);
      members.push({ transaction: payment });
    }
    try {
      members.push({ transaction: await buildClaimCall(claim, params, network), claim });
    } catch (error) {
      const refusal = findCause(error, ContractRefusal);
      if (!refusal) throw error;
      refused.set(claim, refusal);
    }
  }
  const [refusal] = refused.values();
  if (refusal) throw new RefusedClaims([...refused.keys()], refusal);

  const group = asGroup(
    members.map(({ transaction }) => transaction),
    newPlaces.size > 0,
  );
  const tried = await simulateGroup(group.transactions, network.getAlgodClient());
  if (!tried?.failureMessage) return group;
  const failure = await refusalOf(tried.failureMessage, first.sender, network);
  const claim = members[Number(tried.failedAt?.[0])]?.claim;
  throw claim ? new RefusedClaims([claim], failure) : failure;
}

/** The claims that come with a payment: a recipient needs one place for each token. */
async function findNewPlaces(claims: readonly Arc200Claim[]): Promise<Set<Arc200Claim>> {
  const places = new Map<string, Arc200Claim>();
  for (const to of new Set(claims.map((claim) => claim.to))) {
    const held = await readHeldTokens(to);
    for (const claim of claims) {
      const place = `${claim.contractId}/${to}`;
      if (claim.to === to && !held.has(claim.contractId) && !places.has(place))
        places.set(place, claim);
    }
  }
  return new Set(places.values());
}

/** One member after the other would only tell what it lacks itself. */
async function assertAffordable(
  cost: bigint,
  { sender }: Arc200Claim,
  network: NetworkService,
): Promise<void> {
  const { amount, minBalance } = await network.getNodeAccount(sender, { holdings: false });
  const missing = cost + minBalance - amount;
  if (missing <= 0n) return;
  const { nativeToken } = getNetworkConfig(network.getCurrentNetworkId());
  throw new ContractRefusal(`${explainLack(missing, nativeToken)} Nothing was sent.`);
}
