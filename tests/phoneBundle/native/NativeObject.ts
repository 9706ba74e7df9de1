/** The base of Expo's native modules and of their objects. */
export class NativeObject {
  private readonly listeners = new Set<{ name: string; listener: (...args: unknown[]) => void }>();

  addListener(name: string, listener: () => void) {
    const entry = { name, listener };
    this.listeners.add(entry);
    return { remove: () => void this.listeners.delete(entry) };
  }
  emit(event: string, ...args: unknown[]) {
    for (const { name, listener } of this.listeners) if (name === event) listener(...args);
  }
}
