import type { TransactionRecord } from '@/services/network/types';

const HOUR = 3_600_000;

export interface HistorySection {
  title: string;
  data: TransactionRecord[];
}

/** The rows under the days and months in which people remember them: today, yesterday, May 2025. */
export function groupByTime(
  rows: readonly TransactionRecord[],
  now = new Date(),
): HistorySection[] {
  const sections: HistorySection[] = [];
  for (const row of rows) {
    const title = periodOf(new Date(row.timestamp), now);
    const last = sections.at(-1);
    if (last?.title === title) last.data.push(row);
    else sections.push({ title, data: [row] });
  }
  return sections;
}

function periodOf(date: Date, now: Date): string {
  const yesterday = new Date(now.getFullYear(), now.getMonth(), now.getDate() - 1);
  // A network's clock can be ahead of the phone's
  if (date >= now || isSameDay(date, now)) return 'Today';
  if (isSameDay(date, yesterday)) return 'Yesterday';
  return date.toLocaleDateString(undefined, { month: 'long', year: 'numeric' });
}

const isSameDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

/** As precise as people care for: the time of a day's rows, the weekday of a week's, else the date. */
export function whenText(timestamp: number, now = Date.now()): string {
  const date = new Date(timestamp);
  const hours = (now - timestamp) / HOUR;
  const time = { hour: '2-digit', minute: '2-digit' } as const;
  if (hours < 24) return date.toLocaleTimeString(undefined, time);
  if (hours < 168) return date.toLocaleString(undefined, { weekday: 'short', ...time });
  return date.toLocaleDateString();
}

/**
 * The rows down to where all of them are known. The newest token transfers come with the first page,
 * though they can be older than much that the network has not told yet.
 */
export function completeRows(
  rows: readonly TransactionRecord[],
  hasMore: boolean,
): readonly TransactionRecord[] {
  if (!hasMore) return rows;
  const lastOwn = rows.findLastIndex(({ isArc200 }) => !isArc200);
  return lastOwn < 0 ? rows : rows.slice(0, lastOwn + 1);
}
