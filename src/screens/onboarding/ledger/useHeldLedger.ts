import { useEffect, useState } from 'react';

import { useLedgerDevices } from '../../../components/ledger/useLedgerDevices';
import { ledgerTransportService } from '../../../services/ledger/transportService';

/** The Ledger to work with: the connected one, and after a disconnection still the same. */
export function useHeldLedger() {
  const devices = useLedgerDevices();
  const [held, setHeld] = useState(() => ledgerTransportService.getConnectedDevice());
  useEffect(() => ledgerTransportService.on('connected', setHeld), []);
  return {
    device: held && (devices.find(({ id }) => id === held.id) ?? { ...held, connected: false }),
    /** Another object for every connection. */
    connection: held,
  };
}
