import {
  formatAccountAddress,
  getNetworkByChainId,
  getNetworkNameByChainId,
} from '@/services/walletconnect/chains';
import { DEFAULT_NAMESPACES } from '@/services/walletconnect/config';
import { sanitizeMetadata, filterStrings } from '@/services/walletconnect/sessions';
import type { SignableAccount } from '@/services/walletconnect/signableAccounts';
import type { Namespace, WalletConnectProposalEvent } from '@/services/walletconnect/types';

interface ReportedProposal {
  proposer?: { publicKey: string; metadata: unknown };
  requiredNamespaces?: unknown;
  optionalNamespaces?: unknown;
}

/** Checks the types of all fields, as the library doesn't. */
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
      // The key of a namespace can be a chain id, if it has only one chain
      const chainIds = key.includes(':') ? [key] : filterStrings(chains);
      return [
        key,
        { chains: chainIds, methods: filterStrings(methods), events: filterStrings(events) },
      ];
    }),
  );
}

/** The requested chains or methods of all namespaces without duplicates, the required ones first. */
export function requestedIn(proposal: WalletConnectProposalEvent, what: 'chains' | 'methods') {
  const { requiredNamespaces, optionalNamespaces } = proposal;
  const namespaces = [...Object.values(requiredNamespaces), ...Object.values(optionalNamespaces)];
  return [...new Set(namespaces.flatMap((namespace) => namespace[what] ?? []))];
}

/** The chains of the session: all requested ones, even if unknown, or both of the wallet's if none is requested. */
export function offeredChains(proposal: WalletConnectProposalEvent): string[] {
  const { requiredNamespaces, optionalNamespaces } = proposal;
  const requested = [requiredNamespaces, optionalNamespaces].flatMap(
    ({ algorand }) => algorand?.chains ?? [],
  );
  return requested.length > 0 ? [...new Set(requested)] : DEFAULT_NAMESPACES.algorand.chains;
}

/**
 * Shares each account only on the chains where the wallet can sign for it. Throws if a required chain, or every chain,
 * would have none.
 */
export function supportedNamespaces(
  proposal: WalletConnectProposalEvent,
  accounts: readonly SignableAccount[],
) {
  const accountsOn = (chain: string) => {
    const networkId = getNetworkByChainId(chain);
    return accounts
      .filter(({ networks }) => !networkId || networks.includes(networkId))
      .map(({ account }) => formatAccountAddress(chain, account.address));
  };
  const offered = offeredChains(proposal);
  const chains = offered.filter((chain) => accountsOn(chain).length > 0);
  const needed = chains.length > 0 ? proposal.requiredNamespaces.algorand?.chains : offered;
  const missing = needed?.find((chain) => !chains.includes(chain));
  if (missing)
    throw new Error(
      `The dApp asks for an account on ${getNetworkNameByChainId(missing)}, where this wallet can't sign for the selected ones.`,
    );
  return {
    algorand: { ...DEFAULT_NAMESPACES.algorand, chains, accounts: chains.flatMap(accountsOn) },
  };
}
