import { appStorage } from '@/platform/storage/appStorage';
import type { SignedEntries, WalletConnectRequestEvent } from '@/services/walletconnect/types';
import { wait } from '@/utils/async/wait';
import { parseJson } from '@/utils/json/parseJson';
import { requestKey } from './TransactionRequestQueue';

type Request = WalletConnectRequestEvent;

interface GivenAnswer {
  request: Request;
  result: SignedEntries;
  /** When it was signed, in ms. */
  timestamp: number;
}

const STORE_KEY = '@walletconnect_given_answers';
const PAUSE = 5_000;
/** No network takes a signed transaction later than that. */
const MAX_AGE = 60 * 60_000;

/**
 * Takes signatures to their dApps, however long that lasts. A relay that is away or slow may have them all the
 * same, so no failure takes them back. They are stored before they leave, and the next run goes on with them.
 */
export class Deliveries {
  private given: GivenAnswer[] = [];

  constructor(
    private readonly outside: {
      sendResult(request: Request, result: SignedEntries): Promise<void>;
      isAwaited(request: Request): boolean;
    },
  ) {}

  has = (request: Request): boolean =>
    this.given.some((answer) => requestKey(answer.request) === requestKey(request));

  /** Completes when the dApp has its answer, or with false when it no longer waits for one. */
  async start(request: Request, result: SignedEntries): Promise<boolean> {
    const answer = { request, result, timestamp: Date.now() };
    this.given = [...this.given, answer];
    await this.save();
    return this.deliver(answer);
  }

  /** Goes on with what the last run has left. */
  resume(): void {
    for (const answer of this.given) void this.deliver(answer);
  }

  async drop(matches: (request: Request) => boolean): Promise<void> {
    const kept = this.given.filter(({ request }) => !matches(request));
    if (kept.length === this.given.length) return;
    this.given = kept;
    await this.save();
  }

  async load(): Promise<void> {
    const stored = parseJson(await appStorage.getItem(STORE_KEY), (list: GivenAnswer[]) =>
      list.filter((answer) => answer?.request?.topic && Array.isArray(answer.result)),
    );
    this.given = [...(stored ?? []), ...this.given];
  }

  private async deliver(answer: GivenAnswer): Promise<boolean> {
    const { request, result, timestamp } = answer;
    let isDelivered = false;
    let failures = 0;
    while (!isDelivered && this.given.includes(answer)) {
      if (!this.outside.isAwaited(request) || Date.now() - timestamp > MAX_AGE) break;
      try {
        await this.outside.sendResult(request, result);
        isDelivered = true;
      } catch (error) {
        if (failures++ === 0) console.warn('A dApp could not be reached:', error);
        await wait(PAUSE);
      }
    }
    void this.drop((other) => requestKey(other) === requestKey(request));
    return isDelivered;
  }

  private async save(): Promise<void> {
    try {
      if (this.given.length === 0) await appStorage.removeItem(STORE_KEY);
      else await appStorage.setItem(STORE_KEY, JSON.stringify(this.given));
    } catch (error) {
      console.error('Failed to store signatures:', error);
    }
  }
}
