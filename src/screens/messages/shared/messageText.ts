import type { ChatMessage } from '@/services/messaging/types';

/** The message's text, or a notice if only another device knows it. */
export const messageText = ({ content, isElsewhere }: ChatMessage): string =>
  isElsewhere ? 'Written on another phone, or before a reset' : content;
