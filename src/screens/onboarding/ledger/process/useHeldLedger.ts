import { useEffect, useState } from 'react';

import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';

/** The Ledger to work with: the connected one, and after a disconnection still the same. */
export function useHeldLedger(): LedgerDeviceInfo | null {
  const devices = useLedgerDevices();
  const [held, setHeld] = useState(() => ledgerTransportService.getConnectedDevice());
  useEffect(() => ledgerTransportService.on('connected', setHeld), []);
  return held && (devices.find(({ id }) => id === held.id) ?? { ...held, connected: false });
}
