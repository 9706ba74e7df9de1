/*
 * Holds the texts of the authorisation dialog and looks them up by purpose or by Ledger stage.
 * Both lookups accept any string and fall back to a general text, so an unknown key never leaves
 * the dialog without words.
 */
import type { IconName } from '@/components/ui/Icon';

/**
 * `string & {}` admits any other string, while editors still suggest the named stages. A plain
 * `string` would swallow them.
 */
export type LedgerStage =
  | 'searching'
  | 'waiting_for_connection'
  | 'waiting_for_app'
  | 'waiting_for_confirmation'
  | 'error'
  | (string & {});

interface StageTexts {
  icon: IconName;
  title: string;
  message: string;
}

/**
 * The keys are the values of `purpose`. The system's biometric prompt shows the text.
 */
const promptMessages = new Map([
  ['sign_transaction', 'Authenticate to sign transaction'],
  ['export_keys', 'Authenticate to export private keys'],
  ['delete_account', 'Authenticate to delete account'],
  ['access_private_key', 'Authenticate to access private key'],
]);

const ledgerStages = new Map<LedgerStage, StageTexts>([
  [
    'searching',
    {
      icon: 'search',
      title: 'Looking for Ledger Device',
      message: 'Searching for your Ledger device...',
    },
  ],
  [
    'waiting_for_connection',
    {
      icon: 'link',
      title: 'Connect Your Ledger',
      message: 'Please connect your Ledger device and unlock it.',
    },
  ],
  [
    'waiting_for_app',
    {
      icon: 'apps',
      title: 'Open Algorand App',
      message: 'Please open the Algorand application on your Ledger device.',
    },
  ],
  [
    'waiting_for_confirmation',
    {
      icon: 'checkmark-circle',
      title: 'Confirm on Ledger',
      message: 'Review and approve the transaction on your Ledger device.',
    },
  ],
  [
    'error',
    {
      icon: 'warning',
      title: 'Connection Failed',
      message: 'Unable to connect to your Ledger device.',
    },
  ],
]);

export const processingTexts: StageTexts = {
  icon: 'time',
  title: 'Processing Transaction',
  message: 'Please wait while your transaction is being processed...',
};

export const getAuthMessage = (purpose: string): string =>
  promptMessages.get(purpose) ?? 'Authenticate to continue';

/**
 * For example, `useAuthorisedTask` passes `waiting` after a Ledger error. It has no entry here, so
 * the processing texts appear.
 */
export const getLedgerStatusMessage = (stage: LedgerStage): StageTexts =>
  ledgerStages.get(stage) ?? processingTexts;
