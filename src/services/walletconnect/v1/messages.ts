import { walletConnect } from '@/platform/environment';
import { USER_REJECTED } from '@/services/walletconnect/config';
import { sanitizeMetadata } from '@/services/walletconnect/sessions';
import type { PeerMetadata, SignedEntries } from '@/services/walletconnect/types';
import { errorMessage } from '@/utils/errors/errorMessage';
import { parseJson } from '@/utils/json/parseJson';
import { decryptMessage, encryptMessage, type WalletConnectV1Envelope } from './encryption';

/** Algorand's main network. Version 1 has no chain id for the Zun network. */
export const DEFAULT_CHAIN_ID = 416001;

/** The wallet introduces itself as this other wallet, as version 1 dApps are written for it. */
export const DEFAULT_PEER_META: PeerMetadata = {
  name: 'Ruru Wallet',
  description: 'Ruru Wallet: Simply the best Algorand wallet',
  url: walletConnect.v1PeerSite,
  icons: [128, 192, 512].map(
    (size) => `${walletConnect.v1PeerIcons}/app-icons/Ruru-walletconnect-${size}.png`,
  ),
};

/** Every message to the dApp contains its topic. */
const MAX_TOPIC_LENGTH = 128;

export interface RpcRequest {
  id: number;
  method: string;
  params?: unknown;
  /** The HMAC of the message in lower case, so that a repeated message always has the same one. */
  seal: string;
}

export const encryptResponse = (message: object, key: string): string =>
  JSON.stringify(encryptMessage(JSON.stringify(message), key));

export function parseEncryptedPayload(payload: string): WalletConnectV1Envelope | undefined {
  const { data, hmac, iv } = Object(parseJson(payload));
  if ([data, hmac, iv].every((part) => part && typeof part === 'string')) return { data, hmac, iv };
  console.warn('WC v1 Protocol: Invalid encrypted payload structure');
  return undefined;
}

/** Undefined if the message can't be decrypted with the key or isn't a request. */
export function decryptRequest(
  envelope: WalletConnectV1Envelope,
  key: string,
): RpcRequest | undefined {
  try {
    const message = Object(parseJson(decryptMessage(envelope, key)));
    const { id, jsonrpc, method, params } = message;
    const hasId = id && (typeof id === 'number' || typeof id === 'string');
    if (hasId && jsonrpc && method && typeof method === 'string')
      return { id, method, params, seal: envelope.hmac.toLowerCase() } as RpcRequest;
    if (!('result' in message || 'error' in message)) {
      console.warn('WC v1 Protocol: Invalid JSON-RPC request structure');
    }
  } catch (error) {
    console.warn('WC v1 Protocol: Failed to decrypt request', errorMessage(error));
  }
  return undefined;
}

const firstParameter = ({ params }: RpcRequest): unknown =>
  Array.isArray(params) ? params[0] : undefined;

export function parseSessionRequest(request: RpcRequest) {
  const { peerId, peerMeta, chainId } = Object(firstParameter(request)) as Record<string, unknown>;
  if (!peerId || typeof peerId !== 'string' || peerId.length > MAX_TOPIC_LENGTH) {
    throw new Error('Invalid session request');
  }
  return {
    peerId,
    peerMeta: sanitizeMetadata(peerMeta),
    chainId: (typeof chainId === 'number' && chainId) || DEFAULT_CHAIN_ID,
  };
}

export const endsSession = (request: RpcRequest): boolean =>
  request.method === 'wc_sessionUpdate' && Object(firstParameter(request)).approved === false;

/** The entries of a well-formed signing request. */
export function extractTransactionsFromRequest(request: RpcRequest): unknown[] | undefined {
  const entries = firstParameter(request);
  if (!Array.isArray(entries) || entries.length === 0) return undefined;
  return entries.every((entry) => entry?.txn && typeof entry.txn === 'string')
    ? entries
    : undefined;
}

export const createSessionApprovalResponse = (
  id: number,
  { chainId, accounts, clientId }: { chainId: number; accounts: string[]; clientId: string },
) => ({
  id,
  jsonrpc: '2.0',
  result: {
    approved: true,
    chainId,
    networkId: chainId,
    accounts,
    rpcUrl: '',
    peerId: clientId,
    peerMeta: DEFAULT_PEER_META,
  },
});

export const createSessionUpdateMessage = (update: {
  approved: boolean;
  chainId: number | null;
  accounts: string[] | null;
}) => ({ id: Date.now(), jsonrpc: '2.0', method: 'wc_sessionUpdate', params: [update] });

export const createSignTxnResponse = (id: number, result: SignedEntries) => ({
  id,
  jsonrpc: '2.0',
  result,
});

export const createErrorResponse = (id: number, message: string) => ({
  id,
  jsonrpc: '2.0',
  error: { code: USER_REJECTED.code, message },
});
