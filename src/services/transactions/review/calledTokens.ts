import { ABIMethod } from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import type { NetworkId } from '@/services/network/networks';
import { simulateCall } from '@/services/network/node/contractSimulation';
import type { RateLimit } from '@/services/network/node/rateLimit';
import { NetworkService } from '@/services/network/NetworkService';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { quoteText } from '@/utils/sanitizeText';
import { readTokenLabel } from './tokenLabels';
import type { Risk } from './types';

/** On a slow network, the two requests for a risk take up to this time. After it, the risk is hidden or exaggerated. */
export const RISK_TIMEOUT_MS = 20_000;

const [TOKEN_BALANCE, NFT_BALANCE] = [
  'arc200_balanceOf(address)uint256',
  'arc72_balanceOf(address)uint256',
].map((signature) => ABIMethod.fromSignature(signature)) as [ABIMethod, ABIMethod];

interface UnknownCall {
  from: string;
  networkId: NetworkId;
  calledContract: number;
}

/**
 * What a call that can't be interpreted may take: whether its contract is a token or an NFT collection of the account.
 */
export async function findCallRisk(
  { from: sender, calledContract: contractId, networkId }: UnknownCall,
  rateLimit: RateLimit,
): Promise<Risk | undefined> {
  const algod = NetworkService.getInstance(networkId).getAlgodClient();
  const owns = async (method: ABIMethod) => {
    const call = { contractId, sender, method, args: [sender] };
    const reading = rateLimit.run(() => simulateCall(call, algod));
    // Another contract doesn't know the method
    const balance = await withTimeLimit(reading, RISK_TIMEOUT_MS).catch((error) =>
      isUncertain(error) ? undefined : 0n,
    );
    return balance === undefined ? undefined : typeof balance === 'bigint' && balance > 0n;
  };
  const [ownsTokens, ownsNfts] = await Promise.all([owns(TOKEN_BALANCE), owns(NFT_BALANCE)]);
  if (ownsNfts) return mayTake('NFTs', `those of collection ${contractId}`);
  if (ownsTokens) {
    const token = { kind: 'arc200', id: contractId } as const;
    const label = await withTimeLimit(readTokenLabel(token, networkId, sender), RISK_TIMEOUT_MS);
    return mayTake('tokens', label ? quoteText(label.symbol) : `token ${contractId}`);
  }
  return [ownsTokens, ownsNfts].includes(undefined) ? notChecked(contractId) : undefined;
}

/**
 * The node has failed, or the account lacks the coins for the simulation. The author of a request can cause both: with
 * many calls, or by paying the fee for the account.
 */
const isUncertain = (error: Error): boolean =>
  error instanceof RequestFailure || !!statusOf(error) || /overspend|below min/.test(error.message);

/** The title contains no name: those of many worthless tokens would push other risks out of sight. */
const mayTake = (kind: string, which: string): Risk => ({
  title: `May move or give away your ${kind}`,
  explanation: `Nobody can tell what this call does with ${which}, now or later.`,
  threatens: 'assets',
});

/** As heavy as what it may hide, because the author of a request can cause it. */
const notChecked = (contractId: number): Risk => ({
  title: 'Could not be checked',
  explanation: `If application ${contractId} is a token of yours, this call may move it or give it away.`,
  threatens: 'assets',
});
