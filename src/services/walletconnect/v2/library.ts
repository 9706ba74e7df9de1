import '@/platform/runtime/walletConnectSupport';
import { Core } from '@walletconnect/core';
import { SignClient } from '@walletconnect/sign-client';
import { buildApprovedNamespaces, getSdkError } from '@walletconnect/utils';

import { walletConnect } from '@/platform/environment';
import { WALLET_METADATA } from '@/services/walletconnect/config';
import { wait } from '@/utils/async/wait';
import type { ClientStorage } from './ClientStorage';

const RETRY_DELAY_MS = 5_000;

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
  const client = await SignClient.init({
    core,
    logger,
    metadata: WALLET_METADATA,
    // In the library's queue, one unanswered request would block those of all dApps
    signConfig: { disableRequestQueue: true },
  });
  // The wallet sends neither proposals nor pings, but a dApp can answer its own: the library would take the proposal for
  // approved, and throw an error in a timer for the ping, which ends the app
  const ignore = async () => {};
  Object.assign(client.engine, { onSessionProposeResponse: ignore, onSessionPingResponse: ignore });
  retryApprovals(client, storage);
  return { client, buildApprovedNamespaces, getSdkError };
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
