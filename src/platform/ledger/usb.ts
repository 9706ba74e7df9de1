import type { DescriptorEvent } from '@ledgerhq/hw-transport';

import { type LedgerLink, type LedgerDiscoveryObserver, usbId, parseUsbId } from './link';
import { watchAfterLoading } from './watchAfterLoading';

type UsbDevice = { vendorId: number; productId: number };

const getTransport = async () => (await import('@ledgerhq/react-native-hid')).default;

const open = async (device: UsbDevice) => (await getTransport()).open(device);

/** USB, on Android only. */
export const usbLink: LedgerLink = {
  isSupported: async () => (await getTransport()).isSupported(),
  watch: (observer) => watchAfterLoading(() => listen(observer), observer),
  openKnown: async (id) => open(parseUsbId(id)),
};

async function listen(observer: LedgerDiscoveryObserver): Promise<() => void> {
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
