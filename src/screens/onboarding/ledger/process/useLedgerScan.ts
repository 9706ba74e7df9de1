import { type Dispatch, useEffect, useEffectEvent, useRef, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { ConnectionCancelledError } from '@/services/ledger/transport/ConnectRun';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import { whenReady } from '@/services/ledger/app/whenReady';
import { type ImportAction, type ImportState, listing } from './importReducer';
import { type Obstacle, obstacleText, obstacleIn, remedies } from './obstacles';

const GOES_ON = 'The scan goes on by itself once that is done.';

/** Reads the accounts in the window from the device: by itself as long as none are listed. */
export function useLedgerScan(
  held: LedgerDeviceInfo | null,
  { accounts, startIndex, count, isScanning }: ImportState,
  dispatch: Dispatch<ImportAction>,
  onDeviceNeeded: () => void,
) {
  const [arrived, setArrived] = useState<LedgerDerivedAccount[]>([]);
  const [obstacle, setObstacle] = useState<Obstacle>();
  const scannedDevice = useRef<string>(undefined);
  const { run } = useOneAtATime();
  const isOpen = useRef(false);

  const scanWith = async (device: LedgerDeviceInfo) => {
    setObstacle(undefined);
    dispatch({ type: 'setScanning', value: true });
    dispatch({ type: 'setStatus', message: 'Scanning for Ledger accounts...' });
    try {
      const found = await MultiAccountWalletService.detectLedgerAccounts(device, {
        startIndex,
        count,
        displayFirst: true,
        onDerived: (account) =>
          setArrived((earlier) => [...earlier.filter(isNot(account)), account]),
      });
      scannedDevice.current = device.id;
      dispatch(listing(found));
      const noun = found.length === 1 ? 'account' : 'accounts';
      dispatch({ type: 'setStatus', message: `Found ${found.length} ${noun} in this range.` });
    } catch (error) {
      dispatch({ type: 'setStatus', message: '' });
      if (isOpen.current && !(error instanceof ConnectionCancelledError)) fail(error);
    } finally {
      setArrived([]);
      dispatch({ type: 'setScanning', value: false });
    }
  };

  const scan = (device = held) => (device ? run(() => scanWith(device)) : onDeviceNeeded());

  const fail = (error: unknown) => {
    console.error('Failed to detect Ledger accounts:', error);
    const removable = accounts.length === 0 ? obstacleIn(error) : undefined;
    setObstacle(removable);
    const text = obstacleText(error, 'Failed to detect Ledger accounts');
    showDialog('Ledger Scan Failed', removable ? `${text}\n\n${GOES_ON}` : text);
  };

  const scanUnlessListed = (device = held) => {
    if (!device || obstacle) return;
    // Accounts of another device can't be imported from this one
    const isOutdated = accounts.length > 0 && device.id !== scannedDevice.current;
    if (isOutdated) dispatch(listing([]));
    if (isOutdated || accounts.length === 0) void scan(device);
  };
  const windowChanged = useEffectEvent(() => scanUnlessListed());
  useEffect(() => windowChanged(), [startIndex, count]);

  const untilReady = useEffectEvent((signal: AbortSignal) =>
    whenReady({ deviceId: held!.id }, { signal, onLedgerStage: () => {} }, async () => {}),
  );
  const goOn = useEffectEvent((signal: AbortSignal) => signal.aborted || void scan());
  useEffect(() => {
    if (!obstacle) return;
    const stop = new AbortController();
    const { signal } = stop;
    // What can't be waited for is told by another scan
    void untilReady(signal)
      .catch(() => undefined)
      .then(() => goOn(signal));
    return () => stop.abort();
  }, [obstacle]);

  const stopWaiting = () => {
    setObstacle(undefined);
    ledgerTransportService.cancelConnect();
  };
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      ledgerTransportService.cancelConnect();
    };
  }, []);

  const isConnecting = isScanning && !held?.connected;
  return {
    scan: () => scan(),
    /** For a device that the user has connected. */
    scanUnlessListed,
    /** What the device has given of the scan under way. */
    arrived,
    /** What the user has to do on the device now. */
    task: obstacle
      ? `${remedies[obstacle]} ${GOES_ON}`
      : isConnecting
        ? remedies.away
        : arrived.length === 1
          ? `Your Ledger shows an address. Approve it there if it is this one:\n${arrived[0]!.address}`
          : undefined,
    /** For whoever wants to connect another device. */
    stopWaiting,
  };
}

const isNot =
  ({ derivationIndex }: LedgerDerivedAccount) =>
  (other: LedgerDerivedAccount) =>
    other.derivationIndex !== derivationIndex;
