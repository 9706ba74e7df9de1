import { getCauseChain, findCause } from '@/utils/errors/errorCauses';
import { untilAborted } from '@/utils/async/untilAborted';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
} from '@/services/model/errors';
import { isLedgerSigningInProgress } from '@/services/ledger/signingFlag';
import { ConnectionCancelledError } from '@/services/ledger/transport/ConnectRun';
import { watchForOthers } from '@/services/ledger/transport/otherLedgers';
import { isLocked } from '@/services/ledger/transport/transportErrors';
import { ledgerTransportService as transport } from '@/services/ledger/transport/transportService';
import type {
  LedgerDeviceInfo,
  LedgerStage,
  LedgerWatch,
  WantedLedger,
} from '@/services/ledger/types';
import { ledgerAlgorandService } from './algorandApp';

/** For a device that nobody sees to, and for another one in its place. */
const LIMIT = 15_000;
const AWAY = 'Ledger device not found.';

/**
 * Does the work as soon as the device is connected, unlocked and in its Algorand app. While somebody watches, what is
 * in the way is told and waited for, also when the work fails of it. Otherwise it is a failure.
 */
export function whenReady<T>(
  wanted: WantedLedger,
  watch: LedgerWatch,
  work: (device: LedgerDeviceInfo) => Promise<T>,
): Promise<T> {
  // A device that asks its user something can't be stopped, but nobody has to wait for it
  const givenUp = untilAborted(watch.signal).then(() => {
    throw new ConnectionCancelledError();
  });
  return Promise.race([new Guide(wanted, watch).lead(work), givenUp]);
}

class Guide {
  private deviceId: string;
  /** Another device, that was connected because the wanted one stayed away. */
  private candidateId?: string;
  /** Other devices, that don't have the key. */
  private readonly refused = new Set<string>();
  /** A device that is connected and doesn't answer may do so over a new connection. */
  private isStuck = false;

  constructor(
    private readonly wanted: WantedLedger,
    private readonly watch: LedgerWatch,
  ) {
    this.deviceId = wanted.deviceId;
  }

  async lead<T>(work: (device: LedgerDeviceInfo) => Promise<T>): Promise<T> {
    const { signal, onLedgerStage } = this.watch;
    for (;;) {
      try {
        while (this.isStuck || !(await this.isConnected())) await this.reach();
        await requireApp(onLedgerStage !== undefined);
        const device = transport.getConnectedDevice();
        if (signal?.aborted) throw new ConnectionCancelledError();
        if (!device) throw new LedgerDeviceNotConnectedError();
        return await work(device);
      } catch (error) {
        const obstacle = obstacleIn(error);
        if (signal?.aborted || !onLedgerStage || !obstacle) throw error;
        this.isStuck = obstacle.status === 'connecting';
        this.tell(obstacle.status, obstacle.text);
        await wait(obstacle.pause);
      }
    }
  }

  /** The right key makes the right device, whatever id it has. */
  private async isConnected(): Promise<boolean> {
    const { address, derivationIndex = 0 } = this.wanted;
    const device = transport.getConnectedDevice();
    if (device?.id === this.deviceId) return true;
    if (!device || !address || this.refused.has(device.id)) return false;
    try {
      assertIdle();
      await ledgerAlgorandService.requireKey(address, derivationIndex, { attempts: 1 });
    } catch (error) {
      if (findCause(error, LedgerAccountError)?.code === 'LEDGER_INVALID_DEVICE')
        this.refused.add(device.id);
      // One that was connected for something else may be in any state
      if (device.id !== this.candidateId) return false;
      throw error;
    }
    this.deviceId = device.id;
    return true;
  }

  private async reach(): Promise<void> {
    const { deviceId, wanted, isStuck: forceReconnect } = this;
    const { signal, onLedgerStage } = this.watch;
    await transport.initialize();
    const known = this.findDevice();
    if (known) this.tell('connecting');
    else this.tell('searching', `${AWAY} Please ensure it is connected and unlocked.`);
    const stopLooking = transport.on('deviceDiscovered', ({ id }) => {
      if (id !== deviceId) return;
      stopLooking();
      this.tell('connecting');
    });
    const others = wanted.address ? watchForOthers(deviceId, this.refused) : undefined;
    const transportType = known?.type ?? (/^\d+:\d+$/.test(deviceId) ? 'usb' : 'ble');
    const own = transport
      .connect(deviceId, { transportType, forceReconnect, signal })
      .then(() => null);
    const first = Promise.race([own, others?.found ?? own]);
    const other = await (onLedgerStage ? first : withTimeLimit(first, LIMIT)).finally(() => {
      stopLooking();
      others?.stop();
    });
    this.isStuck = false;
    if (other !== null) transport.cancelConnect();
    if (other) return this.reachOther(other);
    if (other === null && transport.getConnectedDevice()) return;
    throw new LedgerDeviceNotConnectedError(
      other === null
        ? 'Unable to connect to the Ledger device. Ensure it is unlocked and the Algorand app is open.'
        : known
          ? 'Ledger device is not available. Ensure it is powered on, unlocked, and the Algorand app is open.'
          : `${AWAY} Please power on your Ledger and open the Algorand app.`,
    );
  }

  private async reachOther({ id, type }: LedgerDeviceInfo): Promise<void> {
    this.candidateId = id;
    const { signal } = this.watch;
    const connecting = transport.connect(id, { transportType: type, signal });
    if (await withTimeLimit(connecting, LIMIT)) return;
    transport.cancelConnect();
    this.refused.add(id);
  }

  private tell(status: LedgerStage['status'], text?: string): void {
    const { signal, onLedgerStage } = this.watch;
    if (!signal?.aborted) onLedgerStage?.({ status, text, device: this.findDevice() });
  }

  private findDevice(): LedgerDeviceInfo | undefined {
    return transport.getDevices().find(({ id }) => id === this.deviceId);
  }
}

function assertIdle(): void {
  if (!isLedgerSigningInProgress()) return;
  throw new LedgerAccountError(
    'Your Ledger still asks about an earlier transaction. Reject it there to go on.',
    'LEDGER_BUSY',
  );
}

async function requireApp(isWatched: boolean): Promise<void> {
  assertIdle();
  try {
    await ledgerAlgorandService.verifyApp({ requireAppOpen: true, attempts: isWatched ? 1 : 3 });
  } catch (error) {
    // The device may have been busy with another command; the work itself will tell
    if (isWatched || (error as LedgerAccountError).code !== 'LEDGER_COMMUNICATION_ERROR')
      throw error;
    console.warn('Ledger app check skipped:', error);
  }
}

/** What passes by itself, or when the user sees to the device, and how soon to look again. */
function obstacleIn(error: unknown) {
  if (getCauseChain(error).some(isLocked))
    return {
      status: 'device_locked',
      text: 'Please unlock your Ledger device and try again',
      pause: 1_000,
    } as const;
  if (findCause(error, LedgerAppNotOpenError))
    return {
      status: 'app_required',
      text: 'Please open the Algorand app on your Ledger device',
      pause: 1_500,
    } as const;
  const device = findCause(error, LedgerAccountError);
  if (device?.code === 'LEDGER_BUSY')
    return { status: 'error', text: device.message, pause: 1_000 } as const;
  const isAway =
    device instanceof LedgerDeviceNotConnectedError ||
    device?.code === 'LEDGER_COMMUNICATION_ERROR';
  return isAway
    ? ({ status: 'connecting', text: device.message, pause: 1_000 } as const)
    : undefined;
}
