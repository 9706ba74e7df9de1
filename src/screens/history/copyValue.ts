import { copyToClipboard } from '@/platform/sharing/copyToClipboard';

/** Copies the whole address or id, of which the screen may show only a part. */
export const copyValue = (name: string, value: string) =>
  copyToClipboard(value, `${name} has been copied to clipboard`, { title: `${name} Copied` });
