import { endpoints } from '@/platform/environment';
import { type LedgerLink, usbId } from './link';

const ids = { vendorId: 0x2c97, productId: 0x50ff };
const address = endpoints.devnetLedger.replace(/^http/, 'ws');

export const DEVNET_LEDGER = usbId(ids);

async function open() {
  const { DevnetTransport } = await import('./DevnetTransport');
  return DevnetTransport.openAt(`${address}/line`);
}

/** Connects to the devnet's simulated Ledger as if by USB. */
export const devnetLink: LedgerLink = {
  isSupported: async () => true,
  watch({ next }) {
    const socket = new WebSocket(`${address}/presence`);
    const device = { ...ids, id: DEVNET_LEDGER, name: 'Devnet Ledger', modelId: 'nanoSP', open };
    socket.onmessage = ({ data }) =>
      next(data === 'on' ? { type: 'add', device } : { type: 'remove', id: DEVNET_LEDGER });
    return () => {
      socket.onmessage = null;
      socket.close();
    };
  },
  async openKnown(id) {
    if (id !== DEVNET_LEDGER) throw new Error('Device not found');
    return open();
  },
};
