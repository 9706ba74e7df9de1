import '@/platform/runtime/walletConnectSupport';
import { Core } from '@walletconnect/core';
import { SignClient } from '@walletconnect/sign-client';
import { buildApprovedNamespaces, createLogger, getSdkError } from '@walletconnect/utils';

import { walletConnect } from '@/platform/environment';
import { WALLET_METADATA } from '@/services/walletconnect/config';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import type { ClientStorage } from './ClientStorage';
import { ignoreExcess, ignoreInvalidMessages, surviveRelayErrors } from './incomingMessages';

const RETRY_DELAY_MS = 5_000;
const MAX_UNSUBSCRIBE_WAIT_MS = 5_000;

type Client = Awaited<ReturnType<typeof SignClient.init>>;
type Core = Client['core'];
export type Provider = Awaited<ReturnType<typeof startProvider>>;

/**
 * Only this module and its guards import the library, which is large: load it with `import()`. Doesn't wait for the
 * connection to the relay.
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
