import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';

/** The phrase of a new key, or an empty one after telling that there is none. */
export function generatePhrase(): string {
  try {
    return MultiAccountWalletService.generateWallet().mnemonic;
  } catch (error) {
    console.error('Failed to generate wallet:', error);
    showDialog('Error', 'Failed to generate wallet');
    return '';
  }
}
