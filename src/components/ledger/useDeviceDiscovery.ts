import { useEffect, useEffectEvent, useState } from 'react';

import { onForeground } from '@/platform/runtime/foreground';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerPermissions } from '@/services/ledger/types';

/** Searches for devices while it is mounted. */
export function useDeviceDiscovery(onError: (text: string) => void) {
  const [isSearching, setSearching] = useState(true);
  const [permissions, setPermissions] = useState<LedgerPermissions>({});
  const isBluetoothRefused = permissions.bluetoothAuthorized === false;
  const reportError = useEffectEvent((error: Error) => onError(error.message));
  const updatePermissions = useEffectEvent((next: LedgerPermissions) => {
    if (isBluetoothRefused && next.bluetoothAuthorized) onError(''); // which was that it is refused
    setPermissions(next);
  });

  useEffect(() => {
    const unsubscribers = [
      ledgerTransportService.on('permissions', (next) => updatePermissions(next)),
      ledgerTransportService.on('error', (error) => reportError(error)),
      onForeground(() => void ledgerTransportService.retryIfAllowed()),
    ];
    const initialSearch = [
      ledgerTransportService.initialize(),
      ledgerTransportService.startDiscovery(),
    ];
    void Promise.all(initialSearch).then(() => setSearching(false));
    return () => {
      unsubscribers.forEach((unsubscribe) => unsubscribe());
      ledgerTransportService.stopDiscovery();
    };
  }, []);

  return {
    isSearching,
    isBluetoothRefused,
    async refresh() {
      setSearching(true);
      await ledgerTransportService.initialize();
      setSearching(false);
    },
  };
}
