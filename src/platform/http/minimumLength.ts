import { Platform } from 'react-native';

/**
 * The minimum number of bytes that a complete response has. Only Android needs it, because it does not report a
 * connection that breaks during a response. It hides the Content-Length of compressed responses, so those can't be
 * checked.
 */
export const minimumLength = (headers: Headers): number =>
  Platform.OS === 'android' ? Number(headers.get('Content-Length')) || 0 : 0;
