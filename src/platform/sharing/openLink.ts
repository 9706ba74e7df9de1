import * as Linking from 'expo-linking';

import { showDialog } from '@/platform/dialogs/dialogs';

/** In the system's browser, or the app that the phone has for it. The texts say that it didn't work. */
export async function openLink(
  url: string,
  texts: { cannot: string; failed: string },
): Promise<void> {
  try {
    if (await Linking.canOpenURL(url)) await Linking.openURL(url);
    else showDialog('Error', texts.cannot);
  } catch {
    showDialog('Error', texts.failed);
  }
}
