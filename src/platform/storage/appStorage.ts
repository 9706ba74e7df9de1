import { keyValueStore } from './keyValueStore';

/** The general store of the app: preferences, caches and everything else that is no secret. */
export const appStorage = keyValueStore('app');
