import { Share } from 'react-native';

/** Opens the system's share sheet. Also resolves when the user dismisses it. */
export async function share(title: string, message: string): Promise<void> {
  await Share.share({ title, message });
}
