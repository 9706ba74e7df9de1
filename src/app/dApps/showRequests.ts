import { navigationRef } from '@/app/navigationRef';
import { type RootRoute, rootStack } from '@/app/rootStack';
import { declineRequest, showRequestClosed } from '@/screens/walletconnect/request/responses';
import { requestKey } from '@/services/walletconnect/requests/TransactionRequestQueue';
import type { WalletConnectRequestEvent } from '@/services/walletconnect/types';
import type { WalletConnectService } from '@/services/walletconnect/WalletConnectService';

/** The request screen, and the signing screen that replaces it, have this key in their parameters. */
const keyOf = ({ params }: RootRoute) => (params as { requestKey?: string })?.requestKey;

/**
 * Shows the current dApp request on a screen in the root stack, and closes the screen when the request has ended.
 * If the user closes the screen, the request is rejected. If Android closes the app's window, the next one shows it again.
 */
export function showRequests(service: WalletConnectService): void {
  let shown: WalletConnectRequestEvent | undefined;
  let window = navigationRef.current;

  function syncRootStack() {
    const routes = rootStack.routes();
    if (!routes) return;
    if (window !== navigationRef.current) shown = undefined;
    window = navigationRef.current;
    const others = routes.filter((route) => !keyOf(route));
    const { currentRequest } = service;
    const canOpen = currentRequest === shown || rootStack.canOpenScreen(others);
    const request = canOpen ? currentRequest : undefined;
    if (request === shown) {
      const wasClosed = request && !routes.some((route) => keyOf(route) === requestKey(request));
      if (wasClosed) void declineRequest(request);
      return;
    }
    shown = request;
    // Each rejected request leaves an error screen. Only the last one is kept, so that a dApp can't open many of them
    const outdated = others.filter(({ name }) => name === 'WalletConnectError').slice(0, -1);
    const kept = others.filter((route) => !outdated.includes(route));
    if (!request) return rootStack.show(kept);
    const params = { requestEvent: request, requestKey: requestKey(request) };
    rootStack.show([...kept, { name: 'WalletConnectTransactionRequest', params }]);
  }

  service.events.on('request_changed', syncRootStack);
  service.events.on('requests_unanswered', (requests) =>
    showRequestClosed(shown !== undefined && !requests.includes(shown)),
  );
  rootStack.onChange(syncRootStack);
}
