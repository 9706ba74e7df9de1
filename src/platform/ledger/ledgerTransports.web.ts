import { DEVNET_LEDGER, devnetLink } from './devnetLink';
import type { LedgerLink, LedgerLinks } from './link';
import { webBluetoothLink } from './webBluetooth';
import { webUsbLink } from './webUsb';

const navigator = globalThis.navigator as { hid?: object; bluetooth?: object } | undefined;

/** Cables lead to real devices, where the browser can, and to the devnet's. */
const cables: LedgerLink = !navigator?.hid
  ? devnetLink
  : {
      ...webUsbLink,
      watch(observer) {
        const stops = [webUsbLink, devnetLink].map((link) => link.watch(observer));
        return () => stops.forEach((stop) => stop());
      },
      openKnown: (id) => (id === DEVNET_LEDGER ? devnetLink : webUsbLink).openKnown(id),
    };

export const ledgerLinks: LedgerLinks = {
  ble: navigator?.bluetooth && webBluetoothLink,
  usb: cables,
};
