import { addressOf } from '@/services/walletconnect/chains';
import { NO_PROPOSAL, USER_REJECTED } from '@/services/walletconnect/config';
import { isSessionExpired, sanitizeMetadata } from '@/services/walletconnect/sessions';
import type { SignableAccount } from '@/services/walletconnect/signableAccounts';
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
import { ProposalFilter } from './ProposalFilter';
import { offeredChains, readProposal, supportedNamespaces } from './proposals';

interface WalletConnectClientEvents {
  session_proposal: WalletConnectProposalEvent;
  connected_already: undefined;
  /** Can be emitted more than once for the same request. */
  session_request: WalletConnectRequestEvent;
  /** The id of a request that the dApp no longer waits for. */
  session_request_expire: number;
  sessions_changed: undefined;
}

/** The library itself would try for minutes. */
const RELAY_TIMEOUT_MS = 15_000;
/** A connection that takes longer to answer is lost. Some mobile networks need three seconds. */
const RESPONSE_TIMEOUT_MS = 5_000;
/** How long the user waits for the confirmation that the dApp has received the approval. */
const MAX_DELIVERY_WAIT_MS = 8_000;
/** Of what a dApp asks for, in JSON, and of the accounts that it gets. For much more, the library needs minutes on a phone. */
const MAX_NAMESPACES_LENGTH = 50_000;
const MAX_SHARED_ACCOUNTS = 1_000;
/** If the phone's clock is fast, every code seems to have expired. */
const EXPIRED_MESSAGE =
  "This code has expired. Make a new one in the dApp. If that one is refused too, this phone's clock is wrong: set its time zone, date and time.";
/** The library keeps the pairing of a dApp that has disconnected. */
const ENDED_MESSAGE = 'This link has been used already. Make a new one in the dApp.';

/** The client for version 2. The library is only started when it is needed. */
export class WalletConnectClient {
  readonly events = new EventHub<WalletConnectClientEvents>('WalletConnectClient');
  private readonly storage = new ClientStorage();
  private readonly proposalFilter = new ProposalFilter();
  /**
   * The ids of approved proposals. The library still reports them as pending until the dApp has received the approval.
   */
  private readonly approvalsInProgress = new Set<number>();
  private starting?: Promise<Provider>;
  private client?: Provider['client'];
  /** Resolves to whether the connection was lost. */
  private connectionCheck?: Promise<boolean>;

  /** `isLatestLink` says whether the user has opened no other link since the one with this topic. */
  constructor(private readonly isLatestLink: (topic: string) => boolean) {}

  /** Starts the library if there are stored sessions. */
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

  /** Requests without an answer that haven't expired, including those from before a restart. */
  getPendingRequests(): WalletConnectRequestEvent[] {
    const { client } = this;
    if (!client) return [];
    // The library notes an answer here first. If the app is killed then, the request stays in the other list
    const { records } = client.core.history;
    return client
      .getPendingSessionRequests()
      .filter(({ id }) => records.has(id))
      .map(toRequestEvent);
  }

  /** The dApp's proposal follows as "session_proposal", or "connected_already" is emitted. */
  async pair(uri: string): Promise<void> {
    const { client } = await this.getProvider();
    const topic = parseWalletConnectUri(uri).topic!;
    if (isConnected(client, topic)) return this.events.emit('connected_already', undefined);
    this.proposalFilter.reset(topic);
    try {
      await withRelayTimeout(client.core.pairing.pair({ uri }));
    } catch (error) {
      const message = errorMessage(error);
      // No `cause`, as the library's message can contain the link with its key
      if (/has expired/.test(message)) throw new Error(EXPIRED_MESSAGE);
      if (/already exists/.test(message)) throw new Error(ENDED_MESSAGE);
      throw new Error(message.replace(/wc:[^]*/, 'wc:…'));
    }
  }

  /**
   * Only rejects before anything was approved. After that, the session exists even if the dApp doesn't know it yet.
   * Resolves to true if the dApp has received the approval.
   */
  async approve(
    proposal: WalletConnectProposalEvent,
    accounts: readonly SignableAccount[],
  ): Promise<boolean> {
    const { client, buildApprovedNamespaces } = await this.getProvider();
    const { pairingTopic } = this.getPendingProposal(client, proposal.id);
    const { requiredNamespaces, optionalNamespaces } = proposal;
    const { length } = JSON.stringify([requiredNamespaces, optionalNamespaces]);
    const sharedCount = offeredChains(proposal).length * accounts.length; // one for each network
    if (length > MAX_NAMESPACES_LENGTH || sharedCount > MAX_SHARED_ACCOUNTS)
      throw new Error('The dApp asks for too many networks.');
    const namespaces = buildApprovedNamespaces({
      proposal: { ...client.proposal.get(proposal.id), ...proposal },
      supportedNamespaces: supportedNamespaces(proposal, accounts),
    });
    const { relayer } = client.core;
    if (!relayer.connected) await withRelayTimeout(relayer.transportOpen().catch(throwUnreachable));
    this.approvalsInProgress.add(proposal.id);
    const approving = client.approve({ id: proposal.id, namespaces }).finally(() => {
      this.approvalsInProgress.delete(proposal.id);
      this.events.emit('sessions_changed', undefined);
    });
    const isDelivered = await withTimeLimit(
      approving.then(() => true),
      MAX_DELIVERY_WAIT_MS,
    );
    approving.catch((error) => console.error('Failed to finish an approval:', error));
    this.proposalFilter.reset(pairingTopic);
    this.events.emit('sessions_changed', undefined);
    return isDelivered === true;
  }

  async reject({ id }: WalletConnectProposalEvent): Promise<void> {
    const { client, getSdkError } = await this.getProvider();
    const { pairingTopic } = this.getPendingProposal(client, id);
    this.proposalFilter.block(pairingTopic);
    try {
      await client.reject({ id, reason: getSdkError('USER_REJECTED') });
    } finally {
      void this.endPairing(pairingTopic);
    }
  }

  /** Rejects after a minute, or immediately while the phone is offline. The library may still deliver it later. */
  async approveRequest(topic: string, id: number, result: SignedEntries): Promise<void> {
    const { client } = await this.getProvider();
    await client.respond({ topic, response: { id, jsonrpc: '2.0', result } });
  }

  async rejectRequest(topic: string, id: number, message: string): Promise<void> {
    const { client } = await this.getProvider();
    const error = { code: USER_REJECTED.code, message };
    await client.respond({ topic, response: { id, jsonrpc: '2.0', result: { error } } });
  }

  /** Removes all other accounts from the session. */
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
    this.proposalFilter.block(pairingTopic);
    const ended = client.disconnect({ topic, reason });
    await withRelayTimeout(ended.then(() => this.events.emit('sessions_changed', undefined)));
    void this.endPairing(pairingTopic);
  }

  /** Phones close the connections of apps in the background, and don't always report it. */
  reconnect(): void {
    if (!this.client || this.storage.isClosed) return;
    const { relayer } = this.client.core;
    // The relay has refused the connection because of a wrong clock, which may be right now. The library wouldn't try again
    if (relayer.transportExplicitlyClosed) relayer.transportOpen().catch(() => {});
    // iPhones report a return after each Face ID prompt too: then a signature must not wait for a second check
    this.connectionCheck ??= replaceLostConnection(this.client.core).finally(
      () => (this.connectionCheck = undefined),
    );
  }

  /** Can't be undone. Afterwards nothing is received or stored. */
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

  /** Throws a clear error if the proposal or its link has expired, which the library reports as "No matching key". */
  private getPendingProposal({ core, proposal }: Provider['client'], id: number) {
    const isPending = proposal.keys.includes(id) && !this.approvalsInProgress.has(id);
    if (!isPending || !core.crypto.hasKeys(proposal.get(id).pairingTopic))
      throw new Error(NO_PROPOSAL);
    return proposal.get(id);
  }

  /** Notifies the dApp that the pairing has ended. The wallet ignores the pairing even if this fails. */
  private async endPairing(topic: string): Promise<void> {
    const { pairing } = this.client!.core;
    if (!pairing.pairings.keys.includes(topic)) return;
    await pairing.disconnect({ topic }).catch((error) => {
      console.warn('Failed to end a pairing:', error);
    });
  }

  private async getProvider(): Promise<Provider> {
    this.starting ??= withErrorContext('WalletConnect initialization failed', () => this.start());
    this.starting.catch(() => (this.starting = undefined));
    const provider = await this.starting;
    await this.connectionCheck; // otherwise a signature could get lost with the connection, and be late
    return provider;
  }

  private async start(): Promise<Provider> {
    const { startProvider } = await import('./library');
    const provider = await startProvider(this.storage);
    const { client, getSdkError } = provider;
    const { events } = this;
    const { relayer } = client.core;
    const request = relayer.request.bind(relayer);
    // A connection can also be lost without notice while the user reads a request or types the PIN
    relayer.request = (...args: Parameters<typeof request>) => {
      const answer = request(...args);
      const isAnswered = answer.catch(() => {}).then(() => true);
      const repeatIfLost = async () => {
        if (await withTimeLimit(isAnswered, RESPONSE_TIMEOUT_MS)) return answer;
        this.reconnect();
        // The library itself would repeat the same message only after 15 to 20 seconds. Its receiver ignores copies
        return (await this.connectionCheck) ? request(...args).catch(() => answer) : answer;
      };
      return Promise.race([answer, repeatIfLost()]);
    };
    client.on('session_proposal', ({ id, params }) => {
      const { pairingTopic } = params;
      if (this.approvalsInProgress.has(id)) return;
      if (!this.proposalFilter.accepts(pairingTopic, id))
        void client.proposal.delete(id, getSdkError('USER_REJECTED'));
      // Otherwise the library reports it again once its link is opened again
      else if (this.isLatestLink(pairingTopic) || wasApproved(client, pairingTopic))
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

const isConnected = ({ session }: Provider['client'], pairing: string): boolean =>
  session.getAll().some(({ pairingTopic }) => pairingTopic === pairing);

/** Some dApps that have disconnected connect again over the same pairing, without a link. */
const wasApproved = ({ core }: Provider['client'], pairing: string): boolean =>
  core.pairing.getPairings().some(({ topic, active }) => active && topic === pairing);

function toRequestEvent({
  id,
  topic,
  params,
}: WalletConnectRequestEvent): WalletConnectRequestEvent {
  const { request, chainId } = params;
  return { id, topic, params: { request, chainId } };
}

/**
 * The library only notices on computers that the relay has become silent. Never rejects, and doesn't wait for the new
 * connection, as whatever is sent next does. A connection that still works is kept: what is being sent would be late.
 */
async function replaceLostConnection({ relayer }: Provider['client']['core']): Promise<boolean> {
  const { provider, subscriber } = relayer;
  /** Otherwise the library connects again by itself, or was stopped. */
  const isUnchanged = () => relayer.connected && relayer.provider === provider;
  if (!isUnchanged()) return false;
  // On a slow network, a late answer to an earlier request is a sign of life, too. What the relay sends by itself is none: it
  // may have waited in the phone since before the connection was lost
  const answer = new Promise<true>((resolve) => {
    const listen = () =>
      provider.once('payload', ({ method }: { method?: string }) =>
        method ? listen() : resolve(true),
      );
    listen();
  });
  // Repeats a subscription, which changes nothing. Not through the relayer, or a slow answer would cause the next check
  const params = { topics: subscriber.topics.slice(0, 1) };
  provider.request({ method: 'irn_batchSubscribe', params }).catch(() => {});
  const isAlive = await withTimeLimit(answer, RESPONSE_TIMEOUT_MS);
  if (isAlive || !isUnchanged()) return false;
  provider.disconnect().catch(() => {});
  // Then the library connects again. A lost socket may report its end only after a minute
  provider.events.emit('disconnect');
  return true;
}

async function withRelayTimeout(work: Promise<unknown>): Promise<void> {
  const isDone = await withTimeLimit(
    work.then(() => true),
    RELAY_TIMEOUT_MS,
  );
  if (!isDone) throwUnreachable();
}

/** Replaces the library's message, which contains the relay's URL. The relay also refuses phones whose clock is wrong. */
function throwUnreachable(): never {
  throw new Error(
    "WalletConnect could not be reached. Check your connection and this phone's time zone, date and time, and try again.",
  );
}
