import { useCallback } from 'react';
import { create } from 'zustand';

/** Unsent texts by writer and reader. Only in memory, as they are as private as messages. */
const useDrafts = create<Record<string, string>>(() => ({}));

const keyOf = (writer: string, reader: string) => `${writer}/${reader}`;

/** The draft is still there when the user returns from another account or conversation. */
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

/** Without an address it clears the drafts of all accounts. */
export function clearDrafts(writer = ''): void {
  const drafts = Object.entries(useDrafts.getState());
  const others = drafts.filter(([key]) => !key.startsWith(writer));
  useDrafts.setState(Object.fromEntries(others), true);
}
