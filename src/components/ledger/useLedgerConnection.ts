import { useEffect, useEffectEvent, useRef, useState } from 'react';

import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { addDebugEntry } from '@/utils/debugLog';
import { errorMessage } from '@/utils/errors/errorMessage';
import { useLedgerDevices } from './useLedgerDevices';

export interface LedgerConnectionEvents {
  /** Called once for each connection, including those made by other parts of the app. */
  onConnected: (device: LedgerDeviceInfo) => void;
  onDisconnected?: () => void;
}

/** The selected device and its connection. */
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

  const currentAttempt = useRef<object>(undefined);

  const handleConnected = useEffectEvent((device: LedgerDeviceInfo) => {
    currentAttempt.current = undefined;
    setConnecting(false);
    setSelectedId(device.id);
    setMessage('Connected to Ledger device');
    setError('');
    onConnected(device);
  });
  const handleDisconnected = useEffectEvent(() => {
    setMessage('Ledger device disconnected');
    onDisconnected?.();
  });
  const handleRemoved = useEffectEvent((id: string) => {
    if (selected?.connected && selected.id === id) handleDisconnected();
  });
  useEffect(() => {
    const unsubscribers = [
      ledgerTransportService.on('connected', (device) => handleConnected(device)),
      ledgerTransportService.on('disconnected', () => handleDisconnected()),
      ledgerTransportService.on('deviceRemoved', ({ id }) => handleRemoved(id)),
    ];
    return () => unsubscribers.forEach((unsubscribe) => unsubscribe());
  }, []);

  /** The transport waits for a missing device until the attempt is cancelled. */
  function cancelAttempt(): void {
    if (!currentAttempt.current) return;
    currentAttempt.current = undefined;
    setConnecting(false);
    ledgerTransportService.cancelConnect();
  }
  const cancelOnUnmount = useEffectEvent(cancelAttempt);
  useEffect(() => () => cancelOnUnmount(), []);

  return {
    selected,
    isConnecting,
    message,
    error,
    setError,
    select(device: LedgerDeviceInfo) {
      if (device.id !== selectedId) cancelAttempt();
      setSelectedId(device.id);
      setError('');
      setMessage(device.connected ? 'Device already connected' : '');
    },
    async connect({ id, name, type }: LedgerDeviceInfo) {
      const attempt = (currentAttempt.current = {});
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
        if (currentAttempt.current !== attempt) return; // cancelled, because another device was selected
        setMessage('');
        setError(errorMessage(failure));
      }
      currentAttempt.current = undefined;
      setConnecting(false);
    },
    async disconnect() {
      await ledgerTransportService.disconnect();
      setMessage('Device disconnected');
    },
  };
}
