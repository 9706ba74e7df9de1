import '@/platform/runtime/walletConnectSupport';
import { Core } from '@walletconnect/core';
import { SignClient } from '@walletconnect/sign-client';
import { buildApprovedNamespaces, getSdkError } from '@walletconnect/utils';

import { walletConnect } from '@/platform/environment';
import { WALLET_METADATA } from '@/services/walletconnect/config';
import { wait } from '@/utils/async/wait';
import type { ClientStorage } from './ClientStorage';

const RETRY_DELAY_MS = 5_000;

/** The requests of dApps that the wallet handles. For a sign-in, the library would store another key each time. */
const REQUESTS = /^wc_(pairing(Delete|Ping)|session(Delete|Extend|Ping|Propose|Request))$/;
/** The requests of the wallet that dApps answer. */
const ANSWERED_REQUESTS = /^wc_session(Settle|Update)$/;

type Client = Awaited<ReturnType<typeof SignClient.init>>;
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
  const logger = 'silent'; // the log messages contain links and payloads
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
  surviveLateRefusals(core);
  const client = await SignClient.init({
    core,
    logger,
    metadata: WALLET_METADATA,
    // In the library's queue, one unanswered request would block those of all dApps
    signConfig: { disableRequestQueue: true },
  });
  ignoreInvalidMessages(client);
  retryApprovals(client, storage);
  return { client, buildApprovedNamespaces, getSdkError };
}

/**
 * The library no longer listens to a connection that it has replaced. If that still opens on a slow network, and the
 * relay refuses it because the phone's clock is wrong, the error has no listener, which would end the app.
 */
function surviveLateRefusals({ relayer }: Client['core']): void {
  const hooks = relayer as never as { registerProviderListeners(): void };
  const listen = hooks.registerProviderListeners;
  hooks.registerProviderListeners = () => {
    listen();
    relayer.provider.on('error', () => {});
  };
}

/**
 * The library trusts what it receives, even from a dApp whose link was only opened. For example, an expiry that is no
 * number throws an error in a timer, which ends the app, and again after each start. A dApp could also answer its own
 * messages in the name of the wallet, or replace the proposal that the user is reading.
 */
function ignoreInvalidMessages({ core, proposal }: Client): void {
  const { crypto, history, pairing, relayer } = core;
  const isValid = (topic: string, message: unknown): boolean => {
    const { id, jsonrpc, method, params } = Object(message);
    if (jsonrpc !== '2.0' || !Number.isSafeInteger(id) || id <= 0) return false;
    if (method === undefined) {
      const request = history.records.get(id);
      return request?.topic === topic && ANSWERED_REQUESTS.test(request.request.method);
    }
    const { expiryTimestamp, pairingTopic = topic, request } = Object(params);
    const expiries = [expiryTimestamp, Object(request).expiryTimestamp];
    if (!expiries.every((expiry) => Number.isFinite(expiry ?? 0))) return false;
    if (method !== 'wc_sessionPropose') return REQUESTS.test(method);
    const isOverPairing = pairingTopic === topic && pairing.pairings.keys.includes(topic);
    return isOverPairing && !proposal.keys.includes(id);
  };
  const { decode } = crypto;
  crypto.decode = async (topic, text, options) => {
    const message = await decode(topic, text, options).catch(() => {});
    // The relay could forge the other types, which are not encrypted with the topic's key
    if (message && isValid(topic, message) && crypto.getPayloadType(text) === 0) return message;
    await relayer.messages.ack(topic, text); // otherwise it would be stored, and read again at each start
    throw new Error('Invalid message');
  };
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
