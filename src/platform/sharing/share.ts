import { Share } from 'react-native';

/** Opens the system's share sheet. Whether something was shared in it is the user's affair. */
export async function share(title: string, message: string): Promise<void> {
  await Share.share({ title, message });
}
