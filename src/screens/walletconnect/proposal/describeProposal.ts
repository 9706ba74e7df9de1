import { getChainDataByChainId } from '@/services/walletconnect/chains';
import { methodName } from '@/screens/walletconnect/methodName';
import { DEFAULT_NAMESPACES, SIGN_METHOD } from '@/services/walletconnect/config';
import type { Proposal } from '@/services/walletconnect/types';
import { requestedIn } from '@/services/walletconnect/v2/proposals';

const namesOf = (chainIds: string[]) =>
  chainIds.flatMap((id) => getChainDataByChainId(id)?.name ?? []);

const SHOWN_METHODS = 8;
const { chains, methods: knownMethods } = DEFAULT_NAMESPACES.algorand;

/** Shortened, because a dApp could list thousands of long names, and so push the accounts below them out of sight. */
function shortenList(methods: string[]): string[] {
  const shown = methods.slice(0, SHOWN_METHODS).map(methodName);
  const hiddenCount = methods.length - shown.length;
  return hiddenCount > 0 ? [...shown, `and ${hiddenCount} more`] : shown;
}

/** The texts that the user approves. They must include every network that the session will have access to. */
export function describeProposal(proposal: Proposal) {
  // WalletConnect 1 sessions are not limited to a chain
  if (!('proposer' in proposal)) {
    return { dApp: proposal.peerMeta, networks: namesOf(chains), methods: [SIGN_METHOD] };
  }
  const { proposer, requiredNamespaces, optionalNamespaces } = proposal;
  // A session without requested namespaces gets all that the wallet supports
  if (Object.keys({ ...requiredNamespaces, ...optionalNamespaces }).length === 0) {
    return { dApp: proposer.metadata, networks: namesOf(chains), methods: knownMethods };
  }
  return {
    dApp: proposer.metadata,
    networks: namesOf(requestedIn(proposal, 'chains')),
    methods: shortenList(requestedIn(proposal, 'methods')),
  };
}
