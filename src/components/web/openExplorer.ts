import * as Linking from 'expo-linking';
import { showDialog } from '@/platform/dialogs/dialogs';

/** Opens a URL from `services/network/explorer` in the system's browser. */
export async function openExplorer(url: string): Promise<void> {
  try {
    await Linking.openURL(url);
  } catch (error) {
    console.error('Failed to open explorer:', error);
    showDialog('Error', 'Unable to open explorer link.');
  }
}
