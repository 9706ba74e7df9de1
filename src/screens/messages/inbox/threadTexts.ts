import { messageText } from '@/screens/messages/shared/messageText';
import { deliveryStatus } from '@/stores/messages/localMessages';
import type { MessageThread } from '@/stores/messages/threads';
import { getDateFormat } from '@/utils/dateFormat';
import { quoteText } from '@/utils/sanitizeText';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export function relativeTime(timestamp: number, now = Date.now()): string {
  const age = now - timestamp;
  if (timestamp === 0) return '';
  if (age < MINUTE) return 'Now';
  if (age < HOUR) return `${Math.floor(age / MINUTE)}m`;
  if (age < DAY) return `${Math.floor(age / HOUR)}h`;
  if (age < 7 * DAY) return `${Math.floor(age / DAY)}d`;
  return getDateFormat().format(timestamp);
}

const openings = {
  pending: 'You',
  confirmed: 'You',
  unknown: 'Not confirmed yet',
  failed: 'Not sent',
};

/** More than fits into a line. */
const MAX_QUOTE_LENGTH = 100;

export function preview({ lastMessage }: MessageThread): string {
  if (!lastMessage) return 'No messages yet';
  const text = messageText(lastMessage);
  // In quotation marks, so that "Not sent: …" from a friend doesn't look like a status
  if (lastMessage.direction === 'received') return quoteText(text, MAX_QUOTE_LENGTH);
  return `${openings[deliveryStatus(lastMessage)]}: ${text}`;
}

export function matchesSearch(thread: MessageThread, search: string, friendName?: string): boolean {
  const texts = [thread.friendAddress, friendName];
  return !search.trim() || texts.some((text) => text?.toLowerCase().includes(search.toLowerCase()));
}
