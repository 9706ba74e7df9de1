import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { ledgerTransportService as transport } from './transportService';

/** Other devices only count if the known one hasn't been found by then. */
const SEARCH_DELAY_MS = 5_000;

/**
 * Searches for other devices over Bluetooth and USB if the one with the known id isn't found. It may be the same
 * Ledger, as its id differs between phones and between Bluetooth and USB, or one that replaces it.
 */
export function findOtherLedgers(knownId: string, ignoredIds: ReadonlySet<string> = new Set()) {
  const seen = new Map<string, LedgerDeviceInfo>();
  let isSearching = false;
  let resolveFound!: (device: LedgerDeviceInfo) => void;
  const found = new Promise<LedgerDeviceInfo>((resolve) => (resolveFound = resolve));
  const check = () => {
    const [other] = seen.values();
    if (isSearching && other && !seen.has(knownId)) resolveFound(other);
  };
  const onDevice = (device: LedgerDeviceInfo) => {
    if (!ignoredIds.has(device.id)) seen.set(device.id, device);
    check();
  };
  const unsubscribe = [
    transport.on('deviceDiscovered', onDevice),
    transport.on('deviceUpdated', onDevice),
    transport.on('deviceRemoved', ({ id }) => seen.delete(id)),
  ];
  const timer = setTimeout(() => {
    isSearching = true;
    check();
    void transport.startDiscovery();
  }, SEARCH_DELAY_MS);

  return {
    found,
    stop() {
      clearTimeout(timer);
      unsubscribe.forEach((stop) => stop());
      if (isSearching) transport.stopDiscovery();
    },
  };
}
