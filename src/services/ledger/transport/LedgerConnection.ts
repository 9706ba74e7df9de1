import type Transport from '@ledgerhq/hw-transport';

import type { LedgerLinks } from '@/platform/ledger/link';
import { untilAborted } from '@/utils/async/untilAborted';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { requestAppInfo } from '@/services/ledger/appInfo';
import { ConnectionCancelledError, ConnectionAttempt } from './ConnectionAttempt';
import type { DeviceSearch } from './DeviceSearch';
import type { DeviceTable } from './DeviceTable';
import { isLedgerSigningInProgress } from '@/services/ledger/signingFlag';
import { explainOpenFailure, isLinkLost, isPermissionFailure, toReadable } from './transportErrors';
import type { LedgerConnectOptions, LedgerEvents } from '@/services/ledger/types';
import type { EventHub } from '@/utils/EventHub';

interface OpenConnection {
  deviceId: string;
  transport: Transport;
  onDisconnect: () => void;
}

const SEARCH_TIMEOUT_MS = 12_000;
const RETRY_DELAY_MS = 2_100;
/** Bluetooth needs a moment after a connection attempt was cancelled. */
const COOLDOWN_AFTER_CANCEL_MS = 1_500;
const CLOSE_TIMEOUT_MS = 2_000;

/** Manages the connection to a Ledger device. There is one at most. */
export class LedgerConnection {
  private current?: OpenConnection;
  private attempt?: ConnectionAttempt;
  private closing?: Promise<void>;
  private lastCancelAt = -COOLDOWN_AFTER_CANCEL_MS;

  constructor(
    private readonly links: LedgerLinks,
    private readonly devices: DeviceTable,
    private readonly search: DeviceSearch,
    private readonly events: EventHub<LedgerEvents>,
  ) {}

  get transport(): Transport | null {
    return this.current?.transport ?? null;
  }

  get deviceId(): string | undefined {
    return this.current?.deviceId;
  }

  /**
   * Tries until the device is connected, the attempt is cancelled or a permission is missing. Concurrent calls for the
   * same device share one attempt.
   */
  async connect(deviceId: string, options: LedgerConnectOptions = {}): Promise<Transport> {
    const { timeoutMs = 30_000, forceReconnect = false, signal } = options;
    if (!deviceId) {
      throw new LedgerDeviceNotConnectedError('A valid Ledger device identifier is required');
    }
    const type = options.transportType ?? this.devices.get(deviceId)?.type;
    if (!type) {
      throw new LedgerDeviceNotConnectedError(
        'Unable to determine transport type for Ledger device',
      );
    }
    while (this.attempt) {
      const { attempt } = this;
      if (attempt.deviceId === deviceId && !attempt.isCancelled)
        return this.waitFor(attempt, signal);
      // There can be only one attempt at a time. One for another device gets some time before it is cancelled.
      if (!attempt.isCancelled) await withTimeLimit(attempt.ended, (timeoutMs * 2) / 3);
      if (this.attempt === attempt) this.cancelConnect();
      await attempt.ended;
    }
    if (this.current?.deviceId === deviceId && !forceReconnect) return this.current.transport;
    if (signal?.aborted) throw new ConnectionCancelledError();
    const attempt = new ConnectionAttempt(deviceId);
    this.attempt = attempt;
    attempt.start(async () => {
      try {
        return await this.tryToConnect(attempt, type);
      } finally {
        this.attempt = undefined;
      }
    });
    return this.waitFor(attempt, signal);
  }

  private waitFor(attempt: ConnectionAttempt, signal?: AbortSignal): Promise<Transport> {
    attempt.waiterCount++;
    const aborted = untilAborted(signal).then(() => {
      attempt.waiterCount--;
      if (attempt.waiterCount === 0 && this.attempt === attempt) this.cancelConnect();
      throw new ConnectionCancelledError();
    });
    return Promise.race([attempt.outcome, aborted]);
  }

  cancelConnect(): void {
    if (!this.attempt || this.attempt.isCancelled) return;
    this.lastCancelAt = performance.now();
    this.attempt.cancel();
  }

  private async tryToConnect(attempt: ConnectionAttempt, type: 'ble' | 'usb'): Promise<Transport> {
    await this.disconnect();
    const cooldown = this.lastCancelAt + COOLDOWN_AFTER_CANCEL_MS - performance.now();
    if (cooldown > 0) await attempt.unlessCancelled(wait(cooldown));
    const search = { ble: type === 'ble', usb: type === 'usb' };
    const starting = this.search.start(search);
    try {
      await attempt.unlessCancelled(starting);
      const failure = this.search.failureOf(type);
      if (failure) throw failure;
      for (;;) {
        try {
          return this.setCurrent(attempt.deviceId, await this.open(attempt, type));
        } catch (error) {
          if (attempt.isCancelled || isPermissionFailure(error)) throw error;
        }
        // Restarts the scan, unless it has other users
        this.search.stop(search);
        void this.search.start(search);
        await attempt.unlessCancelled(wait(RETRY_DELAY_MS));
      }
    } finally {
      this.search.stop(search);
    }
  }

  private async open(attempt: ConnectionAttempt, type: 'ble' | 'usb'): Promise<Transport> {
    const { deviceId } = attempt;
    if (type === 'ble') {
      await this.search.waitForDevice(deviceId, SEARCH_TIMEOUT_MS, attempt.cancelled);
      attempt.throwIfCancelled();
    }
    try {
      const link = this.links[type];
      if (!link) throw new LedgerDeviceNotConnectedError();
      const open = this.devices.getOpenFunction(deviceId) ?? (() => link.openKnown(deviceId));
      const transport = await open();
      if (attempt.isCancelled) await close(transport);
      attempt.throwIfCancelled();
      return transport;
    } catch (failure) {
      attempt.throwIfCancelled();
      const error = explainOpenFailure(failure, type);
      this.events.emit('error', error);
      throw error;
    }
  }

  private setCurrent(deviceId: string, transport: Transport): Transport {
    const connection = {
      deviceId,
      transport,
      onDisconnect: () => this.handleDisconnect(connection),
    };
    transport.on('disconnect', connection.onDisconnect);
    this.current = connection;
    this.devices.markDeviceConnected(deviceId);
    return transport;
  }

  private handleDisconnect(connection: OpenConnection): void {
    if (this.current !== connection) return;
    this.current = undefined;
    this.devices.markDeviceDisconnected(connection.deviceId);
  }

  /** Emits no `disconnected` event, as `deviceRemoved` is emitted instead. */
  handleRemovedDevice(deviceId: string): void {
    if (this.current?.deviceId !== deviceId) return;
    this.current = undefined;
    this.devices.connectedId = null;
  }

  /** Never rejects. */
  async disconnect(): Promise<void> {
    const { current } = this;
    if (current) {
      this.current = undefined;
      current.transport.off('disconnect', current.onDisconnect);
      this.closing = close(current.transport)
        .catch((error) => this.events.emit('error', toReadable(error)))
        .then(() => this.devices.markDeviceDisconnected(current.deviceId));
    }
    await this.closing;
  }

  /** Ends the connection if it is lost, but not if the device is only busy or locked. */
  async checkConnectionHealth(): Promise<void> {
    const { current } = this;
    if (!current || isLedgerSigningInProgress()) return;
    try {
      await requestAppInfo(current.transport);
    } catch (error) {
      if (this.current !== current || !isLinkLost(error)) return;
      this.events.emit('error', toReadable(error));
      this.handleDisconnect(current);
    }
  }
}

/** While the device shows a prompt, closing takes until the user responds, so there is a time limit. */
async function close(transport: Transport): Promise<void> {
  await withTimeLimit(transport.close(), CLOSE_TIMEOUT_MS);
}
