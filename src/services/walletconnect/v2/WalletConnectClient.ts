import { addressOf } from '@/services/walletconnect/chains';
import { USER_REJECTED } from '@/services/walletconnect/config';
import { isSessionExpired, sanitizeMetadata } from '@/services/walletconnect/sessions';
import { parseWalletConnectUri } from '@/services/walletconnect/uri';
import type {
  SignedEntries,
  WalletConnectProposalEvent,
  WalletConnectRequestEvent,
  WalletConnectSessionRecord,
} from '@/services/walletconnect/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { errorMessage } from '@/utils/errors/errorMessage';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { EventHub } from '@/utils/EventHub';
import { ClientStorage, hasStoredSessions } from './ClientStorage';
import type { Provider } from './library';
import { PairingGate } from './PairingGate';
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
/** How long somebody who has approved a connection waits to hear that the dApp has it. */
const PATIENCE = 8_000;
/** To a phone whose clock is fast every code looks old. */
const EXPIRED =
  "This code has expired. Make a new one in the dApp. If that one is refused too, this phone's clock is wrong: set its date and time.";

/** The wallet's side of version 2. The library starts with the first operation that needs it. */
export class WalletConnectClient {
  readonly events = new EventHub<WalletConnectClientEvents>('WalletConnectClient');
  private readonly storage = new ClientStorage();
  private readonly gate = new PairingGate();
  /** Proposals whose approval is on its way: the library knows them until it has arrived. */
  private readonly approved = new Set<number>();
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
    this.gate.open(parseWalletConnectUri(uri).topic!);
    try {
      await inTime(client.core.pairing.pair({ uri }));
    } catch (error) {
      const message = errorMessage(error);
      // The library's message may quote the link, so the failure itself is not kept as a cause
      throw new Error(/has expired/.test(message) ? EXPIRED : message.replace(/wc:[^]*/, 'wc:…'));
    }
  }

  /**
   * Fails only while nothing has been given yet. From then on the session is there, to be used and ended; the
   * answer tells whether the dApp has heard of it by now.
   */
  async approve(proposal: WalletConnectProposalEvent, addresses: string[]): Promise<boolean> {
    const { client, buildApprovedNamespaces } = await this.getProvider();
    const { pairingTopic } = this.pendingProposal(client, proposal.id);
    const namespaces = buildApprovedNamespaces({
      proposal: { ...client.proposal.get(proposal.id), ...proposal },
      supportedNamespaces: supportedNamespaces(proposal, addresses),
    });
    const { relayer } = client.core;
    if (!relayer.connected) await inTime(relayer.transportOpen().catch(failAsUnreachable));
    this.approved.add(proposal.id);
    const approving = client.approve({ id: proposal.id, namespaces }).finally(() => {
      this.approved.delete(proposal.id);
      this.events.emit('sessions_changed', undefined);
    });
    const isDelivered = await withTimeLimit(
      approving.then(() => true),
      PATIENCE,
    );
    approving.catch((error) => console.error('Failed to finish an approval:', error));
    this.gate.open(pairingTopic);
    this.events.emit('sessions_changed', undefined);
    return isDelivered === true;
  }

  async reject({ id }: WalletConnectProposalEvent): Promise<void> {
    const { client, getSdkError } = await this.getProvider();
    const { pairingTopic } = this.pendingProposal(client, id);
    this.gate.close(pairingTopic);
    try {
      await client.reject({ id, reason: getSdkError('USER_REJECTED') });
    } finally {
      void this.endPairing(pairingTopic);
    }
  }

  /** Fails after a minute, or at once while the phone is offline. The library may deliver it even then. */
  async approveRequest(topic: string, id: number, result: SignedEntries): Promise<void> {
    const { client } = await this.getProvider();
    await client.respond({ topic, response: { id, jsonrpc: '2.0', result } });
    client.core.history.delete(topic, id); // it would keep a request of any size for a month
  }

  async rejectRequest(topic: string, id: number, message: string): Promise<void> {
    const { client } = await this.getProvider();
    const error = { code: USER_REJECTED.code, message };
    await client.respond({ topic, response: { id, jsonrpc: '2.0', error } });
    client.core.history.delete(topic, id);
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
    const { pairingTopic } = client.session.get(topic);
    this.gate.close(pairingTopic);
    const ended = client.disconnect({ topic, reason });
    await inTime(ended.then(() => this.events.emit('sessions_changed', undefined)));
    void this.endPairing(pairingTopic);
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

  /** It expires after minutes, and the library's own words for that are a key that matches nothing. */
  private pendingProposal({ proposal }: Provider['client'], id: number) {
    if (!proposal.keys.includes(id) || this.approved.has(id))
      throw new Error('No pending session request');
    return proposal.get(id);
  }

  /** Nothing more comes through it in any case; that the dApp hears of it is only polite. */
  private async endPairing(topic: string): Promise<void> {
    const { pairing } = this.client!.core;
    if (!pairing.pairings.keys.includes(topic)) return;
    await pairing.disconnect({ topic }).catch((error) => {
      console.warn('Failed to end a pairing:', error);
    });
  }

  private getProvider(): Promise<Provider> {
    this.starting ??= withErrorContext('WalletConnect initialization failed', () => this.start());
    this.starting.catch(() => (this.starting = undefined));
    return this.starting;
  }

  private async start(): Promise<Provider> {
    const { startProvider } = await import('./library');
    const provider = await startProvider(this.storage);
    const { client, getSdkError } = provider;
    const { events } = this;
    client.on('session_proposal', ({ id, params }) => {
      if (this.approved.has(id)) return;
      if (this.gate.admits(params.pairingTopic, id))
        events.emit('session_proposal', readProposal(id, params));
      else void client.proposal.delete(id, getSdkError('USER_REJECTED'));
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
  if (!isDone) failAsUnreachable();
}

/** The library's own words hold the relay's address. */
function failAsUnreachable(): never {
  throw new Error('The WalletConnect relay could not be reached');
}
