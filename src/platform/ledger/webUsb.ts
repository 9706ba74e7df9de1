import { type LedgerLink, type SeenLedger, usbId, usbIds } from './link';
import { startingWatch } from './startingWatch';

/** What is used of WebHID, which the toolkit's types don't know. */
interface HidDevice {
  vendorId: number;
  productId: number;
  productName: string;
}
interface Hid {
  getDevices(): Promise<HidDevice[]>;
  requestDevice(options: { filters: { vendorId: number }[] }): Promise<HidDevice[]>;
  addEventListener(type: string, listener: (event: { device: HidDevice }) => void): void;
  removeEventListener(type: string, listener: (event: { device: HidDevice }) => void): void;
}

const LEDGER = 0x2c97;
const onChoice = new Set<(device: HidDevice) => void>();

const getHid = () => (globalThis.navigator as { hid?: Hid } | undefined)?.hid;

const describe = (device: HidDevice): SeenLedger => ({
  id: usbId(device),
  name: device.productName,
  vendorId: device.vendorId,
  productId: device.productId,
  open: () => open(device),
});

async function open(device: HidDevice) {
  const { default: TransportWebHID } = await import('@ledgerhq/hw-transport-webhid');
  return TransportWebHID.open(device as never);
}

/** WebHID. The browser remembers what was chosen, and tells when it is plugged in and out. */
export const webUsbLink: LedgerLink = {
  isSupported: async () => getHid() !== undefined,
  watch: (observer) =>
    startingWatch(async () => {
      const hid = getHid()!;
      const add = (device: HidDevice) => {
        if (device.vendorId === LEDGER) observer.next({ type: 'add', device: describe(device) });
      };
      const onConnect = (event: { device: HidDevice }) => add(event.device);
      const onDisconnect = (event: { device: HidDevice }) =>
        observer.next({ type: 'remove', id: usbId(event.device) });
      hid.addEventListener('connect', onConnect);
      hid.addEventListener('disconnect', onDisconnect);
      onChoice.add(add);
      (await hid.getDevices()).forEach(add);
      return () => {
        hid.removeEventListener('connect', onConnect);
        hid.removeEventListener('disconnect', onDisconnect);
        onChoice.delete(add);
      };
    }, observer),
  async choose() {
    const [device] = await getHid()!.requestDevice({ filters: [{ vendorId: LEDGER }] });
    if (device) for (const add of onChoice) add(device);
  },
  async openKnown(id) {
    const { vendorId, productId } = usbIds(id);
    const devices = (await getHid()?.getDevices()) ?? [];
    const device = devices.find((it) => it.vendorId === vendorId && it.productId === productId);
    if (!device) throw new Error('Plug in your Ledger and unlock it.');
    return open(device);
  },
};
