import { Platform } from 'react-native';

/** For addresses and ids, whose characters people compare one by one. */
export const monospace = Platform.select({ ios: 'Menlo', default: 'monospace' });
