import type { DescriptorEvent } from '@ledgerhq/hw-transport';

import type { LedgerLink, LedgerObserver, SeenLedger } from './link';

type BluetoothDevice = { id: string; name?: string };

const observers = new Set<LedgerObserver>();
const chosen = new Map<string, SeenLedger>();

const getTransport = async () => (await import('@ledgerhq/hw-transport-web-ble')).default;

/** Web Bluetooth. A page can reach only what was chosen since it was loaded. */
export const webBluetoothLink: LedgerLink = {
  isSupported: async () => (await getTransport()).isSupported(),
  watch(observer) {
    observers.add(observer);
    for (const device of chosen.values()) observer.next({ type: 'add', device });
    return () => observers.delete(observer);
  },
  async choose() {
    const transport = await getTransport();
    const { descriptor } = await new Promise<DescriptorEvent<BluetoothDevice>>((next, error) =>
      transport.listen({ next, error, complete: () => undefined }),
    );
    const { id, name } = descriptor;
    const device = { id, name, open: () => transport.open(descriptor as never) };
    chosen.set(id, device);
    for (const observer of observers) observer.next({ type: 'add', device });
  },
  async openKnown() {
    throw new Error('Choose your Ledger again: the browser has forgotten it.');
  },
};
