import { universalLinkSite } from '@/platform/environment';
import { NetworkId } from '@/services/network/networks';
import { explainFailure } from '@/services/transactions/explainFailure';
import { isWalletConnectUri } from '@/services/walletconnect/uri';
import { decodeAgain, splitQuery } from '@/utils/uris/query';
import { checkNotes } from './arc0090/validation';
import {
  ensureWalletReady,
  navigateToRoute,
  openPayment,
  refuse,
  refuseAsUnknown,
} from './linkHost';
import type { LinkHost } from './types';

/** Connects to the relay or bridge. The dApp's proposal then opens its own screen. */
export async function handleWalletConnectUri(host: LinkHost, link: string): Promise<boolean> {
  if (!isWalletConnectUri(link)) return refuseAsUnknown();
  if (!(await ensureWalletReady(host))) return false;
  try {
    await host.pair(link);
    return true;
  } catch (failure) {
    const error = (failure instanceof Error && explainFailure(failure)) || 'Failed to connect';
    if (await host.whenReady()) host.open({ screen: 'WalletConnectError', params: { error } });
    return false;
  }
}

/** A URL of the wallet's website that contains a WalletConnect link. */
export function handleUniversalLink(host: LinkHost, link: string): Promise<boolean> {
  const { path, query } = splitQuery(link.split('#', 1)[0]!);
  const site = path.slice(0, universalLinkSite.length);
  const isOurs =
    site.toLowerCase() === universalLinkSite.toLowerCase() && path.startsWith('/wc', site.length);
  const uri = query.get('uri')?.[0];
  if (!isOurs) return refuseAsUnknown();
  // Otherwise it only opens the wallet, as the request itself arrives through its session
  return uri ? handleWalletConnectUri(host, decodeAgain(uri)) : Promise.resolve(false);
}

type Parameter = (name: string) => string | undefined;

/** "zun://" links that are no ARC-0090 URIs, by the word after the slashes. */
const zunLinks = new Map<string, (host: LinkHost, parameter: Parameter) => Promise<boolean>>([
  [
    'send',
    async (host, parameter) => {
      const [recipient, amount, note] = ['to', 'amount', 'note'].map(parameter);
      const payment = { recipient, amount, note };
      const objection = checkNotes(payment);
      if (objection) return refuse('Invalid Payment Request', objection);
      return openPayment(host, payment, NetworkId.ZUN_MAINNET);
    },
  ],
  [
    'receive',
    (host, parameter) => {
      // It becomes a part of the page's title, where any other text would pass for the wallet's own
      const name = parameter('assetName') ?? '';
      const params = { assetName: host.isAssetName(name) ? name : undefined };
      return navigateToRoute(host, { tab: 'Home', screen: 'Receive', params });
    },
  ],
  ['connect', (host, parameter) => handleWalletConnectUri(host, parameter('wc_uri') ?? '')],
]);

/** Returns undefined for an ARC-0090 URI, which can have the same scheme. */
export function handleLegacyZunUri(host: LinkHost, link: string): Promise<boolean> | undefined {
  if (!link.startsWith('zun://')) return undefined;
  const { path, query } = splitQuery(link.slice('zun://'.length));
  return zunLinks.get(path)?.(host, (name) => query.get(name)?.at(-1));
}
