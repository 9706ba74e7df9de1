import { Platform } from 'react-native';

/** For addresses and ids, which people compare character by character. */
export const monospace = Platform.select({ ios: 'Menlo', default: 'monospace' });
