/*
 * Turns the text of an ARC-0090 link into a typed object, without dialogs, network access or kept
 * state. The text is first cut into scheme, network, path and query; path and query then decide
 * the type, and the type decides which parameters are read. A malformed address or id in the path
 * makes the whole result undefined, while numbers stay strings whose size is checked later, in
 * `validation.ts`.
 */
import { isValidAddress } from '@/utils/codecs/address';
import { decodeAgain, type Query, splitQuery } from '@/utils/uris/query';
import {
  type Arc0090Authority,
  type Arc0090ParsedUri,
  type Arc0090Scheme,
  arc0090Schemes,
  type TransactionParams,
  ZERO_ADDRESS,
} from './types';

const SCHEME = new RegExp(`^(${arc0090Schemes.join('|')})://`, 'i');
/**
 * Also takes the slash after the network, so that the rest starts with the path:
 * "net:mainnet/KC7Y…" leaves "KC7Y…".
 */
const AUTHORITY = /^(gh|net):([^/?]*)\/?/;
const ASSET_FIELDS =
  'total decimals frozen unitname assetname url metadatahash manager reserve freeze clawback';

/**
 * False for an empty text, a sign or a decimal point, so `BigInt` accepts what passes and `Number`
 * doesn't turn it into NaN.
 */
export const isDigits = (text: string): boolean => /^[0-9]+$/.test(text);

/** Also true for legacy links, which `handleLegacyZunUri` opens. */
export const isArc0090Uri = (text: string): boolean => SCHEME.test(text);

/**
 * On Android, some dApps open such a link only to bring the wallet up, mostly for a request. That arrives through their
 * session.
 */
export const onlyOpensWallet = (link: string): boolean =>
  /^algorand:\/\/(\?browser=[^&]*)?$/.test(link);

/**
 * Checks no address or id, so it also names a type for links that `parseArc0090Uri` rejects. The
 * result is one of five fixed words or undefined, and no text of the link, so it can be logged.
 */
export function getArc0090UriType(text: string): Arc0090ParsedUri['type'] | undefined {
  const parts = parseSchemeAndAuthority(text);
  return parts && typeOf(parts.path, parts.query);
}

/**
 * Reads, for example, "zun://net:mainnet/KC7Y…?amount=1000000&note=Lunch" (a payment, in base units),
 * "zun://KC7Y…?type=keyreg" or "algorand://app/7?global=Zw" (a query). Undefined if the address, the application id or
 * the asset id is malformed.
 */
export function parseArc0090Uri(uri: string): Arc0090ParsedUri | undefined {
  const parts = parseSchemeAndAuthority(uri);
  if (!parts) return undefined;
  const { path, query, ...common } = parts;
  const type = typeOf(path, query);
  const { all, first, digits, text } = createReader(query);

  if (type === 'app-query') {
    const appId = path.slice('app/'.length);
    const params = {
      box: first('box'),
      global: first('global'),
      local: first('local'),
      algorandaddress: first('algorandaddress', isValidAddress),
      tealcode: query.has('tealcode') || undefined,
    };
    // Also undefined for "app/" and "app/7/x", which leave an empty text and "7/x".
    return isDigits(appId) ? { ...common, type, appId, params } : undefined;
  }
  if (type === 'asset-query') {
    const assetId = path.slice('asset/'.length);
    const requested = ASSET_FIELDS.split(' ').filter((field) => query.has(field));
    const params = Object.fromEntries(requested.map((field) => [field, true as const]));
    return isDigits(assetId) ? { ...common, type, assetId, params } : undefined;
  }

  const address = path;
  // A payment or an application call may come without an address, but a key registration needs
  // one. An address that is present must be valid in all three.
  if (address ? !isValidAddress(address) : type === 'keyreg') return undefined;
  const shared: TransactionParams = {
    fee: digits('fee'),
    note: text('note'),
    xnote: text('xnote'),
  };

  if (type === 'keyreg') {
    const keys = { votekey: first('votekey'), selkey: first('selkey'), sprfkey: first('sprfkey') };
    const rounds = { votefst: digits('votefst'), votelst: digits('votelst') };
    const params = { ...shared, ...keys, ...rounds, votekd: digits('votekd') };
    // Both keys must be present and non-empty to count as online. With just one, the URI counts as
    // offline, and `validateKeyregUri` then refuses it because of the leftover key.
    return { ...common, type, address, params, isOnline: Boolean(keys.votekey && keys.selkey) };
  }
  if (type === 'appl') {
    // The order matters: app=7&app=9 calls 7 and passes 9 as a foreign application.
    const [appId, ...foreignApps] = all('app').filter(isDigits);
    if (!appId) return undefined;
    return {
      ...common,
      type,
      address: address || ZERO_ADDRESS,
      params: {
        ...shared,
        app: [appId, ...foreignApps],
        method: first('method'),
        arg: all('arg'),
        box: all('box'),
        asset: all('asset').filter(isDigits),
        account: all('account').filter(isValidAddress),
      },
    };
  }
  const payment = { amount: digits('amount'), asset: first('asset'), label: text('label') };
  return { ...common, type, address, params: { ...shared, ...payment } };
}

function parseSchemeAndAuthority(text: string) {
  // The fragment is cut off first, so that it can't end up in the value of the last parameter.
  const [uri = '', fragment] = text.split('#', 2);
  const [start, scheme] = SCHEME.exec(uri) ?? [];
  if (!start || !scheme) return undefined;
  // QR codes in alphanumeric mode only contain capitals, also in the parameter names
  const isUpperCase = scheme === scheme.toUpperCase();
  // Values and the path keep their case: after a scheme in capitals, "?AMOUNT=5&NOTE=Hi" becomes
  // "?amount=5&note=Hi".
  const remainder = uri
    .slice(start.length)
    .replace(/[?&][^=&]+/g, (name) => (isUpperCase ? name.toLowerCase() : name));
  const [authority = '', prefix, value = ''] = AUTHORITY.exec(remainder) ?? [];
  const network: Arc0090Authority = prefix
    ? { type: prefix === 'gh' ? 'genesis-hash' : 'network-alias', value }
    : { type: 'none' };
  return {
    scheme: scheme.toLowerCase() as Arc0090Scheme,
    network,
    fragment: fragment || undefined,
    ...splitQuery(remainder.slice(authority.length)),
  };
}

/**
 * The path takes precedence over the `type` parameter, and an unrecognised `type` is read as a
 * payment.
 */
function typeOf(path: string, query: Query): Arc0090ParsedUri['type'] {
  if (path.startsWith('app/')) return 'app-query';
  if (path.startsWith('asset/')) return 'asset-query';
  const type = query.get('type')?.[0];
  return type === 'keyreg' || type === 'appl' ? type : 'payment';
}

function createReader(query: Query) {
  const all = (name: string) => [...(query.get(name) ?? [])];
  const first = (name: string, isValid?: (value: string) => boolean) => {
    const value = query.get(name)?.[0];
    // Only the first of several values counts: with fee=x&fee=5, `digits` gives undefined and not
    // 5.
    return value === undefined || !isValid || isValid(value) ? value : undefined;
  };
  return {
    all,
    first,
    digits: (name: string) => first(name, isDigits),
    text(name: string) {
      const value = first(name);
      return value && decodeAgain(value);
    },
  };
}
