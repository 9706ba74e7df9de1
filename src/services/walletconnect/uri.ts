/**
 * A link is "wc:<topic>@<version>?<query>". Apps on Android write "wc://". The query contains a key, so links must not be
 * logged or stored.
 */
interface ParsedUri {
  topic?: string;
  version?: string;
  params?: Record<string, string>;
}

export interface WalletConnectV1Config {
  topic: string;
  version: string;
  bridge: string;
  /** 32 bytes in hexadecimal. */
  key: string;
}

/** A link with this path only opens the wallet. The request itself arrives through the session. */
const REQUEST_PATH = /@\d+\/wc\?/i;
/** For requests, version 1 dApps open the link of the connection again, without its query. */
const V1_REQUEST = /^wc:[^?]+@1$/;

const BRIDGE =
  /^(?:http|ws)s?:\/\/([^:/?]{1,253})(?::(\d{1,5}))?(?:[/?](?:[\w.~!$&'()*+,;=:@/?-]|%[0-9a-fA-F]{2})*)?$/;

export const isWalletConnectUri = (text: string): boolean => text.startsWith('wc:');

export function parseWalletConnectUri(uri: string): ParsedUri {
  if (!isWalletConnectUri(uri)) return {};
  const [path = '', query = ''] = uri.replace(/^wc:(\/\/)?/, '').split('?');
  const [topic, version] = path.split('@');
  return { topic, version, params: readQuery(query) };
}

/** On phones, URLSearchParams throws for invalid percent-encoding. */
function readQuery(query: string): Record<string, string> {
  try {
    return Object.fromEntries(new URLSearchParams(query));
  } catch {
    return {};
  }
}

export function detectWalletConnectVersion(uri: string): 1 | 2 | undefined {
  const { version, params } = parseWalletConnectUri(uri);
  if (version === '1') return 1;
  if (version === '2') return 2;
  if (params?.bridge && params.key) return 1;
  return params?.['relay-protocol'] || params?.symKey ? 2 : undefined;
}

export const isWalletConnectPairingUri = (uri: string): boolean =>
  isWalletConnectUri(uri) && /[?&]relay-protocol=/i.test(uri) && !REQUEST_PATH.test(uri);

export function isWalletConnectRequestUri(uri: string): boolean {
  const { params = {} } = parseWalletConnectUri(uri);
  return (
    V1_REQUEST.test(uri) ||
    (REQUEST_PATH.test(uri) && 'requestId' in params && 'sessionTopic' in params)
  );
}

/** Undefined if a part is invalid. The topic is used in a storage key, and the bridge as a URL. */
export function parseWalletConnectV1Uri(uri: string): WalletConnectV1Config | undefined {
  if (detectWalletConnectVersion(uri) !== 1) return undefined;
  const {
    topic = '',
    version,
    params: { bridge: encoded = '', key = '' } = {},
  } = parseWalletConnectUri(uri);
  if (!version || !/^[\w.-]{1,128}$/.test(topic) || !/^[0-9a-f]{64}$/i.test(key)) return undefined;
  try {
    const bridge = decodeURIComponent(encoded); // some dApps encode it twice
    return isValidBridgeUrl(bridge) ? { topic, version, bridge, key } : undefined;
  } catch {
    return undefined;
  }
}

/** On Android, a WebSocket with a URL that can't be parsed crashes the app, and no `catch` can prevent that. */
function isValidBridgeUrl(bridge: string): boolean {
  const [, host, port = '1'] = BRIDGE.exec(bridge) ?? [];
  if (!host || Number(port) < 1 || Number(port) > 65_535) return false;
  return host.split('.').every((label) => /^[a-z0-9]([a-z0-9-]{0,61}[a-z0-9])?$/i.test(label));
}
