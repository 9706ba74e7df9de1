import { quoteText, quoteUnlessUrl, sanitizeText } from '@/utils/sanitizeText';
import type { PeerMetadata } from './types';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;
const MAX_DESCRIPTION_LENGTH = 200;
const MAX_URL_LENGTH = 300;

export const isSessionExpired = ({ expiry }: { expiry: number }): boolean =>
  Math.floor(Date.now() / 1000) > expiry;

export function formatSessionExpiry(expiry: number): string {
  const remaining = expiry * 1000 - Date.now();
  if (remaining < 0) return 'Expired';
  const days = Math.floor(remaining / DAY);
  const hours = Math.floor((remaining % DAY) / HOUR);
  if (days > 0) return `${days}d ${hours}h`;
  return hours > 0 ? `${hours}h` : `${Math.floor(remaining / MINUTE)}m`;
}

const NAMELESS = 'Unknown dApp';

/**
 * A dApp can send values of any type and length, and icon URLs that point to local files. Stored metadata passes through
 * this again when it is read.
 */
export function sanitizeMetadata(metadata: unknown): PeerMetadata {
  const { name, description, url, icons } = Object(metadata) as Record<string, unknown>;
  return {
    name: name === NAMELESS ? name : quoteText(name) || NAMELESS,
    description: sanitizeText(description, MAX_DESCRIPTION_LENGTH),
    url: quoteUnlessUrl(url, MAX_URL_LENGTH),
    icons: filterStrings(icons).filter((icon) => /^https?:\/\//i.test(icon)),
  };
}

export const filterStrings = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((item) => typeof item === 'string') : [];
