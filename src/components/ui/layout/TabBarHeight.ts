import { createContext } from 'react';

/** The height of the tab bar below a screen, or undefined outside the tabs. */
export const TabBarHeight = createContext<number | undefined>(undefined);
