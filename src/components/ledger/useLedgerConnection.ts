import { useEffect, useEffectEvent, useRef, useState } from 'react';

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

  const attempt = useRef<object>(undefined);

  const connected = useEffectEvent((device: LedgerDeviceInfo) => {
    attempt.current = undefined;
    setConnecting(false);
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

  /** An absent device is waited for until somebody has enough of it. */
  function giveUp(): void {
    if (!attempt.current) return;
    attempt.current = undefined;
    setConnecting(false);
    ledgerTransportService.cancelConnect();
  }
  const leave = useEffectEvent(giveUp);
  useEffect(() => () => leave(), []);

  return {
    selected,
    isConnecting,
    message,
    error,
    setError,
    select(device: LedgerDeviceInfo) {
      if (device.id !== selectedId) giveUp();
      setSelectedId(device.id);
      setError('');
      setMessage(device.connected ? 'Device already connected' : '');
    },
    async connect({ id, name, type }: LedgerDeviceInfo) {
      const own = (attempt.current = {});
      setConnecting(true);
      setMessage('Connecting to Ledger device...');
      setError('');
      addDebugEntry('Connection attempt started', { id, name, type });
      try {
        await ledgerTransportService.connect(id, { transportType: type });
        addDebugEntry('Connection successful', ledgerTransportService.getConnectedDevice());
        setMessage('Ledger device connected');
      } catch (failure) {
        addDebugEntry('Connection failed', { id, error: errorMessage(failure) });
        if (attempt.current !== own) return; // given up for another device
        setMessage('');
        setError(errorMessage(failure));
      }
      attempt.current = undefined;
      setConnecting(false);
    },
    async disconnect() {
      await ledgerTransportService.disconnect();
      setMessage('Device disconnected');
    },
  };
}
