import { useCallback } from 'react';
import { create } from 'zustand';

/** What was typed and not sent, by who wrote it and to whom. It is as private as a message, and in memory only. */
const useDrafts = create<Record<string, string>>(() => ({}));

const keyOf = (writer: string, reader: string) => `${writer}/${reader}`;

/** Whoever changes the account or the conversation finds it again on return. */
export function useDraft(writer: string, reader: string) {
  const key = keyOf(writer, reader);
  const text = useDrafts((drafts) => drafts[key] ?? '');
  const change = useCallback(
    (to: (before: string) => string) =>
      useDrafts.setState((drafts) => ({ [key]: to(drafts[key] ?? '') })),
    [key],
  );
  return { text, change };
}

/** Without an address, everybody's. */
export function clearDrafts(writer = ''): void {
  const drafts = Object.entries(useDrafts.getState());
  const others = drafts.filter(([key]) => !key.startsWith(writer));
  useDrafts.setState(Object.fromEntries(others), true);
}
