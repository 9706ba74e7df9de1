import { useEffect, useReducer, useState } from 'react';

import { useLedgerDevices } from '@/components/ledger/useLedgerDevices';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { useAccounts } from '@/stores/walletStore';
import { importReducer, initialImportState } from './importReducer';
import { useAccountNames } from './useAccountNames';
import { compareWithWallet, useLedgerImport } from './useLedgerImport';
import { useLedgerScan } from './useLedgerScan';

/** The state of an import from a Ledger, and its steps: connect, scan, name, verify and import. */
export function useImportProcess(onImported: (imported: number, failed: number) => void) {
  const known = useAccounts();
  const [isConnecting, setConnecting] = useState(false);
  const [state, dispatch] = useReducer(importReducer, initialImportState);
  const setStatus = (message: string) => dispatch({ type: 'setStatus', message });
  const onDeviceNeeded = () => {
    setConnecting(true);
    setStatus('Connect your Ledger device to continue');
  };

  const device = useLastLedger();
  const names = useAccountNames(state.accounts);
  const { derivedAccounts, ...scanner } = useLedgerScan(device, state, dispatch, onDeviceNeeded);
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
    /** During a scan, the accounts received so far. */
    rows: derivedAccounts.length > 0 ? compareWithWallet(derivedAccounts, known) : state.accounts,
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
        scanner.scanIfNeeded(connected);
      },
      onDisconnected: () => setStatus('Ledger device disconnected'),
    },
  };
}

export type ImportProcess = ReturnType<typeof useImportProcess>;

/** The Ledger that was connected last, even if it is disconnected by now. */
function useLastLedger(): LedgerDeviceInfo | null {
  const devices = useLedgerDevices();
  const [last, setLast] = useState(() => ledgerTransportService.getConnectedDevice());
  useEffect(() => ledgerTransportService.on('connected', setLast), []);
  return last && (devices.find(({ id }) => id === last.id) ?? { ...last, connected: false });
}
