import { getChainDataByChainId } from '@/services/walletconnect/chains';
import { DEFAULT_NAMESPACES, SIGN_METHOD } from '@/services/walletconnect/config';
import type { Proposal } from '@/services/walletconnect/types';
import { requestedIn } from '@/services/walletconnect/v2/proposals';
import { sanitizeText } from '@/utils/sanitizeText';

const namesOf = (chainIds: string[]) =>
  chainIds.flatMap((id) => getChainDataByChainId(id)?.name ?? []);

const SHOWN_METHODS = 8;

/** A dApp may name thousands, each of any length: the choice of accounts stands below them. */
function listSome(methods: string[]): string[] {
  const shown = methods.slice(0, SHOWN_METHODS).map((name) => sanitizeText(name));
  const left = methods.length - shown.length;
  return left > 0 ? [...shown, `and ${left} more`] : shown;
}

/** What the user agrees to. No network that the connection will reach may be missing. */
export function describeProposal(proposal: Proposal) {
  const { chains, methods } = DEFAULT_NAMESPACES.algorand;
  // A version 1 connection is tied to no chain
  if (!('proposer' in proposal)) {
    return { dApp: proposal.peerMeta, networks: namesOf(chains), methods: [SIGN_METHOD] };
  }
  const { proposer, requiredNamespaces, optionalNamespaces } = proposal;
  // Whoever asks for nothing is given all that the wallet offers
  if (Object.keys({ ...requiredNamespaces, ...optionalNamespaces }).length === 0) {
    return { dApp: proposer.metadata, networks: namesOf(chains), methods };
  }
  return {
    dApp: proposer.metadata,
    networks: namesOf(requestedIn(proposal, 'chains')),
    methods: listSome(requestedIn(proposal, 'methods')),
  };
}
