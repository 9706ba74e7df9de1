import { createStore, useStore } from 'zustand';

/** Updated by the message store. It is separate because the first screen shows it, and must not load that store. */
export const unreadCount = createStore<number>(() => 0);

/** The unread messages of the message store's current account, including those of hidden threads. */
export const useTotalUnreadCount = () => useStore(unreadCount);
