import { showDialog } from '@/platform/dialogs/dialogs';
import { share } from '@/platform/sharing/share';
import { SHARED_ADDRESS } from '@/utils/readEntered';

export async function shareAddress(address: string): Promise<void> {
  try {
    await share('Zun Wallet Address', SHARED_ADDRESS + address);
  } catch (error) {
    console.error('Failed to share address:', error);
    showDialog('Error', 'Failed to share address');
  }
}
