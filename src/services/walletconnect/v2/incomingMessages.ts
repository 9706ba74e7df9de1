import type { SignClient } from '@walletconnect/sign-client';
import { decrypt } from '@walletconnect/utils';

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

type Core = Awaited<ReturnType<typeof SignClient.init>>['core'];

/**
 * An error in a socket's listener, or one for which nobody listens, would end the app. The library causes them if the relay
 * sends something else than it should, or refuses a connection that was already replaced: with a wrong clock on a slow network.
 */
export function surviveRelayErrors({ relayer }: Core): void {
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
export function ignoreExcess({ relayer: { messages } }: Core): void {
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
export function ignoreInvalidMessages({ crypto, history, pairing, relayer }: Core): void {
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
