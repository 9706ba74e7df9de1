import { causesOf, findCause, toError } from '@/utils/errors/errorCauses';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { wait } from '@/utils/async/wait';
import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
} from '@/services/model/errors';
import type { LedgerSigningInfo } from '@/services/accounts/ledger/ledgerDetails';
import { ledgerAlgorandService } from '@/services/ledger/app/algorandApp';
import { isLedgerSigningInProgress } from '@/services/ledger/signingFlag';
import { isLocked } from '@/services/ledger/transport/transportErrors';
import { watchForOthers } from '@/services/ledger/transport/otherLedgers';
import { ledgerTransportService as transport } from '@/services/ledger/transport/transportService';
import type { LedgerDeviceInfo } from '@/services/ledger/types';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import type { LedgerStatus } from '@/services/authorisation/authState';
import type { LedgerFlow, SigningFlow } from '@/services/authorisation/deviceFlows';

/** Why the device can't sign now, and how soon to look again. Without a time the user has to ask for it. */
interface Obstacle {
  status: LedgerStatus;
  text: string;
  pause?: number;
}

/** How long a device that has just shown up may take to be connected. */
const OTHER_LIMIT = 15_000;

/** Leads the user to a device that is connected, unlocked and in the Algorand app, then has it sign. */
class LedgerGuide implements LedgerFlow {
  private attempts = 0;
  private isStuck = false;
  private deviceId: string;
  /** Another device, that was connected because the account's own stayed away. */
  private candidateId?: string;
  /** Other devices, that don't have the key. */
  private readonly refused = new Set<string>();
  private readonly stops: (() => void)[];

  constructor(
    private readonly flow: SigningFlow,
    private readonly signer: LedgerSigningInfo,
  ) {
    this.deviceId = signer.deviceId;
    const isOurs = ({ id }: { id: string }) => id === this.deviceId;
    const onLoss = (device: { id: string }) => {
      if (isOurs(device) && flow.getState().state === 'signing')
        this.show('connecting', 'Ledger device disconnected');
    };
    this.stops = [
      transport.on('disconnected', onLoss),
      transport.on('deviceRemoved', onLoss),
      transport.on('deviceDiscovered', (device) => {
        if (isOurs(device) && flow.getState().ledgerStatus === 'searching') this.show('connecting');
      }),
    ];
  }

  async start(): Promise<void> {
    await transport.initialize();
    await this.prepare();
  }

  retry(): Promise<void> {
    return this.prepare();
  }

  signingFailed(error: Error): void {
    const { pause } = this.tell(error);
    if (pause) void this.prepare();
  }

  stop(): void {
    this.attempts++;
    this.stops.forEach((stop) => stop());
    transport.cancelConnect();
  }

  /** Goes on until the device is ready, the flow is over or the user has to decide. */
  private async prepare(): Promise<void> {
    const attempt = ++this.attempts;
    const isCurrent = () => attempt === this.attempts && this.flow.isCurrent();
    while (isCurrent()) {
      try {
        await this.connect(isCurrent);
        if (isCurrent()) await requireReadyApp();
        if (!isCurrent()) return;
        this.show('ready');
        return this.flow.sign();
      } catch (error) {
        if (!isCurrent()) return;
        const { pause } = this.tell(toError(error));
        if (!pause) return;
        await wait(pause);
      }
    }
  }

  private async connect(isCurrent: () => boolean): Promise<void> {
    while (isCurrent() && (this.isStuck || !(await this.isConnected()))) await this.reach();
  }

  /** The right key makes the right device, whatever id it has. */
  private async isConnected(): Promise<boolean> {
    const device = transport.getConnectedDevice();
    if (!device || this.refused.has(device.id)) return false;
    if (device.id === this.deviceId) return true;
    try {
      await requireReadyApp();
      await ledgerAlgorandService.requireKey(this.signer.address, this.signer.derivationIndex);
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
    const { deviceId } = this;
    const device = this.findDevice();
    if (device) this.show('connecting');
    else
      this.show(
        'searching',
        'Ledger device not found. Please ensure it is connected and unlocked.',
      );
    const transportType = device?.type ?? (/^\d+:\d+$/.test(deviceId) ? 'usb' : 'ble');
    const others = watchForOthers(deviceId, this.refused);
    try {
      const own = transport.connect(deviceId, { transportType, forceReconnect: this.isStuck });
      const other = await Promise.race([own.then(() => undefined), others.found]);
      if (other) await this.reachOther(other);
      this.isStuck = false;
    } finally {
      others.stop();
    }
  }

  private async reachOther({ id, type }: LedgerDeviceInfo): Promise<void> {
    this.candidateId = id;
    transport.cancelConnect();
    const connecting = transport.connect(id, { transportType: type });
    if (await withTimeLimit(connecting, OTHER_LIMIT)) return;
    transport.cancelConnect();
    this.refused.add(id);
  }

  private tell(error: Error): Obstacle {
    const obstacle = obstacleIn(error);
    // A device that is connected and doesn't answer may do so over a new connection
    this.isStuck = obstacle.status === 'connecting';
    this.show(obstacle.status, obstacle.text);
    return obstacle;
  }

  private show(ledgerStatus: LedgerStatus, ledgerError: string | null = null): void {
    this.flow.update({ ledgerStatus, ledgerError, ledgerDevice: this.findDevice() ?? null });
  }

  private findDevice() {
    return transport.getDevices().find(({ id }) => id === this.deviceId);
  }
}

async function requireReadyApp(): Promise<void> {
  if (isLedgerSigningInProgress()) {
    throw new LedgerAccountError(
      'Your Ledger still asks about an earlier transaction. Reject it there to go on.',
      'LEDGER_BUSY',
    );
  }
  await ledgerAlgorandService.verifyApp({ requireAppOpen: true, attempts: 1 });
}

function obstacleIn(error: Error): Obstacle {
  if (causesOf(error).some(isLocked))
    return {
      status: 'device_locked',
      text: 'Please unlock your Ledger device and try again',
      pause: 1_000,
    };
  if (findCause(error, LedgerAppNotOpenError))
    return {
      status: 'app_required',
      text: 'Please open the Algorand app on your Ledger device',
      pause: 1_500,
    };
  const device = findCause(error, LedgerAccountError);
  const text = device?.message ?? explainFailure(error);
  if (device instanceof LedgerDeviceNotConnectedError) {
    return { status: 'connecting', text, pause: 1_000 };
  }
  switch (device?.code) {
    case 'LEDGER_COMMUNICATION_ERROR':
      return { status: 'connecting', text, pause: 1_000 };
    case 'LEDGER_BUSY':
      return { status: 'error', text, pause: 1_000 };
    default:
      return { status: 'error', text };
  }
}

export const ledgerFlow = (flow: SigningFlow, signer: LedgerSigningInfo): LedgerFlow =>
  new LedgerGuide(flow, signer);
