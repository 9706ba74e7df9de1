import type { LedgerDeviceInfo } from '@/services/ledger/types';

const DAY = 86_400_000;
const SEEN_RECENTLY = 30_000;

export function describeLastConnection(lastConnected: string, now = Date.now()): string {
  const days = Math.floor((now - Date.parse(lastConnected)) / DAY);
  if (days === 0) return 'Connected today';
  if (days === 1) return 'Connected yesterday';
  return days >= 2 && days <= 6 ? `Connected ${days} days ago` : 'Previously connected';
}

export function describePresence({ connected, lastSeen }: LedgerDeviceInfo, now = Date.now()) {
  if (connected) return 'Connected';
  return now - Date.parse(lastSeen) < SEEN_RECENTLY ? 'Available' : 'Remembered';
}
