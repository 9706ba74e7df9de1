import { useEffect, useReducer, useState } from 'react';

import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { useAccounts } from '@/stores/walletStore';
import { importReducer, initialImportState } from './importReducer';
import { useAccountNames } from './useAccountNames';
import { compareWithWallet, useLedgerImport } from './useLedgerImport';
import { useLedgerScan } from './useLedgerScan';

/** Everything that has been scanned, chosen and named, and the steps that lead on from there. */
export function useImportProcess(onImported: (imported: number, failed: number) => void) {
  const known = useAccounts();
  const [isConnecting, setConnecting] = useState(false);
  const [state, dispatch] = useReducer(importReducer, initialImportState);
  const setStatus = (message: string) => dispatch({ type: 'setStatus', message });
  const onDeviceNeeded = () => {
    setConnecting(true);
    setStatus('Connect your Ledger device to continue');
  };

  const device = useHeldLedger();
  const names = useAccountNames(state.accounts);
  const { arrived, ...scanner } = useLedgerScan(device, state, dispatch, onDeviceNeeded);
  const importer = useLedgerImport(device, state, dispatch, names.labelOf, {
    onDeviceNeeded,
    onImported,
  });

  return {
    state,
    dispatch,
    device,
    names,
    scanner,
    importer,
    /** Accounts show as soon as they arrive. */
    rows: arrived.length > 0 ? compareWithWallet(arrived, known) : state.accounts,
    hasAccounts: known.length > 0,
    chooseDevice() {
      scanner.stopWaiting();
      setConnecting(true);
    },
    connectionSheet: {
      visible: isConnecting,
      initialDeviceId: device?.id,
      onClose: () => setConnecting(false),
      onConnected(connected: LedgerDeviceInfo) {
        setConnecting(false);
        setStatus('');
        scanner.scanUnlessListed(connected);
      },
      onDisconnected: () => setStatus('Ledger device disconnected'),
    },
  };
}

export type ImportProcess = ReturnType<typeof useImportProcess>;

/** The Ledger to work with: the connected one, and after a disconnection still the same. */
function useHeldLedger(): LedgerDeviceInfo | null {
  const devices = useLedgerDevices();
  const [held, setHeld] = useState(() => ledgerTransportService.getConnectedDevice());
  useEffect(() => ledgerTransportService.on('connected', setHeld), []);
  return held && (devices.find(({ id }) => id === held.id) ?? { ...held, connected: false });
}
