import { appStorage } from '@/platform/storage/appStorage';
import type { KeyValueStore } from '@/platform/types';

/** With any key, for what an earlier version or a fault may have left there. */
export const generalStore: KeyValueStore = appStorage;
