import { navigationRef } from '@/app/navigationRef';
import { type RootRoute, rootStack } from '@/app/rootStack';
import type { RouteParamList } from '@/navigation/routes';
import { beforeWalletReset } from '@/services/reset/cleanups';
import { explainFailure } from '@/services/transactions/explainFailure';
import type { WalletConnectService } from '@/services/walletconnect/WalletConnectService';

type ProposalParams = RouteParamList['WalletConnectSessionProposal'];

const PROPOSAL = 'WalletConnectSessionProposal';
/** Screens that are no longer needed once the dApp has responded to a link. */
const CLOSED_BY_PROPOSALS = [
  'QRScanner',
  'WalletConnectPairing',
  'WalletConnectError',
  'WalletConnectSessions',
];

const paramsOf = ({ name, params }: RootRoute) =>
  name === PROPOSAL ? (params as ProposalParams) : undefined;

/**
 * Shows each proposal on a new screen, so that its content never changes while the user is about to press a button. If Android
 * closes the app's window meanwhile, the next one shows it again.
 */
export function showProposals({ events }: WalletConnectService): void {
  /** Each opens its screen as soon as that is possible, and returns whether it is no longer needed. */
  let pending: (() => boolean)[] = [];
  const openPending = () => (pending = pending.filter((open) => !open()));

  function open(route: RootRoute, isOutdated: (other: RootRoute) => boolean) {
    let window: typeof navigationRef.current = null;
    pending.push(() => {
      const routes = rootStack.routes();
      if (!routes) return false;
      if (window === navigationRef.current)
        return !routes.some(({ params }) => params === route.params);
      const others = routes.filter((other) => !isOutdated(other));
      if (!rootStack.canOpenScreen(others)) return false;
      rootStack.show([...others, route]);
      window = navigationRef.current;
      return route.name !== PROPOSAL;
    });
    openPending();
  }

  rootStack.onChange(openPending);
  beforeWalletReset(async () => void (pending = []));
  events.on('session_proposal', (proposal) =>
    open(
      { name: PROPOSAL, params: { proposal } },
      (other) =>
        CLOSED_BY_PROPOSALS.includes(other.name) || paramsOf(other)?.proposal?.id === proposal.id,
    ),
  );
  // The version 1 client only has one connection, so earlier proposals are outdated
  events.on('v1_session_request', (sessionRequest) =>
    open(
      { name: PROPOSAL, params: { version: 1, sessionRequest } },
      (other) => CLOSED_BY_PROPOSALS.includes(other.name) || paramsOf(other)?.version === 1,
    ),
  );
  // The list shows that the dApp is connected
  events.on('connected_already', () =>
    open({ name: 'WalletConnectSessions' }, ({ name }) => CLOSED_BY_PROPOSALS.includes(name)),
  );
  events.on('connection_error', (failure) => {
    // The error only matters while the user is still connecting
    const isConnecting = (route: RootRoute) =>
      ['QRScanner', 'WalletConnectPairing'].includes(route.name) || paramsOf(route)?.version === 1;
    if (!rootStack.routes()?.some(isConnecting)) return;
    const error = (failure instanceof Error && explainFailure(failure)) || 'Connection failed';
    open(
      { name: 'WalletConnectError', params: { error } },
      (other) =>
        ['WalletConnectPairing', 'WalletConnectError'].includes(other.name) ||
        paramsOf(other)?.version === 1,
    );
  });
}
