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
import { ConnectionCancelledError } from '@/services/ledger/transport/ConnectionAttempt';
import { findOtherLedgers } from '@/services/ledger/transport/otherLedgers';
import { isLocked } from '@/services/ledger/transport/transportErrors';
import { ledgerTransportService as transport } from '@/services/ledger/transport/transportService';
import type {
  LedgerDeviceInfo,
  LedgerStage,
  LedgerCallbacks,
  LedgerTarget,
} from '@/services/ledger/types';
import { ledgerAlgorandService } from './algorandApp';

/** Without `onLedgerStage`, and for devices other than the known one. */
const CONNECT_TIMEOUT_MS = 15_000;
const NOT_FOUND = 'Ledger device not found.';

/**
 * Calls `work` when the device is connected and unlocked and its Algorand app is open. With `onLedgerStage`, it reports
 * what is missing and waits for it, and repeats `work` if that fails for such a reason. Otherwise it rejects.
 */
export function whenReady<T>(
  target: LedgerTarget,
  callbacks: LedgerCallbacks,
  work: (device: LedgerDeviceInfo) => Promise<T>,
): Promise<T> {
  // A prompt on the device can't be cancelled, so just stop waiting for it
  const cancelled = untilAborted(callbacks.signal).then(() => {
    throw new ConnectionCancelledError();
  });
  return Promise.race([new DevicePreparation(target, callbacks).run(work), cancelled]);
}

class DevicePreparation {
  private deviceId: string;
  /** Another device that was connected because the known one wasn't found. */
  private candidateId?: string;
  /** Other devices that don't have the key or can't be connected. */
  private readonly ignoredIds = new Set<string>();
  /** The device is connected but doesn't respond, so a new connection is needed. */
  private isStuck = false;

  constructor(
    private readonly target: LedgerTarget,
    private readonly callbacks: LedgerCallbacks,
  ) {
    this.deviceId = target.deviceId;
  }

  async run<T>(work: (device: LedgerDeviceInfo) => Promise<T>): Promise<T> {
    const { signal, onLedgerStage } = this.callbacks;
    for (;;) {
      try {
        while (this.isStuck || !(await this.isConnected())) await this.connect();
        await requireApp(onLedgerStage !== undefined);
        const device = transport.getConnectedDevice();
        if (signal?.aborted) throw new ConnectionCancelledError();
        if (!device) throw new LedgerDeviceNotConnectedError();
        return await work(device);
      } catch (error) {
        const obstacle = findObstacle(error);
        if (signal?.aborted || !onLedgerStage || !obstacle) throw error;
        this.isStuck = obstacle.status === 'connecting';
        this.report(obstacle.status, obstacle.text);
        await wait(obstacle.pause);
      }
    }
  }

  /** Whether a device with the right key is connected. Its id may differ from the known one. */
  private async isConnected(): Promise<boolean> {
    const { address, derivationIndex = 0 } = this.target;
    const device = transport.getConnectedDevice();
    if (device?.id === this.deviceId) return true;
    if (!device || !address || this.ignoredIds.has(device.id)) return false;
    try {
      assertIdle();
      await ledgerAlgorandService.requireKey(address, derivationIndex, { attempts: 1 });
    } catch (error) {
      if (findCause(error, LedgerAccountError)?.code === 'LEDGER_INVALID_DEVICE')
        this.ignoredIds.add(device.id);
      // Errors of a device that was connected for another purpose don't matter
      if (device.id !== this.candidateId) return false;
      throw error;
    }
    this.deviceId = device.id;
    return true;
  }

  private async connect(): Promise<void> {
    const unsubscribe = transport.on('error', ({ message }) => {
      const isTryingOther = this.candidateId && !this.ignoredIds.has(this.candidateId);
      if (isTryingOther || this.findDevice()) this.report('connecting', message);
    });
    await this.findAndConnect().finally(unsubscribe);
  }

  private async findAndConnect(): Promise<void> {
    const { deviceId, target, isStuck: forceReconnect } = this;
    const { signal, onLedgerStage } = this.callbacks;
    await transport.initialize();
    const known = this.findDevice();
    if (known) this.report('connecting');
    else this.report('searching', `${NOT_FOUND} Please ensure it is connected and unlocked.`);
    const unsubscribe = transport.on('deviceDiscovered', ({ id }) => {
      if (id !== deviceId) return;
      unsubscribe();
      this.report('connecting');
    });
    const others = target.address ? findOtherLedgers(deviceId, this.ignoredIds) : undefined;
    const transportType = known?.type ?? (/^\d+:\d+$/.test(deviceId) ? 'usb' : 'ble');
    const own = transport
      .connect(deviceId, { transportType, forceReconnect, signal })
      .then(() => null);
    const first = Promise.race([own, others?.found ?? own]);
    const other = await (onLedgerStage ? first : withTimeLimit(first, CONNECT_TIMEOUT_MS)).finally(
      () => {
        unsubscribe();
        others?.stop();
      },
    );
    this.isStuck = false;
    if (other !== null) transport.cancelConnect();
    if (other) return this.connectToOther(other);
    if (other === null && transport.getConnectedDevice()) return;
    throw new LedgerDeviceNotConnectedError(
      other === null
        ? 'Unable to connect to the Ledger device. Ensure it is unlocked and the Algorand app is open.'
        : known
          ? 'Ledger device is not available. Ensure it is powered on, unlocked, and the Algorand app is open.'
          : `${NOT_FOUND} Please power on your Ledger and open the Algorand app.`,
    );
  }

  private async connectToOther({ id, type }: LedgerDeviceInfo): Promise<void> {
    this.candidateId = id;
    const { signal } = this.callbacks;
    const connecting = transport.connect(id, { transportType: type, signal });
    if (await withTimeLimit(connecting, CONNECT_TIMEOUT_MS)) return;
    transport.cancelConnect();
    this.ignoredIds.add(id);
  }

  private report(status: LedgerStage['status'], text?: string): void {
    const { signal, onLedgerStage } = this.callbacks;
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
    // The device may only have been busy with another command. If not, the work itself will fail.
    if (isWatched || (error as LedgerAccountError).code !== 'LEDGER_COMMUNICATION_ERROR')
      throw error;
    console.warn('Ledger app check skipped:', error);
  }
}

/** Returns what the user has to do if the error is temporary, and how long to wait before the next attempt. */
function findObstacle(error: unknown) {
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
  const isDisconnected =
    device instanceof LedgerDeviceNotConnectedError ||
    device?.code === 'LEDGER_COMMUNICATION_ERROR';
  return isDisconnected
    ? ({ status: 'connecting', text: device.message, pause: 1_000 } as const)
    : undefined;
}
