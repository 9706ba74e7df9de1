import { useEffect, useState } from 'react';

import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';

const CHANGES = [
  'deviceDiscovered',
  'deviceUpdated',
  'deviceRemoved',
  'connected',
  'disconnected',
] as const;

/** Every device that is remembered or seen, as it is now. */
export function useLedgerDevices(): LedgerDeviceInfo[] {
  const [devices, setDevices] = useState(() => ledgerTransportService.getDevices());
  useEffect(() => {
    const reload = () => setDevices(ledgerTransportService.getDevices());
    const stops = CHANGES.map((event) => ledgerTransportService.on(event, reload));
    reload();
    return () => stops.forEach((stop) => stop());
  }, []);
  return devices;
}
