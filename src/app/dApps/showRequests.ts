import { type RootRoute, rootStack } from '@/app/rootStack';
import { declineRequest, showRequestClosed } from '@/screens/walletconnect/request/responses';
import { requestKey } from '@/services/walletconnect/requests/TransactionRequestQueue';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import type { WalletConnectService } from '@/services/walletconnect/WalletConnectService';

/** Both the request screen and the signing screen that takes its place carry their request's key. */
const keyOf = ({ params }: RootRoute) => (params as { requestKey?: string })?.requestKey;

/**
 * Keeps the root stack and the request desk in step: the request whose turn it is has one screen, no other has
 * any, and leaving that screen in whatever way rejects the request. Gives the function that stops it.
 */
export function showRequests(service: WalletConnectService): () => void {
  let shown: WalletConnectRequestEvent | undefined;

  function syncRootStack() {
    const routes = rootStack.routes();
    if (!routes) return;
    const others = routes.filter((route) => !keyOf(route));
    const { currentRequest } = service;
    const canOpen = currentRequest === shown || rootStack.canOpenScreen(others);
    const request = canOpen ? currentRequest : undefined;
    if (request === shown) {
      const wasClosed = request && !routes.some((route) => keyOf(route) === requestKey(request));
      if (wasClosed) void declineRequest(request);
      return;
    }
    if (shown && !service.requests.isAnswered(shown)) showRequestClosed();
    shown = request;
    // Each refusal leaves an error screen, and a dApp must not be able to pile them up
    const outdated = others.filter(({ name }) => name === 'WalletConnectError').slice(0, -1);
    const kept = others.filter((route) => !outdated.includes(route));
    if (!request) return rootStack.show(kept);
    const params = { requestEvent: request, requestKey: requestKey(request) };
    rootStack.show([...kept, { name: 'WalletConnectTransactionRequest', params }]);
  }

  const stops = [
    service.events.on('request_changed', syncRootStack),
    rootStack.onChange(syncRootStack),
  ];
  return () => stops.forEach((stop) => stop());
}
