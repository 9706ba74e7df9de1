import { Platform } from 'react-native';

/**
 * How many bytes an answer has at least. Only Android needs it, as it reports no connection that breaks in the middle of
 * an answer; there the length of a compressed one is not passed on.
 */
export const announcedLength = (headers: Headers): number =>
  Platform.OS === 'android' ? Number(headers.get('Content-Length')) || 0 : 0;
