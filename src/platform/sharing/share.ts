import { Share } from 'react-native';

import { ignoreFirstTouches } from '@/platform/input/ignoreFirstTouches';

/** Opens the system's share sheet. Also resolves when the user dismisses it. */
export async function share(title: string, message: string): Promise<void> {
  ignoreFirstTouches(); // a double tap would open two sheets
  await Share.share({ title, message });
}
