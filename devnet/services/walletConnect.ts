import type { Routes } from '../http/routes.ts';
import { bridge } from '../walletconnect/bridge.ts';
import { relay } from '../walletconnect/relay.ts';
import type { World } from '../world.ts';

/** What stands between a wallet and an application, in both versions of the protocol. */
export const walletConnectRoutes = (_world: World): Routes => ({
  'WS /wc/relay': relay(),
  'WS /wc/bridge': bridge(),
});
