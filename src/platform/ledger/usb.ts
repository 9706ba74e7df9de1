import type { DescriptorEvent } from '@ledgerhq/hw-transport';

import { type LedgerLink, type LedgerObserver, usbId, usbIds } from './link';
import { startingWatch } from './startingWatch';

type UsbDevice = { vendorId: number; productId: number };

const getTransport = async () => (await import('@ledgerhq/react-native-hid')).default;

const open = async (device: UsbDevice) => (await getTransport()).open(device);

/** A cable to an Android phone. */
export const usbLink: LedgerLink = {
  isSupported: async () => (await getTransport()).isSupported(),
  watch: (observer) => startingWatch(() => listen(observer), observer),
  openKnown: async (id) => open(usbIds(id)),
};

async function listen(observer: LedgerObserver): Promise<() => void> {
  const transport = await getTransport();
  const subscription = transport.listen({
    ...observer,
    next({ type, descriptor, deviceModel }: DescriptorEvent<UsbDevice>) {
      const { vendorId, productId } = descriptor;
      const id = usbId(descriptor);
      if (type === 'remove') return observer.next({ type, id });
      const name = deviceModel?.productName;
      const modelId = deviceModel?.id;
      const device = { id, name, modelId, vendorId, productId, open: () => open(descriptor) };
      observer.next({ type, device });
    },
  });
  return () => subscription.unsubscribe();
}
