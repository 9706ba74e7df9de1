import { createStore, useStore } from 'zustand';

/** Apart from the message store, which keeps it up to date: the first screen shows it, and must not load the rest. */
export const unreadCount = createStore<number>(() => 0);

/** Of the account whose threads are held, the hidden ones included. */
export const useTotalUnreadCount = () => useStore(unreadCount);
