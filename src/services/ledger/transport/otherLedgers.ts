import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { ledgerTransportService as transport } from './transportService';

/** The device itself comes first: others are looked at only when it has not shown up by then. */
const HEAD_START = 5_000;

/**
 * A Ledger has another id on another phone and on a cable, and so has the one that replaces it. Finds what
 * shows up, by Bluetooth or USB, while the device with the known id stays away.
 */
export function watchForOthers(knownId: string, refused: ReadonlySet<string> = new Set()) {
  const seen = new Map<string, LedgerDeviceInfo>();
  let isLate = false;
  let take!: (device: LedgerDeviceInfo) => void;
  const found = new Promise<LedgerDeviceInfo>((resolve) => (take = resolve));
  const look = () => {
    const [other] = seen.values();
    if (isLate && other && !seen.has(knownId)) take(other);
  };
  const note = (device: LedgerDeviceInfo) => {
    if (!refused.has(device.id)) seen.set(device.id, device);
    look();
  };
  const stops = [
    transport.on('deviceDiscovered', note),
    transport.on('deviceUpdated', note),
    transport.on('deviceRemoved', ({ id }) => seen.delete(id)),
  ];
  const timer = setTimeout(() => {
    isLate = true;
    look();
    void transport.startDiscovery();
  }, HEAD_START);

  return {
    found,
    stop() {
      clearTimeout(timer);
      stops.forEach((stop) => stop());
      if (isLate) transport.stopDiscovery();
    },
  };
}
