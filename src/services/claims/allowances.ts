/*
 * Lists the token allowances granted to an address and turns them into items for the screens.
 * readApprovals asks the indexer and fails if that fails, whereas describeApprovals adds details
 * that may each be missing without losing an item. The details are joined by contract id, by
 * owner, or by both.
 */
import { LodanApiService } from '@/services/network/api/lodan';
import type { Arc200Approval } from '@/services/network/api/lodanTypes';
import { findProfiles } from '@/services/friends/people';
import { IlumoService } from '@/services/network/names/ilumo';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { isValidDecimals } from '@/utils/numbers/decimalAmount';
import { CLAIM_NETWORK, type ClaimableItem } from './claimableItem';

/** The allowances that `address` can still spend. */
export async function readApprovals(address: string): Promise<Arc200Approval[]> {
  // Amounts arrive as text, so a used-up allowance is recognised by the string '0'.
  const { approvals } = await LodanApiService.getInstance().getArc200ApprovalsForSpender(address);
  return approvals
    .filter(({ amount }) => amount !== '0')
    .map(({ owner, round, amount, spender, timestamp, contractId, transactionId }) => ({
      owner,
      round,
      amount,
      spender,
      timestamp,
      contractId,
      transactionId,
    }));
}

/** Adds the token metadata and the owners' balances and names. What can't be loaded is replaced by defaults. */
export async function describeApprovals(approvals: Arc200Approval[]): Promise<ClaimableItem[]> {
  // Without approvals there is nothing to look up, so no request is made.
  if (approvals.length === 0) return [];
  const lodan = LodanApiService.getInstance();
  const ilumo = IlumoService.getInstance();
  // Several approvals can share a token or an owner; the sets keep the requests free of
  // duplicates.
  const contractIds = [...new Set(approvals.map(({ contractId }) => contractId))];
  const owners = [...new Set(approvals.map(({ owner }) => owner))];

  const metadata = await optional('token metadata', lodan.getArc200TokensMetadata(contractIds));
  const balances = await optional('owner balances', lodan.batchGetArc200Balances(approvals));
  const names = await optional(
    'owner Ilumo names',
    ilumo.withServiceEnabled(() => findProfiles(owners)),
  );
  // If the metadata failed to load, the Map is built from undefined and is empty, so the lookups
  // below find nothing.
  const tokens = new Map(metadata?.tokens.map((token) => [token.contractId, token]));

  return approvals.map((approval) => {
    const { contractId, owner } = approval;
    // Also the key of the balances, so its form has to match theirs: contract 7 and owner X give
    // `7_X`.
    const id = `${contractId}_${owner}`;
    const token = tokens.get(contractId);
    // Kept undefined when unusable, because 0 is a real number of decimals. The item then shows 0
    // together with decimalsUnknown.
    const decimals = isValidDecimals(token?.decimals) ? token.decimals : undefined;
    const amount = BigInt(approval.amount);
    // An unknown balance counts as 0, so an allowance above 0 isn't claimable until the balance is
    // known.
    const ownerBalance = BigInt(balances?.get(id) ?? 0);
    return {
      id,
      contractId,
      tokenName: token?.name || `Token ${contractId}`,
      tokenSymbol: disambiguateSymbol(token?.symbol || 'TOKEN', contractId, CLAIM_NETWORK),
      tokenDecimals: decimals ?? 0,
      decimalsUnknown: decimals === undefined || undefined,
      tokenImageUrl: token?.imageUrl || undefined,
      tokenVerified: token?.verified === 1,
      owner,
      ownerIlumoName: names?.get(owner)?.name || undefined,
      amount,
      ownerBalance,
      isClaimable: ownerBalance >= amount,
      approval,
    };
  });
}

/**
 * Logs a failure and resolves to undefined, so that one failed request doesn't stop the next.
 */
const optional = <T>(subject: string, request: Promise<T>) =>
  request.catch((error) => void console.error(`Failed to fetch ${subject}:`, error));
