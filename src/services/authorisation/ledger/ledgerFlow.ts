import { causesOf, findCause, toError } from '@/utils/errors/errorCauses';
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
import { ledgerTransportService as transport } from '@/services/ledger/transport/transportService';
import { explainFailure } from '@/services/transactions/send/explainFailure';
import type { LedgerStatus } from '@/services/authorisation/authState';
import type { LedgerFlow, SigningFlow } from '@/services/authorisation/deviceFlows';

/** Why the device can't sign now, and how soon to look again. Without a time the user has to ask for it. */
interface Obstacle {
  status: LedgerStatus;
  text: string;
  pause?: number;
}

/** Leads the user to a device that is connected, unlocked and in the Algorand app, then has it sign. */
class LedgerGuide implements LedgerFlow {
  private attempts = 0;
  private isStuck = false;
  private readonly stops: (() => void)[];

  constructor(
    private readonly flow: SigningFlow,
    private readonly signer: LedgerSigningInfo,
  ) {
    const isOurs = ({ id }: { id: string }) => id === signer.deviceId;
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
        await this.connect();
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

  private async connect(): Promise<void> {
    const { deviceId } = this.signer;
    const device = this.findDevice();
    if (device?.connected && !this.isStuck) return;
    if (device) this.show('connecting');
    else
      this.show(
        'searching',
        'Ledger device not found. Please ensure it is connected and unlocked.',
      );
    const transportType = device?.type ?? (/^\d+:\d+$/.test(deviceId) ? 'usb' : 'ble');
    await transport.connect(deviceId, { transportType, forceReconnect: this.isStuck });
    this.isStuck = false;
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
    return transport.getDevices().find(({ id }) => id === this.signer.deviceId);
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
