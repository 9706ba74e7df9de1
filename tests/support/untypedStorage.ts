import { generalStorage } from '@/platform/storage/generalStorage';
import type { KeyValueStore } from '@/platform/types';

/** Allows any key, for data of earlier versions or invalid data. */
export const untypedStorage: KeyValueStore = generalStorage;
