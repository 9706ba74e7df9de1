import { Platform } from 'react-native';

import { bluetoothLink } from './bluetooth';
import type { LedgerLinks } from './link';
import { usbLink } from './usb';

/** How this platform reaches Ledger devices. iPhones let no app talk to them over a cable. */
export const ledgerLinks: LedgerLinks = {
  ble: bluetoothLink,
  usb: Platform.OS === 'android' ? usbLink : undefined,
};
