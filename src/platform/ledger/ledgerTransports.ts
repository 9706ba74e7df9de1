import { Platform } from 'react-native';

import { bluetoothLink } from './bluetooth';
import type { LedgerLinks } from './link';
import { usbLink } from './usb';

/** The connections to Ledger devices on this platform. iPhones don't allow USB. */
export const ledgerLinks: LedgerLinks = {
  ble: bluetoothLink,
  usb: Platform.OS === 'android' ? usbLink : undefined,
};
