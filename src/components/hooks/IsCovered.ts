import { createContext } from 'react';

/** Whether something covers this part of the app, such as a sheet or the lock screen. */
export const IsCovered = createContext(false);
