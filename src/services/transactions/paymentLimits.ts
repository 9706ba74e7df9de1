import { secureStorage, storage } from '@/platform/adapters';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import type { NetworkId } from '@/services/network/networks';
import { fromJson, toJson } from '@/utils/json/bigintJson';
import { formatNativeBalance } from '@/utils/numbers/formatting';
import { taskQueue } from '@/utils/async/taskQueue';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const PATTERN_WINDOW_MS = 5 * 60_000;

export const SECURITY_CONFIG = {
  /** Base units. */
  MIN_ZUN_TRANSACTION: 1000n,
  MIN_ASSET_TRANSACTION: 1n,
  MAX_HOURLY_TRANSACTIONS: 20,
  MAX_DAILY_TRANSACTIONS: 100,
  /** The number of entries in the sending log, and how long an entry is kept. */
  MAX_TRANSACTION_CACHE: 1000,
  TRANSACTION_TIMEOUT: HOUR,
} as const;

export const SECURITY_MESSAGES = {
  DUST_ATTACK: (networkId: NetworkId) =>
    `Minimum transaction amount is ${formatCoinsWithSymbol(SECURITY_CONFIG.MIN_ZUN_TRANSACTION, networkId, formatNativeBalance)}`,
  TRANSACTION_LIMIT_EXCEEDED: 'Daily transaction limit exceeded',
  REPLAY_ATTACK: 'Transaction appears to be a replay attack',
  RATE_LIMITED: 'Transaction rate limit exceeded',
} as const;

export interface SentTransactionRecord {
  txHash: string;
  /** ms since the epoch */
  timestamp: number;
  /** Base units of the asset sent. */
  amount: bigint;
  from: string;
  to: string;
}

interface RateLimitState {
  hourlyCount: number;
  dailyCount: number;
  /** The start of the current hour and day, in ms since the epoch. */
  lastHourReset: number;
  lastDayReset: number;
}

const LOG_KEY = 'zun_transaction_cache';
const LIMITS_KEY = 'zun_rate_limits';

/** Earlier versions stored both in the secure storage, so they may still be there. */
export const SENDING_LOG_KEYS = [LOG_KEY, LIMITS_KEY];

/**
 * Records what this phone has sent recently, to limit the number of payments. Its own errors never prevent a payment.
 */
export class TransactionTracker {
  /** Runs one change at a time, so that two payments that complete at the same time are both counted. */
  private static readonly runExclusive = taskQueue();

  /** Returns error messages for the user. Empty if the transfer is allowed. */
  static async validateNewTransaction(
    from: string,
    to: string,
    amount: bigint,
    transactionId?: string,
  ): Promise<string[]> {
    const messages = await this.checkRateLimits();
    if (transactionId && (await this.checkReplayAttack(transactionId)))
      messages.push(SECURITY_MESSAGES.REPLAY_ATTACK);
    return [...messages, ...(await this.checkTransactionPattern(from, to, amount))];
  }

  /** Never rejects, as the payment is already made. */
  static async recordTransaction(
    transactionId: string,
    from: string,
    to: string,
    amount: bigint,
  ): Promise<void> {
    await this.runExclusive(async () => {
      const now = Date.now();
      const log = [
        ...(await this.getTransactionCache()),
        { txHash: transactionId, timestamp: now, amount, from, to },
      ]
        .filter(({ timestamp }) => now - timestamp < SECURITY_CONFIG.TRANSACTION_TIMEOUT)
        .slice(-SECURITY_CONFIG.MAX_TRANSACTION_CACHE);
      await storage.setItem(LOG_KEY, toJson(log));
    }).catch((error) => console.warn('[TransactionTracker] Failed to record a payment:', error));
    await this.runExclusive(async () => {
      const limits = await this.getRateLimits();
      limits.hourlyCount++;
      limits.dailyCount++;
      await this.saveRateLimits(limits);
    }).catch((error) => console.warn('[TransactionTracker] Failed to count a payment:', error));
  }

  static async checkRateLimits(): Promise<string[]> {
    const messages: string[] = [];
    await this.runExclusive(async () => {
      const now = Date.now();
      const limits = await this.getRateLimits();
      if (!isWithin(HOUR, limits.lastHourReset, now))
        Object.assign(limits, { hourlyCount: 0, lastHourReset: now });
      if (!isWithin(DAY, limits.lastDayReset, now))
        Object.assign(limits, { dailyCount: 0, lastDayReset: now });
      if (limits.hourlyCount >= SECURITY_CONFIG.MAX_HOURLY_TRANSACTIONS)
        messages.push(SECURITY_MESSAGES.RATE_LIMITED);
      if (limits.dailyCount >= SECURITY_CONFIG.MAX_DAILY_TRANSACTIONS)
        messages.push(SECURITY_MESSAGES.TRANSACTION_LIMIT_EXCEEDED);
      await this.saveRateLimits(limits);
    }).catch((error) => console.warn('[TransactionTracker] Failed to check the limits:', error));
    return messages;
  }

  static async checkReplayAttack(transactionId: string): Promise<boolean> {
    const since = Date.now() - SECURITY_CONFIG.TRANSACTION_TIMEOUT;
    return (await this.getTransactionCache()).some(
      ({ txHash, timestamp }) => txHash === transactionId && timestamp > since,
    );
  }

  static async checkTransactionPattern(
    from: string,
    to: string,
    amount: bigint,
  ): Promise<string[]> {
    const since = Date.now() - PATTERN_WINDOW_MS;
    const recent = (await this.getTransactionCache()).filter(
      (sent) => sent.from === from && sent.timestamp > since,
    );
    // NFTs are logged with the amount 0, or 1 if they are assets, and two of them are never identical
    const identical = recent.filter(
      (sent) => amount > 1n && sent.to === to && sent.amount === amount,
    );
    return [
      ...(identical.length >= 3
        ? ['Multiple identical transactions detected. Please wait before retrying.']
        : []),
      ...(recent.length >= 10
        ? ['Too many transactions in short period. Please wait before retrying.']
        : []),
    ];
  }

  static async getTransactionCache(): Promise<SentTransactionRecord[]> {
    const log = await readJson<SentTransactionRecord[]>(LOG_KEY);
    return Array.isArray(log) ? log.flatMap(readRecord) : [];
  }

  /** Removes the account's payments from the log. They still count towards the limits. */
  static forgetAccount(address: string): Promise<void> {
    return this.runExclusive(async () => {
      const log = await this.getTransactionCache();
      const remaining = log.filter(({ from }) => from !== address);
      if (remaining.length < log.length) await storage.setItem(LOG_KEY, toJson(remaining));
    });
  }

  private static async getRateLimits(): Promise<RateLimitState> {
    const now = Date.now();
    return {
      hourlyCount: 0,
      dailyCount: 0,
      lastHourReset: now,
      lastDayReset: now,
      ...(await readJson<RateLimitState>(LIMITS_KEY)),
    };
  }

  private static saveRateLimits(limits: RateLimitState): Promise<void> {
    return storage.setItem(LIMITS_KEY, toJson(limits));
  }
}

/** A time in the future was stored while the phone's clock was wrong, and counts as expired. */
const isWithin = (length: number, since: number, now: number) =>
  since <= now && now - since <= length;

/** Ignores an entry that is damaged, or whose time is in the future. */
function readRecord(sent: SentTransactionRecord): SentTransactionRecord[] {
  try {
    const amount = BigInt(sent.amount); // earlier versions stored numbers
    return sent.timestamp <= Date.now() ? [{ ...sent, amount }] : [];
  } catch {
    return [];
  }
}

/** Null if there is no value or it can't be read. */
async function readJson<T>(key: string): Promise<T | null> {
  try {
    const text = (await storage.getItem(key)) ?? (await moveFromSecureStore(key));
    return text === null ? null : (fromJson(text) as T);
  } catch (error) {
    console.warn(`[TransactionTracker] Failed to read ${key}:`, error);
    return null;
  }
}

async function moveFromSecureStore(key: string): Promise<string | null> {
  const text = await secureStorage.getItem(key);
  if (text === null) return null;
  await storage.setItem(key, text);
  await secureStorage.deleteItem(key).catch(() => {});
  return text;
}
