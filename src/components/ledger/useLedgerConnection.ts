import { useEffect, useEffectEvent, useState } from 'react';

import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { addDebugEntry } from '@/utils/debugLog';
import { errorMessage } from '@/utils/errors/errorMessage';
import { useLedgerDevices } from './useLedgerDevices';

export interface LedgerConnectionEvents {
  /** Called once for each connection, also for one that another part of the app has made. */
  onConnected: (device: LedgerDeviceInfo) => void;
  onDisconnected?: () => void;
}

/** The device that the user has picked, and its connection. */
export function useLedgerConnection(
  { onConnected, onDisconnected }: LedgerConnectionEvents,
  initialDeviceId?: string,
) {
  const devices = useLedgerDevices();
  const [selectedId, setSelectedId] = useState(
    () => initialDeviceId ?? ledgerTransportService.getConnectedDevice()?.id,
  );
  const [isConnecting, setConnecting] = useState(false);
  const [message, setMessage] = useState('');
  const [error, setError] = useState('');
  const selected = devices.find(({ id }) => id === selectedId);

  const connected = useEffectEvent((device: LedgerDeviceInfo) => {
    setSelectedId(device.id);
    setMessage('Connected to Ledger device');
    setError('');
    onConnected(device);
  });
  const disconnected = useEffectEvent(() => {
    setMessage('Ledger device disconnected');
    onDisconnected?.();
  });
  const removed = useEffectEvent((id: string) => {
    if (selected?.connected && selected.id === id) disconnected();
  });
  useEffect(() => {
    const stops = [
      ledgerTransportService.on('connected', (device) => connected(device)),
      ledgerTransportService.on('disconnected', () => disconnected()),
      ledgerTransportService.on('deviceRemoved', ({ id }) => removed(id)),
    ];
    return () => stops.forEach((stop) => stop());
  }, []);

  return {
    selected,
    isConnecting,
    message,
    error,
    setError,
    select(device: LedgerDeviceInfo) {
      setSelectedId(device.id);
      setError('');
      setMessage(device.connected ? 'Device already connected' : '');
    },
    async connect({ id, name, type }: LedgerDeviceInfo) {
      setConnecting(true);
      setMessage('Connecting to Ledger device...');
      setError('');
      addDebugEntry('Connection attempt started', { id, name, type });
      try {
        await ledgerTransportService.connect(id, { transportType: type });
        addDebugEntry('Connection successful', ledgerTransportService.getConnectedDevice());
        setMessage('Ledger device connected');
      } catch (failure) {
        setMessage('');
        setError(errorMessage(failure));
        addDebugEntry('Connection failed', { id, error: errorMessage(failure) });
      }
      setConnecting(false);
    },
    async disconnect() {
      await ledgerTransportService.disconnect();
      setMessage('Device disconnected');
    },
  };
}
