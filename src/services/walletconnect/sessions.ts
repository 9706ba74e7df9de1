import { sanitizeText } from '@/utils/sanitizeText';
import type { PeerMetadata } from './types';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const LONGEST_DESCRIPTION = 200;
const LONGEST_URL = 300;

export const isSessionExpired = ({ expiry }: { expiry: number }): boolean =>
  Math.floor(Date.now() / 1000) > expiry;

export function formatSessionExpiry(expiry: number): string {
  const left = expiry * 1000 - Date.now();
  if (left < 0) return 'Expired';
  const days = Math.floor(left / DAY);
  const hours = Math.floor((left % DAY) / HOUR);
  if (days > 0) return `${days}d ${hours}h`;
  return hours > 0 ? `${hours}h` : `${Math.floor(left / MINUTE)}m`;
}

/** A dApp may send values of any type and size, and pictures' addresses that point into the phone. */
export function sanitizeMetadata(metadata: unknown): PeerMetadata {
  const { name, description, url, icons } = Object(metadata) as Record<string, unknown>;
  return {
    name: sanitizeText(name) || 'Unknown dApp',
    description: sanitizeText(description, LONGEST_DESCRIPTION) || 'No description provided',
    url: sanitizeText(url, LONGEST_URL),
    icons: textsIn(icons).filter((icon) => /^https?:\/\//i.test(icon)),
  };
}

export const textsIn = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((item) => typeof item === 'string') : [];
