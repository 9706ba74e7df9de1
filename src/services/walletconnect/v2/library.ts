import '@/platform/runtime/walletConnectSupport';
import { Core } from '@walletconnect/core';
import { SignClient } from '@walletconnect/sign-client';
import { buildApprovedNamespaces, createLogger, decrypt, getSdkError } from '@walletconnect/utils';

import { walletConnect } from '@/platform/environment';
import { WALLET_METADATA } from '@/services/walletconnect/config';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { ClientStorage } from './ClientStorage';

const RETRY_DELAY_MS = 5_000;
const MAX_UNSUBSCRIBE_WAIT_MS = 5_000;

/** A phone needs ten seconds to read a million characters. Each dApp may keep it busy for a tenth of the time. */
const CHARACTERS_PER_MS = 10;
/** What handling a message costs besides, in characters: the library writes to the storage several times. */
const OVERHEAD = 10_000;
/** In characters. The longest request that the wallet can show has 1.4 million. */
const MAX_BURST = 2_000_000;
/** A phone can't store what is nested 512 times. */
const MAX_NESTING = 100;

/** The requests of dApps that the wallet handles. For a sign-in, the library would store another key each time. */
const REQUESTS = [
  'wc_pairingDelete',
  'wc_pairingPing',
  'wc_sessionDelete',
  'wc_sessionExtend',
  'wc_sessionPing',
  'wc_sessionPropose',
  'wc_sessionRequest',
];

/**
 * An encrypted message in Base64, which begins with a zero for its type. The relay could write the same one in other ways, and so
 * repeat an old request: the library recognises it only by its text.
 */
const ENCRYPTED = /^A[A-P][^=]*={0,2}$/;

type Client = Awaited<ReturnType<typeof SignClient.init>>;
type Core = Client['core'];
export type Provider = Awaited<ReturnType<typeof startProvider>>;

/**
 * Only this module imports the library, which is large: load it with `import()`. Doesn't wait for the connection to the
 * relay.
 */
export async function startProvider(storage: ClientStorage) {
  const projectId = walletConnect.projectId.trim();
  if (!projectId) {
    throw new Error('The project id is not configured: set EXPO_PUBLIC_WALLETCONNECT_PROJECT_ID');
  }
  if (projectId === 'PLACEHOLDER_WALLETCONNECT_PROJECT_ID') {
    console.warn('WalletConnect has a placeholder project id: configure a real one');
  }
  // Otherwise the core is a global object, and the next wallet after a reset would get the old one with its keys
  Object.assign(process.env, { DISABLE_GLOBAL_CORE: 'true' });
  // Otherwise the library would write every message several times to a log in memory, and fail if it is longer than 1 MB
  const logger = createLogger({ logger: 'silent', name: '' });
  const core = new Core({
    projectId,
    relayUrl: walletConnect.relay,
    storage,
    logger,
    telemetryEnabled: false,
  });
  // Both would send requests to another server: one in spite of `telemetryEnabled`, one for a result that we don't use
  core.eventClient.init = async () => {};
  core.verify.resolve = async () => ({ origin: '' });
  surviveRelayErrors(core);
  ignoreExcess(core);
  ignoreInvalidMessages(core);
  forgetParameters(core);
  confirmRejections(core);
  limitUnsubscribing(core);
  const client = await SignClient.init({
    core,
    logger,
    metadata: WALLET_METADATA,
    // In the library's queue, one unanswered request would block those of all dApps
    signConfig: { disableRequestQueue: true },
  });
  answerPingsInBackground(client);
  retryApprovals(client, storage);
  return { client, buildApprovedNamespaces, getSdkError };
}

/**
 * An error in a socket's listener, or one for which nobody listens, would end the app. The library causes them if the relay
 * sends something else than it should, or refuses a connection that was already replaced: with a wrong clock on a slow network.
 */
function surviveRelayErrors({ relayer }: Core): void {
  const hooks = relayer as never as { registerProviderListeners(): void };
  const listen = hooks.registerProviderListeners;
  hooks.registerProviderListeners = () => {
    listen();
    const provider = relayer.provider as typeof relayer.provider & {
      onPayload(frame: unknown): void;
    };
    provider.on('error', () => {});
    const { onPayload } = provider;
    provider.onPayload = (frame) => {
      const { id, params } = Object(frame);
      if (!['bigint', 'number', 'string'].includes(typeof id)) return;
      // The library emits an event with the id of the subscription. With another name, the relay could repeat old messages
      onPayload.call(provider, { ...Object(frame), params: { ...params, id: '' } });
    };
  };
}

/** A dApp could send so much that the phone is busy for hours, also after each start. What exceeds its share is lost. */
function ignoreExcess({ relayer: { messages } }: Core): void {
  /** By topic: when the phone will have read everything without hurry. */
  const readAt = new Map<string, number>();
  const isKnown = messages.has;
  messages.has = (topic, text) => {
    const now = performance.now();
    const end =
      Math.max(now, readAt.get(topic) ?? now) + (text.length + OVERHEAD) / CHARACTERS_PER_MS;
    if (end - now > MAX_BURST / CHARACTERS_PER_MS) return true;
    readAt.set(topic, end);
    return isKnown(topic, text);
  };
}

/** The library would keep the parameters of all requests for a month, and tell the relay which transactions the user signs. */
function forgetParameters({ history }: Core): void {
  const { set } = history;
  history.set = (topic, request, chainId) => set(topic, { ...request, params: null }, chainId);
}

/**
 * The library would forget a rejected request before the relay has the rejection: it only waits for results. So it gets the
 * result `{ error }`, and the dApp gets the error.
 */
function confirmRejections({ crypto }: Core): void {
  const { encode } = crypto;
  crypto.encode = (topic, message, options) => {
    const { id, jsonrpc, result } = Object(message);
    const { error } = Object(result);
    return encode(topic, error ? { id, jsonrpc, error } : message, options);
  };
}

/** Nothing that a dApp has to send is nested deeply. */
const isNestedDeeply = (value: unknown, depth = 0): boolean =>
  depth > MAX_NESTING ||
  (typeof value === 'object' &&
    Object.values(value ?? {}).some((item) => isNestedDeeply(item, depth + 1)));

/**
 * The library trusts what it receives, even from a dApp whose link was only opened. For example, an expiry that is no
 * number throws an error in a timer, which ends the app, and again after each start. A dApp could also answer its own
 * messages in the name of the wallet, or replace the proposal that the user is reading.
 */
function ignoreInvalidMessages({ crypto, history, pairing, relayer }: Core): void {
  /** The first message with each id. The library would mix up any other with it, even that of another dApp. */
  const textsById = new Map<number, string>();
  const isValid = (topic: string, text: string, message: unknown): boolean => {
    const { id, jsonrpc, method, params } = Object(message);
    if (jsonrpc !== '2.0' || !Number.isSafeInteger(id) || id <= 0) return false;
    const stored = history.records.get(id);
    const isStored = (name: string) => stored?.topic === topic && stored.request.method === name;
    if (method === undefined) return isStored('wc_sessionSettle');
    if (textsById.has(id)) return textsById.get(id) === text; // the library reads each message twice
    const isNew =
      method === 'wc_sessionPropose'
        ? !stored && pairing.pairings.keys.includes(topic)
        : !stored || isStored(method); // it may have been read, but not handled before a restart
    const { expiryTimestamp, id: namedId = id, pairingTopic = topic, request } = Object(params);
    const isConsistent = namedId === id && pairingTopic === topic;
    const expiries = [expiryTimestamp, Object(request).expiryTimestamp];
    if (!isNew || !isConsistent || !REQUESTS.includes(method)) return false;
    if (!expiries.every((expiry) => Number.isFinite(expiry ?? 0))) return false;
    textsById.set(id, text);
    return true;
  };
  crypto.getPayloadType = () => 0; // the library would leave out messages of other types, but keep them in the storage
  crypto.decode = async (topic, text) => {
    try {
      // The library's own method also accepts messages that aren't encrypted, which the relay could forge
      const message = JSON.parse(decrypt({ symKey: crypto.keychain.get(topic), encoded: text }));
      const isOriginal = text.length % 4 === 0 && ENCRYPTED.test(text);
      if (isOriginal && !isNestedDeeply(message) && isValid(topic, text, message)) return message;
    } catch {
      // Not encrypted with the topic's key, or no JSON
    }
    await relayer.messages.ack(topic, text); // otherwise it would be stored, and read again at each start
    throw new Error('Invalid message');
  };
}

/**
 * When a dApp disconnects, the library waits for the relay before it removes the session and handles the next request of any
 * dApp: without end if the connection breaks meanwhile. Offline, it would keep the session.
 */
function limitUnsubscribing({ relayer }: Core): void {
  const unsubscribe = relayer.unsubscribe.bind(relayer);
  relayer.unsubscribe = async (...args) => {
    await withTimeLimit(
      unsubscribe(...args).catch(() => {}),
      MAX_UNSUBSCRIBE_WAIT_MS,
    );
  };
}

/** The library would handle no other request until the relay has confirmed the answer: for minutes if a dApp sends many pings. */
function answerPingsInBackground({ engine }: Client): void {
  const hooks = engine as never as Record<'onSessionPingRequest', (...args: []) => Promise<void>>;
  const answer = hooks.onSessionPingRequest;
  hooks.onSessionPingRequest = async (...args) => void answer(...args).catch(() => {});
}

/**
 * Sends an approval until it succeeds. The library would stop after a minute and delete the session, but the relay may
 * have delivered the approval: then the dApp would have a session that the wallet doesn't list.
 */
function retryApprovals({ core, session }: Client, storage: ClientStorage): void {
  const { relayer } = core;
  const publish = relayer.publishCustom.bind(relayer);
  relayer.publishCustom = async (params: Parameters<typeof publish>[0]) => {
    const isOpen = () => !storage.isClosed && session.keys.includes(params.payload.sessionTopic);
    for (;;) {
      try {
        return await publish(params);
      } catch (error) {
        if (!isOpen()) throw error;
        await wait(RETRY_DELAY_MS); // it may have failed immediately
      }
    }
  };
}
