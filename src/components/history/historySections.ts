import type { TransactionRecord } from '@/services/network/types';
import { getDateFormat } from '@/utils/dateFormat';

export interface HistorySection {
  title: string;
  data: TransactionRecord[];
}

/** Groups the rows by "Today", "Yesterday" and months such as "May 2025". */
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
  return getDateFormat({ month: 'long', year: 'numeric' }).format(date);
}

const isSameDay = (a: Date, b: Date) => a.toDateString() === b.toDateString();

/**
 * Removes old rows between which others may still be missing. Transactions and token transfers are loaded in separate
 * pages, and one can reach much further back than the other.
 */
export const completeRows = (rows: readonly TransactionRecord[], completeSince = 0) =>
  rows.filter(({ timestamp }) => timestamp >= completeSince);
