import { useEffect, useEffectEvent, useState } from 'react';

import { onForeground } from '@/platform/runtime/foreground';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerPermissions } from '@/services/ledger/types';

/** Searches for devices while it is mounted. */
export function useDeviceDiscovery(onError: (text: string) => void) {
  const [isSearching, setSearching] = useState(true);
  const [permissions, setPermissions] = useState<LedgerPermissions>({});
  const fail = useEffectEvent((error: Error) => onError(error.message));

  useEffect(() => {
    const stops = [
      ledgerTransportService.on('permissions', setPermissions),
      ledgerTransportService.on('error', (error) => fail(error)),
      onForeground(() => void ledgerTransportService.retryIfAllowed()),
    ];
    const starting = [ledgerTransportService.initialize(), ledgerTransportService.startDiscovery()];
    void Promise.all(starting).then(() => setSearching(false));
    return () => {
      stops.forEach((stop) => stop());
      ledgerTransportService.stopDiscovery();
    };
  }, []);

  return {
    isSearching,
    isBluetoothRefused: permissions.bluetoothAuthorized === false,
    async refresh() {
      setSearching(true);
      await ledgerTransportService.initialize();
      setSearching(false);
    },
  };
}
