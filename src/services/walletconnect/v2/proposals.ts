import { formatAccountAddress } from '@/services/walletconnect/chains';
import { DEFAULT_NAMESPACES } from '@/services/walletconnect/config';
import { sanitizeMetadata, textsIn } from '@/services/walletconnect/sessions';
import type { Namespace, WalletConnectProposalEvent } from '@/services/walletconnect/types';

interface ReportedProposal {
  proposer?: { publicKey: string; metadata: unknown };
  requiredNamespaces?: unknown;
  optionalNamespaces?: unknown;
}

/** The library hands on much of what a dApp wrote without looking at its types. */
export const readProposal = (id: number, params: ReportedProposal): WalletConnectProposalEvent => ({
  id,
  proposer: {
    publicKey: String(params.proposer?.publicKey),
    metadata: sanitizeMetadata(params.proposer?.metadata),
  },
  requiredNamespaces: readNamespaces(params.requiredNamespaces),
  optionalNamespaces: readNamespaces(params.optionalNamespaces),
});

function readNamespaces(reported: unknown): Record<string, Namespace> {
  return Object.fromEntries(
    Object.entries(Object(reported)).map(([key, namespace]) => {
      const { chains, methods, events } = Object(namespace);
      // A namespace may be named after its one chain
      const named = key.includes(':') ? [key] : textsIn(chains);
      return [key, { chains: named, methods: textsIn(methods), events: textsIn(events) }];
    }),
  );
}

/** What all namespaces ask for, the required first, each once. */
export function requestedIn(proposal: WalletConnectProposalEvent, what: 'chains' | 'methods') {
  const { requiredNamespaces, optionalNamespaces } = proposal;
  const namespaces = [...Object.values(requiredNamespaces), ...Object.values(optionalNamespaces)];
  return [...new Set(namespaces.flatMap((namespace) => namespace[what] ?? []))];
}

/** The chains that the wallet offers: those asked for, known or not, else its own two. */
export function offeredChains(proposal: WalletConnectProposalEvent): string[] {
  const { requiredNamespaces, optionalNamespaces } = proposal;
  const asked = [requiredNamespaces, optionalNamespaces].flatMap(
    ({ algorand }) => algorand?.chains ?? [],
  );
  return asked.length > 0 ? [...new Set(asked)] : DEFAULT_NAMESPACES.algorand.chains;
}

export function supportedNamespaces(proposal: WalletConnectProposalEvent, addresses: string[]) {
  const chains = offeredChains(proposal);
  const accounts = chains.flatMap((chain) =>
    addresses.map((address) => formatAccountAddress(chain, address)),
  );
  return { algorand: { ...DEFAULT_NAMESPACES.algorand, chains, accounts } };
}
