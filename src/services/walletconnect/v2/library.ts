import '@/platform/runtime/walletConnectSupport';
import { Core } from '@walletconnect/core';
import { SignClient } from '@walletconnect/sign-client';
import { buildApprovedNamespaces, getSdkError } from '@walletconnect/utils';

import { walletConnect } from '@/platform/environment';
import { WALLET_METADATA } from '@/services/walletconnect/config';
import { wait } from '@/utils/async/wait';
import type { ClientStorage } from './ClientStorage';

const PAUSE = 5_000;

type Client = Awaited<ReturnType<typeof SignClient.init>>;
export type Provider = Awaited<ReturnType<typeof startProvider>>;

/** This module is all that imports the library: load it with `import()`. It waits for no relay. */
export async function startProvider(storage: ClientStorage) {
  const projectId = walletConnect.projectId.trim();
  if (!projectId) {
    throw new Error('The project id is not configured: set EXPO_PUBLIC_WALLETCONNECT_PROJECT_ID');
  }
  if (projectId === 'PLACEHOLDER_WALLETCONNECT_PROJECT_ID') {
    console.warn('WalletConnect has a placeholder project id: configure a real one');
  }
  // Or the core, with its keys, is a global that a wallet made after a reset would be handed
  Object.assign(process.env, { DISABLE_GLOBAL_CORE: 'true' });
  const logger = 'silent'; // its messages quote links and payloads
  const core = new Core({
    projectId,
    relayUrl: walletConnect.relay,
    storage,
    logger,
    telemetryEnabled: false,
  });
  // Each would call a further server: the first despite the switch above, the second for a verdict nobody reads
  core.eventClient.init = async () => {};
  core.verify.resolve = async () => ({ origin: '' });
  const client = await SignClient.init({
    core,
    logger,
    metadata: WALLET_METADATA,
    // Its queue would let one unanswered request hold back those of every dApp
    signConfig: { disableRequestQueue: true },
  });
  deliverApprovals(client, storage);
  return { client, buildApprovedNamespaces, getSdkError };
}

/**
 * The library gives an approval up after a minute and forgets the session, although a relay that was away or slow
 * may still take it to the dApp, which would then hold what the wallet doesn't list.
 */
function deliverApprovals({ core, session }: Client, storage: ClientStorage): void {
  const { relayer } = core;
  const publish = relayer.publishCustom.bind(relayer);
  relayer.publishCustom = async (params: Parameters<typeof publish>[0]) => {
    const isOpen = () => !storage.isClosed && session.keys.includes(params.payload.sessionTopic);
    for (;;) {
      try {
        return await publish(params);
      } catch (error) {
        if (!isOpen()) throw error;
        await wait(PAUSE); // it may have failed at once
      }
    }
  };
}
