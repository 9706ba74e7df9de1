import * as Linking from 'expo-linking';

import { showDialog } from '@/platform/dialogs/dialogs';

/** Opens a link with the system's browser, or with the app that handles it. */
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
