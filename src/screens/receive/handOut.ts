import { clipboard } from '@/platform/adapters';
import { showDialog } from '@/platform/dialogs/dialogs';
import { share } from '@/platform/sharing/share';

export async function copyAddress(address: string): Promise<void> {
  try {
    await clipboard.setString(address);
    showDialog('Copied!', 'Address copied to clipboard');
  } catch (error) {
    console.error('Failed to copy address:', error);
    showDialog('Error', 'Failed to copy address');
  }
}

export async function shareAddress(address: string): Promise<void> {
  try {
    await share('Zun Wallet Address', `My Zun wallet address: ${address}`);
  } catch (error) {
    console.error('Failed to share address:', error);
    showDialog('Error', 'Failed to share address');
  }
}
