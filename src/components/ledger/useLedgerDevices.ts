import { useEffect, useState } from 'react';

import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';

const DEVICE_EVENTS = [
  'deviceDiscovered',
  'deviceUpdated',
  'deviceRemoved',
  'connected',
  'disconnected',
] as const;

/** All stored and discovered devices with their current state. */
export function useLedgerDevices(): LedgerDeviceInfo[] {
  const [devices, setDevices] = useState(() => ledgerTransportService.getDevices());
  useEffect(() => {
    const reload = () => setDevices(ledgerTransportService.getDevices());
    const unsubscribers = DEVICE_EVENTS.map((event) => ledgerTransportService.on(event, reload));
    reload();
    return () => unsubscribers.forEach((unsubscribe) => unsubscribe());
  }, []);
  return devices;
}
