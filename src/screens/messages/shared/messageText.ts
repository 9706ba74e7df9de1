import type { ChatMessage } from '@/services/messaging/types';

/** What stands for a message on this phone. */
export const messageText = ({ content, isElsewhere }: ChatMessage): string =>
  isElsewhere ? 'Written on another phone, or before a reset' : content;
