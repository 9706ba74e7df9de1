/** An event emitter whose listeners run in the order of their subscription. One that throws does not stop the next. */
export class EventHub<Events> {
  private readonly listeners = new Map<keyof Events, Set<(payload: never) => void>>();

  /** @param owner names the emitter in the log */
  constructor(private readonly owner: string) {}

  /** Returns the function that unsubscribes the listener. */
  on<Name extends keyof Events>(
    event: Name,
    listener: (payload: Events[Name]) => void,
  ): () => void {
    const listeners = this.listeners.get(event) ?? new Set();
    this.listeners.set(event, listeners.add(listener));
    return () => listeners.delete(listener);
  }

  emit<Name extends keyof Events>(event: Name, payload: Events[Name]): void {
    for (const listener of [...(this.listeners.get(event) ?? [])]) {
      try {
        listener(payload as never);
      } catch (error) {
        console.error(`${this.owner} listener error for event ${String(event)}:`, error);
      }
    }
  }

  removeAll(): void {
    this.listeners.clear();
  }
}
