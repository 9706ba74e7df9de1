/*
 * Takes an ARC-0090 link from its text to an open screen, and resolves to false if it is refused
 * or the user cancels. The link is parsed, its network resolved and its values validated before
 * the user is asked to switch; only then is a route opened. The helpers at the end turn the parsed
 * strings into screen parameters, and rely on that validation when they convert to `number`.
 * Exceptions are left to the caller, `DeepLinkService.handleUrl`.
 */
import type { NetworkId } from '@/services/network/networks';
import { resolveNetworkFromAuthority } from './arc0090/networks';
import { getArc0090UriType, parseArc0090Uri } from './arc0090/parser';
import type { ApplUri, Arc0090ParsedUri, KeyregUri, PaymentUri } from './arc0090/types';
import {
  validateApplUri,
  validateKeyregUri,
  validatePaymentUri,
  validateQueryId,
  type Validation,
} from './arc0090/validation';
import {
  ensureCorrectNetwork,
  navigateToRoute,
  openPayment,
  refuse,
  refuseAsUnknown,
} from './linkHost';
import type { LinkHost, LinkRoute } from './types';

/** Validates the link, switches the network if needed, and opens the screen where the user decides. */
export async function handleArc0090Uri(host: LinkHost, link: string): Promise<boolean> {
  console.log(`[DeepLink] ARC-0090 link of the type ${getArc0090UriType(link)}`);
  const uri = parseArc0090Uri(link);
  if (!uri) return refuseAsUnknown();

  const networkId = resolveNetworkFromAuthority(uri.network, uri.scheme);
  if (!networkId) {
    return refuse(
      'Unknown Network',
      'This request is for a network that Zun Wallet does not support.',
    );
  }
  // Validate first, so that the user isn't asked to switch the network for an invalid link
  const [title, { valid, errors }] = validate(uri);
  if (!valid) return refuse(title, errors.join('\n'));
  // Leaves the network to `openPayment`, which skips the switch if a scanned code only names a
  // recipient and the form already has a chosen token.
  if (uri.type === 'payment') return openPayment(host, paymentParams(uri), networkId);
  if (!(await ensureCorrectNetwork(host, networkId))) return false;
  // Pass the network to the screen, as another link may change the active one
  return navigateToRoute(host, await routeOf(uri, networkId, host));
}

/**
 * Without a default case, a new URI type fails to compile here under strict checks until it gets
 * its own validation.
 */
function validate(uri: Arc0090ParsedUri): [title: string, Validation] {
  switch (uri.type) {
    case 'payment':
      return ['Invalid Payment Request', validatePaymentUri(uri)];
    case 'keyreg':
      return ['Invalid Key Registration Request', validateKeyregUri(uri)];
    case 'appl':
      return ['Invalid Application Call Request', validateApplUri(uri)];
    case 'app-query':
      return ['Invalid Deep Link', validateQueryId('application', uri.appId)];
    case 'asset-query':
      return ['Invalid Deep Link', validateQueryId('asset', uri.assetId)];
  }
}

/**
 * Runs after `ensureCorrectNetwork`, so the wallet is set up by then. It is only async because an
 * asset query has to read the active account.
 */
async function routeOf(
  uri: Exclude<Arc0090ParsedUri, PaymentUri>,
  networkId: NetworkId,
  host: LinkHost,
): Promise<LinkRoute> {
  switch (uri.type) {
    case 'keyreg':
      return { screen: 'KeyregConfirm', params: { ...keyregParams(uri), networkId } };
    case 'appl':
      return { screen: 'AppCallConfirm', params: { ...callParams(uri), networkId } };
    case 'app-query': {
      const params = { appId: Number(uri.appId), queryParams: uri.params, networkId };
      return { screen: 'AppInfoModal', params };
    }
    case 'asset-query': {
      const assetId = Number(uri.assetId);
      const accountId = (await host.readWallet())?.activeAccountId;
      const params = { assetId, assetName: `Asset ${assetId}`, accountId, networkId };
      return { tab: 'Home', screen: 'AssetDetail', params };
    }
  }
}

/**
 * Keeps a missing value undefined, as `Number(undefined)` would be NaN.
 */
const integer = (digits?: string) => (digits === undefined ? undefined : Number(digits));

/**
 * The amount stays a string, as the validation allows up to 10^16, which is beyond the integers
 * that `number` holds exactly. An asset of "0" becomes undefined and so means a payment in coins,
 * while "31" is kept. If both notes are present, `xnote` wins.
 */
function paymentParams({ address, params }: PaymentUri) {
  const { amount, asset, label, fee, note, xnote } = params;
  return {
    recipient: address || undefined,
    amount,
    asset: Number(asset) > 0 ? asset : undefined,
    note: xnote || note,
    isXnote: Boolean(xnote),
    label,
    fee,
  };
}

/**
 * For an offline registration, the keys and rounds are all undefined here, as `validateKeyregUri`
 * refuses it otherwise.
 */
function keyregParams({ address, isOnline, params }: KeyregUri) {
  const { votekey, selkey, sprfkey, note, xnote } = params;
  return {
    address,
    isOnline,
    votekey,
    selkey,
    sprfkey,
    votefst: integer(params.votefst),
    votelst: integer(params.votelst),
    votekd: integer(params.votekd),
    fee: integer(params.fee),
    note: xnote || note,
  };
}

/**
 * The method stays apart from `args`, although `validateApplUri` counts it as one of the
 * arguments. With app=7&app=9, `appId` is 7 and `foreignApps` is [9].
 */
function callParams({ address, params }: ApplUri) {
  const [appId, ...foreignApps] = params.app;
  return {
    senderAddress: address,
    appId: Number(appId),
    foreignApps: foreignApps.map(Number),
    method: params.method || undefined,
    args: params.arg,
    boxes: params.box,
    foreignAssets: params.asset.map(Number),
    foreignAccounts: params.account,
    fee: integer(params.fee),
    note: params.xnote || params.note,
  };
}
