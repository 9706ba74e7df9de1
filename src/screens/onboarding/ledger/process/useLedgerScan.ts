import { type Dispatch, useEffect, useEffectEvent, useRef, useState } from 'react';

import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { showDialog } from '@/platform/dialogs/dialogs';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { ConnectionCancelledError } from '@/services/ledger/transport/ConnectionAttempt';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDerivedAccount, LedgerDeviceInfo } from '@/services/ledger/types';
import { whenReady } from '@/services/ledger/app/whenReady';
import { type ImportAction, type ImportState, listAccounts } from './importReducer';
import {
  type LedgerProblem,
  describeLedgerError,
  findLedgerProblem,
  instructions,
} from './ledgerProblems';

const SCAN_GOES_ON = 'The scan goes on by itself once that is done.';

/** Scans the device for accounts in the selected range. As long as none are listed, this starts automatically. */
export function useLedgerScan(
  lastDevice: LedgerDeviceInfo | null,
  { accounts, startIndex, count, isScanning }: ImportState,
  dispatch: Dispatch<ImportAction>,
  onDeviceNeeded: () => void,
) {
  const [derivedAccounts, setDerivedAccounts] = useState<LedgerDerivedAccount[]>([]);
  const [problem, setProblem] = useState<LedgerProblem>();
  const scannedDevice = useRef<string>(undefined);
  const { run } = useOneAtATime();
  const isOpen = useRef(false);

  const scanWith = async (device: LedgerDeviceInfo) => {
    setProblem(undefined);
    dispatch({ type: 'setScanning', value: true });
    dispatch({ type: 'setStatus', message: 'Scanning for Ledger accounts...' });
    try {
      const found = await MultiAccountWalletService.detectLedgerAccounts(device, {
        startIndex,
        count,
        displayFirst: true,
        onDerived: (account) =>
          setDerivedAccounts((earlier) => [...earlier.filter(hasOtherIndex(account)), account]),
      });
      scannedDevice.current = device.id;
      dispatch(listAccounts(found));
      const noun = found.length === 1 ? 'account' : 'accounts';
      dispatch({ type: 'setStatus', message: `Found ${found.length} ${noun} in this range.` });
    } catch (error) {
      dispatch({ type: 'setStatus', message: '' });
      if (isOpen.current && !(error instanceof ConnectionCancelledError)) showFailure(error);
    } finally {
      setDerivedAccounts([]);
      dispatch({ type: 'setScanning', value: false });
    }
  };

  const scan = (device = lastDevice) => (device ? run(() => scanWith(device)) : onDeviceNeeded());

  const showFailure = (error: unknown) => {
    console.error('Failed to detect Ledger accounts:', error);
    const solvable = accounts.length === 0 ? findLedgerProblem(error) : undefined;
    setProblem(solvable);
    const text = describeLedgerError(error, 'Failed to detect Ledger accounts');
    showDialog('Ledger Scan Failed', solvable ? `${text}\n\n${SCAN_GOES_ON}` : text);
  };

  const scanIfNeeded = (device = lastDevice) => {
    if (!device || problem) return;
    // The listed accounts belong to another device and can't be imported from this one
    const isOutdated = accounts.length > 0 && device.id !== scannedDevice.current;
    if (isOutdated) dispatch(listAccounts([]));
    if (isOutdated || accounts.length === 0) void scan(device);
  };
  const onRangeChange = useEffectEvent(() => scanIfNeeded());
  useEffect(() => onRangeChange(), [startIndex, count]);

  const waitForDevice = useEffectEvent((signal: AbortSignal) =>
    whenReady({ deviceId: lastDevice!.id }, { signal, onLedgerStage: () => {} }, async () => {}),
  );
  const scanAgain = useEffectEvent((signal: AbortSignal) => signal.aborted || void scan());
  useEffect(() => {
    if (!problem) return;
    const controller = new AbortController();
    const { signal } = controller;
    // If waiting fails, the next scan shows the reason
    void waitForDevice(signal)
      .catch(() => undefined)
      .then(() => scanAgain(signal));
    return () => controller.abort();
  }, [problem]);

  const stopWaiting = () => {
    setProblem(undefined);
    ledgerTransportService.cancelConnect();
  };
  useEffect(() => {
    isOpen.current = true;
    return () => {
      isOpen.current = false;
      ledgerTransportService.cancelConnect();
    };
  }, []);

  const isConnecting = isScanning && !lastDevice?.connected;
  return {
    scan: () => scan(),
    /** To be called when the user has connected a device. */
    scanIfNeeded,
    /** The accounts received so far in the current scan. */
    derivedAccounts,
    /** What the user has to do on the device now, if anything. */
    instruction: problem
      ? `${instructions[lastDevice?.connected ? problem : 'disconnected']} ${SCAN_GOES_ON}`
      : isConnecting
        ? instructions.disconnected
        : derivedAccounts.length === 1
          ? `Your Ledger shows an address. Approve it there if it is this one:\n${derivedAccounts[0]!.address}`
          : undefined,
    /** To be called before the user connects another device. */
    stopWaiting,
  };
}

const hasOtherIndex =
  ({ derivationIndex }: LedgerDerivedAccount) =>
  (other: LedgerDerivedAccount) =>
    other.derivationIndex !== derivationIndex;
