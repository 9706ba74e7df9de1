import { formatAddress } from '@/services/network/names/addressDisplay';
import {
  getNetworkConfig,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';

export type RekeyMethod = 'standard' | 'ledger' | 'airgap' | 'reverse';

export interface MethodTexts {
  option: string;
  subtitle: string;
  ready: string;
  notes: string[];
  proceed: string;
  /** The last sentence of the confirmation dialog. */
  consequence: string;
  doneTitle: string;
  done: string;
}

/** Somebody else may have the key too, if the account came from their code or backup file. */
const warnOfKey = (key: string) =>
  `Whoever has ${key} can then spend everything in this account, and only that key can undo this`;

const standard: MethodTexts = {
  option: 'Rekey to Wallet Account',
  subtitle: 'Transfer signing authority to another account',
  ready: 'Ready to proceed with rekey',
  notes: [
    'This will transfer signing authority to the selected account',
    'The account address will remain the same',
    warnOfKey('the key of the selected account'),
    'Both accounts must remain in your wallet for full functionality',
  ],
  proceed: 'Rekey Account',
  consequence: `${warnOfKey('the key of that account')}.`,
  doneTitle: 'Rekey Successful',
  done: 'Account has been rekeyed successfully!',
};

export const methodTexts: Record<RekeyMethod, MethodTexts> = {
  standard,
  ledger: {
    option: 'Rekey to Ledger Device',
    subtitle: 'Transfer signing authority to a Ledger account',
    ready: 'Ledger device ready for rekey',
    notes: [
      'This will transfer signing authority to your Ledger device',
      'Keep the Ledger account available to sign future transactions',
      'The account address remains the same',
      warnOfKey('the key on your Ledger, or its recovery phrase,'),
    ],
    proceed: 'Rekey to Ledger',
    consequence: `After rekeying, future transactions must be approved with your Ledger device. ${warnOfKey('its key')}.`,
    doneTitle: 'Ledger Rekey Successful',
    done: 'Account has been rekeyed to your Ledger device successfully!',
  },
  airgap: {
    ...standard,
    option: 'Rekey to Airgap Signer',
    proceed: 'Rekey to Airgap Signer',
    consequence: `After rekeying, future transactions must be signed with your airgap signer device via QR codes. ${warnOfKey('its key')}.`,
    doneTitle: 'Airgap Rekey Successful',
    done: 'Account has been rekeyed to your airgap signer successfully!\n\nFuture transactions will require signing via QR code.',
  },
  reverse: {
    option: 'Remove Rekey (Return to Self)',
    subtitle: 'Remove rekey and return control to account',
    ready: 'Ready to remove rekey',
    notes: [
      'This will remove the current rekey and return control to the original account',
      'You will regain full signing authority',
      'The account address will remain the same',
      warnOfKey('the account’s own key'),
    ],
    proceed: 'Remove Rekey',
    consequence: `You will regain full control of this account. ${warnOfKey('the account’s own key')}.`,
    doneTitle: 'Rekey Removed',
    done: 'Account rekey has been removed successfully!\n\nYou now have full control of this account again.',
  },
};

/** For an account whose own key isn't in the wallet. */
const reverseWithoutKey: MethodTexts = {
  ...methodTexts.reverse,
  notes: [
    'This will remove the current rekey and return control to the account’s own key',
    'The account address will remain the same',
    'Only with that key can this be undone',
  ],
  consequence:
    'Only the account’s own key can sign for it then. This wallet does not have that key, so it can’t sign for the account any more. If you don’t have the key elsewhere, you lose everything in the account.',
  done: 'Account rekey has been removed successfully!\n\nOnly the account’s own key signs for it now, and this wallet no longer does.',
};

export const textsOf = (method: RekeyMethod, isOwnKeyElsewhere: boolean): MethodTexts =>
  method === 'reverse' && isOwnKeyElsewhere ? reverseWithoutKey : methodTexts[method];

/** The dialog names the network, because the form starts with Zun even if the wallet shows another one. */
export function confirmationTexts(
  method: RekeyMethod,
  { consequence }: MethodTexts,
  networkId: NetworkId,
  from: string,
  to: string,
) {
  const ending = `${consequence}\n\nNetwork: ${getNetworkDisplayName(networkId)}`;
  return method === 'reverse'
    ? {
        title: 'Confirm Reverse Rekey',
        message: `Are you sure you want to remove the rekey from this account?\n\nThis will return signing authority back to:\n${formatAddress(from)}\n\n${ending}`,
        yes: 'Remove Rekey',
      }
    : {
        title: 'Confirm Rekey Operation',
        message: `Are you sure you want to rekey this account?\n\nThis will transfer signing authority from:\n${formatAddress(from)}\n\nTo:\n${formatAddress(to)}\n\n${ending}`,
        yes: 'Continue',
      };
}

/** `reason` is the node's error message, and `message` the one for users. */
export function describeFailure(
  method: RekeyMethod,
  networkId: NetworkId,
  reason: string,
  message = reason,
): [title: string, message: string] {
  if (method !== 'reverse') return ['Rekey Failed', message];
  const { currency } = getNetworkConfig(networkId);
  const tip = reason.includes('auth')
    ? 'Make sure you have signing authority for this account.'
    : reason.includes('insufficient funds') &&
      `You need a small amount of ${currency} to pay for the transaction fee.`;
  return ['Remove Rekey Failed', tip ? `${message}\n\nTip: ${tip}` : message];
}
