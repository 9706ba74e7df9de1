import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';

/** Returns the recovery phrase of a new key. After a failure it shows an error and returns an empty text. */
export function generatePhrase(): string {
  try {
    return MultiAccountWalletService.generateWallet().mnemonic;
  } catch (error) {
    console.error('Failed to generate wallet:', error);
    showDialog('Error', 'Failed to generate wallet');
    return '';
  }
}
