import { showDialog } from '@/platform/dialogs/dialogs';
import { share } from '@/platform/sharing/share';

export async function shareAddress(address: string): Promise<void> {
  try {
    await share('Zun Wallet Address', `My Zun wallet address: ${address}`);
  } catch (error) {
    console.error('Failed to share address:', error);
    showDialog('Error', 'Failed to share address');
  }
}
