import { wait } from '@/utils/async/wait';
import { ledgerAlgorandService } from './algorandApp';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';

const PAUSE = 1_500;

/** Resolves once the device is connected, unlocked and in its Algorand app, or nobody waits any more. */
export async function waitUntilReady(
  { id, type }: LedgerDeviceInfo,
  isOver: () => boolean,
): Promise<void> {
  while (!isOver()) {
    try {
      await ledgerTransportService.connect(id, { transportType: type });
      await ledgerAlgorandService.verifyApp({ requireAppOpen: true, attempts: 1 });
      return;
    } catch {
      await wait(PAUSE);
    }
  }
}
