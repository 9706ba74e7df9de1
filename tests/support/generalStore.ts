import { appStorage } from '@/platform/storage/appStorage';
import type { KeyValueStore } from '@/platform/types';

/** Allows any key, for data of earlier versions or invalid data. */
export const generalStore: KeyValueStore = appStorage;
