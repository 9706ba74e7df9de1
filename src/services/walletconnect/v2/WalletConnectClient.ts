import { addressOf } from '@/services/walletconnect/chains';
import { USER_REJECTED } from '@/services/walletconnect/config';
import { isSessionExpired, sanitizeMetadata } from '@/services/walletconnect/sessions';
import type {
  SignedEntries,
  WalletConnectProposalEvent,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from '@/services/walletconnect/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { errorMessage } from '@/utils/errors/errorMessage';
import { naming } from '@/utils/errors/naming';
import { EventHub } from '@/utils/EventHub';
import { ClientStorage, hasStoredSessions } from './ClientStorage';
import type { Provider } from './library';
import { readProposal, supportedNamespaces } from './proposals';

interface WalletConnectClientEvents {
  session_proposal: WalletConnectProposalEvent;
  /** May come more than once for one request. */
  session_request: WalletConnectRequestEvent;
  /** The id of a request that the dApp no longer waits for. */
  session_request_expire: number;
  sessions_changed: undefined;
}

/** The library itself tries for minutes. */
const RELAY_TIME_LIMIT = 15_000;

/** The wallet's side of version 2. The library starts with the first operation that needs it. */
export class WalletConnectClient {
  readonly events = new EventHub<WalletConnectClientEvents>('WalletConnectClient');
  private readonly storage = new ClientStorage();
  private starting?: Promise<Provider>;
  private client?: Provider['client'];

  /** Starts the library only if there are sessions to serve. */
  async resume(): Promise<void> {
    if (await hasStoredSessions()) await this.getProvider();
  }

  getSessions(): WalletConnectSessionRecord[] {
    return (this.client?.session.getAll() ?? [])
      .filter((session) => !isSessionExpired(session))
      .map((session) => ({
        topic: session.topic,
        peerMetadata: sanitizeMetadata(session.peer.metadata),
        accounts: session.namespaces.algorand?.accounts ?? [],
        expiry: session.expiry,
      }));
  }

  /** Requests that have had no answer and have not expired, those of earlier runs too. */
  getPendingRequests(): WalletConnectRequestEvent[] {
    return (this.client?.getPendingSessionRequests() ?? []).map(toRequestEvent);
  }

  async pair(uri: string): Promise<void> {
    const { client } = await this.getProvider();
    try {
      await inTime(client.core.pairing.pair({ uri }));
    } catch (error) {
      // The library's message may quote the link, so the failure itself is not kept as a cause
      throw new Error(errorMessage(error).replace(/wc:[^]*/, 'wc:…'));
    }
  }

  async approve(proposal: WalletConnectProposalEvent, addresses: string[]): Promise<void> {
    const { client, buildApprovedNamespaces } = await this.getProvider();
    // It expires after minutes, and the library's own words for that are a key that matches nothing
    if (!client.proposal.keys.includes(proposal.id)) throw new Error('No pending session request');
    const namespaces = buildApprovedNamespaces({
      proposal: { ...client.proposal.get(proposal.id), ...proposal },
      supportedNamespaces: supportedNamespaces(proposal, addresses),
    });
    await client.approve({ id: proposal.id, namespaces });
    this.events.emit('sessions_changed', undefined);
  }

  async reject({ id }: WalletConnectProposalEvent): Promise<void> {
    const { client, getSdkError } = await this.getProvider();
    await client.reject({ id, reason: getSdkError('USER_REJECTED') });
  }

  /** Without a time limit of ours: a signature that the library still tries to deliver has not failed. */
  async approveRequest(topic: string, id: number, result: SignedEntries): Promise<void> {
    const { client } = await this.getProvider();
    await client.respond({ topic, response: { id, jsonrpc: '2.0', result } });
  }

  async rejectRequest(topic: string, id: number, message: string): Promise<void> {
    const { client } = await this.getProvider();
    const error = { code: USER_REJECTED.code, message };
    await client.respond({ topic, response: { id, jsonrpc: '2.0', error } });
  }

  /** Narrows a session to some of its accounts. */
  async updateSession(topic: string, addresses: string[]): Promise<void> {
    const { client } = await this.getProvider();
    const algorand = client.session.get(topic).namespaces.algorand!;
    const accounts = algorand.accounts.filter((id) => addresses.includes(addressOf(id)));
    await client.update({ topic, namespaces: { algorand: { ...algorand, accounts } } });
    this.events.emit('sessions_changed', undefined);
  }

  async disconnect(topic: string): Promise<void> {
    const { client, getSdkError } = await this.getProvider();
    const reason = getSdkError('USER_DISCONNECTED');
    const ended = client.disconnect({ topic, reason });
    await inTime(ended.then(() => this.events.emit('sessions_changed', undefined)));
  }

  /** For good: nothing more is heard or stored. */
  async stop(): Promise<void> {
    this.events.removeAll();
    void this.starting
      ?.then(({ client: { core } }) => {
        core.heartbeat.stop();
        return core.relayer.transportClose();
      })
      .catch(() => {});
    await this.storage.close();
  }

  private getProvider(): Promise<Provider> {
    this.starting ??= naming('WalletConnect initialization failed', () => this.start());
    this.starting.catch(() => (this.starting = undefined));
    return this.starting;
  }

  private async start(): Promise<Provider> {
    const { startProvider } = await import('./library');
    const provider = await startProvider(this.storage);
    const { client } = provider;
    const { events } = this;
    client.on('session_proposal', ({ id, params }) => {
      events.emit('session_proposal', readProposal(id, params));
    });
    client.on('session_request', (request) => {
      events.emit('session_request', toRequestEvent(request));
    });
    client.on('session_request_expire', ({ id }) => events.emit('session_request_expire', id));
    for (const change of ['session_extend', 'session_delete', 'session_expire'] as const) {
      client.on(change, () => events.emit('sessions_changed', undefined));
    }
    this.client = client;
    events.emit('sessions_changed', undefined);
    return provider;
  }
}

function toRequestEvent({
  id,
  topic,
  params,
}: WalletConnectRequestEvent): WalletConnectRequestEvent {
  const { request, chainId } = params;
  return { id, topic, params: { request, chainId } };
}

async function inTime(work: Promise<unknown>): Promise<void> {
  const isDone = await withTimeLimit(
    work.then(() => true),
    RELAY_TIME_LIMIT,
  );
  if (!isDone) throw new Error('The WalletConnect relay could not be reached');
}
