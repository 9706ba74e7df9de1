import { createContext } from 'react';

/** How high the tab bar is under a screen; undefined outside the tabs. */
export const TabBarHeight = createContext<number | undefined>(undefined);
