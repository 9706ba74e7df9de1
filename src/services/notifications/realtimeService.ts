import type { RealtimeChannel } from '@supabase/supabase-js';
import { onForeground } from '@/platform/runtime/foreground';
import {
  type BackendClient,
  getSupabaseClient,
  isSupabaseConfigured,
  SCHEMA,
} from '@/services/backend/client';
import type { WalletEvent } from '@/services/backend/tables';
import { RestartableTimer } from '@/utils/async/RestartableTimer';

const HANDLER_OF_TYPE = new Map([
  ['message', 'onMessage'],
  ['zun_payment', 'onZunPayment'],
  ['arc200_transfer', 'onArc200Transfer'],
  ['arc72_transfer', 'onArc72Transfer'],
  ['key_registration', 'onKeyRegistration'],
] as const);

type HandlerName = 'onAnyEvent' | NonNullable<ReturnType<typeof HANDLER_OF_TYPE.get>>;

export type RealtimeHandlers = { [name in HandlerName]?: (event: WalletEvent) => void } & {
  onConnectionChange?: (state: 'connected' | 'error' | 'disconnected') => void;
};

const MAX_RECONNECT_ATTEMPTS = 5;

const isAddress = (text: string) => text.length === 58;

/** Calls its handlers for new events at the back end that concern a subscribed address. */
export class RealtimeService {
  private readonly subscribedAddresses = new Set<string>();
  private readonly reconnectTimeout = new RestartableTimer();
  private handlers: RealtimeHandlers = {};
  /** The open channel, and the client that opened it, as the current client may be another by now. */
  private open?: { client: BackendClient; channel: RealtimeChannel };
  /** Counts the calls of `unsubscribe`, so that an older `openChannel` notices that it is outdated. */
  private closings = 0;
  private isConnected = false;
  private reconnectAttempts = 0;
  private removeForegroundListener?: () => void;

  addAddress(address: string): void {
    if (isAddress(address)) this.subscribedAddresses.add(address);
  }

  removeAddress(address: string): void {
    this.subscribedAddresses.delete(address);
  }

  setHandlers(handlers: RealtimeHandlers): void {
    this.handlers = { ...this.handlers, ...handlers };
  }

  /** Returns whether opening the channel has started. `onConnectionChange` reports the result. */
  async subscribeToAddresses(addresses: string[]): Promise<boolean> {
    if (!isSupabaseConfigured()) {
      console.warn('Supabase not configured, cannot subscribe to realtime');
      return false;
    }
    if (!addresses.some(isAddress)) {
      console.warn('No valid addresses to subscribe to');
      return false;
    }
    for (const address of addresses) this.addAddress(address);
    this.removeForegroundListener ??= onForeground(() => this.returnToForeground());
    await this.openChannel();
    return true;
  }

  async unsubscribe(): Promise<void> {
    const { open } = this;
    this.closings++;
    this.reconnectTimeout.stop();
    this.open = undefined;
    this.isConnected = false;
    await open?.client.removeChannel(open.channel);
  }

  async cleanup(): Promise<void> {
    const closed = this.unsubscribe();
    this.subscribedAddresses.clear();
    this.handlers = {};
    this.removeForegroundListener?.();
    this.removeForegroundListener = undefined;
    await closed;
  }

  private async openChannel(): Promise<void> {
    const closed = this.unsubscribe();
    const { closings } = this;
    const [client] = await Promise.all([getSupabaseClient(), closed]);
    if (!client || closings !== this.closings) return;
    const channel = client.channel(`wallet-events-${Date.now()}`);
    this.open = { client, channel };
    channel
      .on<WalletEvent>(
        'postgres_changes',
        { event: 'INSERT', schema: SCHEMA, table: 'wallet_events' },
        (change) => this.dispatch(change.new),
      )
      .subscribe((status, error) => {
        if (closings === this.closings || status === 'CLOSED') this.onStatus(status, error);
      });
  }

  private onStatus(status: string, error?: Error): void {
    this.isConnected = status === 'SUBSCRIBED';
    if (this.isConnected) {
      this.reconnectAttempts = 0;
      this.reconnectTimeout.stop(); // the library may have reconnected by itself
      this.handlers.onConnectionChange?.('connected');
    } else if (status === 'CLOSED') {
      this.handlers.onConnectionChange?.('disconnected');
    } else {
      console.warn(
        `Realtime subscription ${status.toLowerCase()}${error ? `: ${error.message}` : ''}`,
      );
      this.handlers.onConnectionChange?.('error');
      this.scheduleReopen();
    }
  }

  private dispatch(event: WalletEvent): void {
    const addresses = this.subscribedAddresses;
    if (!addresses.has(event.receiver) && !addresses.has(event.sender)) return;
    console.log('Received wallet event:', event.event_type, event.id);
    this.handlers.onAnyEvent?.(event);
    const name = HANDLER_OF_TYPE.get(event.event_type as never);
    if (name) this.handlers[name]?.(event);
  }

  private scheduleReopen(): void {
    if (this.reconnectAttempts >= MAX_RECONNECT_ATTEMPTS) {
      console.warn('Max reconnect attempts reached, will retry on next app foreground');
      return;
    }
    this.reconnectTimeout.start(() => this.reopen(), 2 ** this.reconnectAttempts++ * 1000);
  }

  private reopen(): void {
    if (this.subscribedAddresses.size === 0) return;
    this.openChannel().catch((error) => console.warn('Failed to reopen realtime:', error));
  }

  private returnToForeground(): void {
    this.reconnectAttempts = 0;
    if (this.open && !this.isConnected) this.reopen();
  }
}

export const realtimeService = new RealtimeService();
