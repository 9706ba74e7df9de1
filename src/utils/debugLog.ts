type Level = 'log' | 'warn' | 'error';

export interface DebugLogEntry {
  timestamp: string;
  level: Level;
  message: string;
  data?: unknown;
}

type Listener = (logs: DebugLogEntry[]) => void;

/** The latest log entries, in memory only: nothing is stored or sent. */
export class DebugLogger {
  private readonly maxLogs = 100;
  private readonly listeners = new Set<Listener>();
  private logs: DebugLogEntry[] = [];

  getLogs = (): DebugLogEntry[] => [...this.logs];

  addListener(listener: Listener): () => void {
    this.listeners.add(listener);
    return () => void this.listeners.delete(listener);
  }

  clearLogs(): void {
    this.change([]);
  }

  addDebugEntry(message: string, data?: unknown): void {
    this.add('log', `[DEBUG] ${message}`, data);
  }

  /** From now on all console errors, and all messages about Ledger devices, are recorded as well. */
  interceptConsole(): void {
    for (const level of ['log', 'warn', 'error'] as const) {
      const print = console[level];
      console[level] = (...args: unknown[]) => {
        print.apply(console, args);
        this.capture(level, args);
      };
    }
  }

  private capture(level: Level, args: unknown[]): void {
    const message = args.map(toText).join(' ');
    if (level !== 'error' && !message.includes('Ledger')) return;
    this.add(level, message, args.length > 1 ? args.slice(1) : undefined);
  }

  private add(level: Level, message: string, data: unknown): void {
    const entry = { timestamp: new Date().toISOString(), level, message };
    this.change([...this.logs, data === undefined ? entry : { ...entry, data }]);
  }

  private change(logs: DebugLogEntry[]): void {
    this.logs = logs.slice(-this.maxLogs);
    for (const listener of [...this.listeners]) {
      try {
        listener(this.getLogs());
      } catch {
        // A failing listener must not break the code that wrote to the console
      }
    }
  }
}

function toText(value: unknown): string {
  try {
    return String(value);
  } catch {
    return Object.prototype.toString.call(value); // an object without a text form
  }
}

export const debugLogger = new DebugLogger();

export const addDebugEntry = (message: string, data?: unknown): void =>
  debugLogger.addDebugEntry(message, data);
