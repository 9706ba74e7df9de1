import type { LedgerEvents } from '@/services/ledger/types';

type Listener<Name extends keyof LedgerEvents> = (payload: LedgerEvents[Name]) => void;

export class LedgerEventHub {
  private readonly listeners = new Map<string, Set<(payload: never) => void>>();

  on<Name extends keyof LedgerEvents>(event: Name, listener: Listener<Name>): () => void {
    const listeners = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  emit<Name extends keyof LedgerEvents>(event: Name, payload: LedgerEvents[Name]): void {
    for (const listener of [...(this.listeners.get(event) ?? [])] as Listener<Name>[]) {
      try {
        listener(payload);
      } catch (error) {
        console.error(`LedgerTransportService listener error for event ${event}:`, error);
      }
    }
  }

  removeAll(): void {
    this.listeners.clear();
  }
}
