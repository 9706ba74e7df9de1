import type Transport from '@ledgerhq/hw-transport';

import type { LedgerLinks } from '@/platform/ledger/link';
import { untilAborted } from '@/utils/async/untilAborted';
import { wait } from '@/utils/async/wait';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { LedgerDeviceNotConnectedError } from '@/services/model/errors';
import { askForApp } from '@/services/ledger/appInfo';
import { ConnectionCancelledError, ConnectRun } from './ConnectRun';
import type { DeviceSearch } from './DeviceSearch';
import type { DeviceTable } from './DeviceTable';
import { isLedgerSigningInProgress } from '@/services/ledger/signingFlag';
import { isLinkLost, isPermissionFailure, toReadable } from './transportErrors';
import type { LedgerConnectOptions, LedgerEvents } from '@/services/ledger/types';
import type { EventHub } from '@/utils/EventHub';

interface OpenConnection {
  deviceId: string;
  transport: Transport;
  onDisconnect: () => void;
}

const SEARCH_LIMIT = 12_000;
const PAUSE_BETWEEN_ATTEMPTS = 2_100;
/** The phone's Bluetooth needs a moment after a connection was given up. */
const REST_AFTER_CANCEL = 1_500;
const CLOSE_LIMIT = 2_000;

/** The one connection to a Ledger device, and the way there. */
export class LedgerConnection {
  private current?: OpenConnection;
  private run?: ConnectRun;
  private closing?: Promise<void>;
  private lastCancelAt = -REST_AFTER_CANCEL;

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
   * Tries until it has the device, is cancelled or is not permitted to. Who asks for a device that is
   * being connected already gets the same connection.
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
    while (this.run) {
      const { run } = this;
      if (run.deviceId === deviceId && !run.isCancelled) return this.share(run, signal);
      // Only one may try at a time: a cancelled one ends soon, another one has its time and then gives way
      if (!run.isCancelled) await withTimeLimit(run.ended, (timeoutMs * 2) / 3);
      if (this.run === run) this.cancelConnect();
      await run.ended;
    }
    if (this.current?.deviceId === deviceId && !forceReconnect) return this.current.transport;
    if (signal?.aborted) throw new ConnectionCancelledError();
    const run = new ConnectRun(deviceId);
    this.run = run;
    run.start(async () => {
      try {
        return await this.reach(run, type);
      } finally {
        this.run = undefined;
      }
    });
    return this.share(run, signal);
  }

  private share(run: ConnectRun, signal?: AbortSignal): Promise<Transport> {
    run.waiting++;
    const left = untilAborted(signal).then(() => {
      run.waiting--;
      if (run.waiting === 0 && this.run === run) this.cancelConnect();
      throw new ConnectionCancelledError();
    });
    return Promise.race([run.outcome, left]);
  }

  cancelConnect(): void {
    if (!this.run || this.run.isCancelled) return;
    this.lastCancelAt = performance.now();
    this.run.cancel();
  }

  private async reach(run: ConnectRun, type: 'ble' | 'usb'): Promise<Transport> {
    await this.disconnect();
    const rest = this.lastCancelAt + REST_AFTER_CANCEL - performance.now();
    if (rest > 0) await run.unlessCancelled(wait(rest));
    const search = { ble: type === 'ble', usb: type === 'usb' };
    const starting = this.search.start(search);
    try {
      await run.unlessCancelled(starting);
      const failure = this.search.failureOf(type);
      if (failure) throw failure;
      for (;;) {
        try {
          return this.use(run.deviceId, await this.open(run, type));
        } catch (error) {
          if (run.isCancelled || isPermissionFailure(error)) throw error;
        }
        // Starts the scan anew, unless somebody else is searching too
        this.search.stop(search);
        void this.search.start(search);
        await run.unlessCancelled(wait(PAUSE_BETWEEN_ATTEMPTS));
      }
    } finally {
      this.search.stop(search);
    }
  }

  private async open(run: ConnectRun, type: 'ble' | 'usb'): Promise<Transport> {
    const { deviceId } = run;
    if (type === 'ble') {
      await this.search.waitForDevice(deviceId, SEARCH_LIMIT, run.cancelled);
      run.assertCurrent();
    }
    try {
      const link = this.links[type];
      if (!link) throw new LedgerDeviceNotConnectedError();
      const open = this.devices.openerOf(deviceId) ?? (() => link.openKnown(deviceId));
      const transport = await open();
      if (run.isCancelled) await close(transport);
      run.assertCurrent();
      return transport;
    } catch (failure) {
      const error = toReadable(failure);
      if (!run.isCancelled) this.events.emit('error', error);
      throw error;
    }
  }

  private use(deviceId: string, transport: Transport): Transport {
    const connection = { deviceId, transport, onDisconnect: () => this.lose(connection) };
    transport.on('disconnect', connection.onDisconnect);
    this.current = connection;
    this.devices.markDeviceConnected(deviceId);
    return transport;
  }

  private lose(connection: OpenConnection): void {
    if (this.current !== connection) return;
    this.current = undefined;
    this.devices.markDeviceDisconnected(connection.deviceId);
  }

  /** The device is gone, which `deviceRemoved` tells. */
  forget(deviceId: string): void {
    if (this.current?.deviceId !== deviceId) return;
    this.current = undefined;
    this.devices.connectedId = null;
  }

  /** Never fails. */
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

  /** Leaves a busy or locked device alone; only a lost link ends the connection. */
  async checkConnectionHealth(): Promise<void> {
    const { current } = this;
    if (!current || isLedgerSigningInProgress()) return;
    try {
      await askForApp(current.transport);
    } catch (error) {
      if (this.current !== current || !isLinkLost(error)) return;
      this.events.emit('error', toReadable(error));
      this.lose(current);
    }
  }
}

/** A device that waits for its user's answer closes only after it: nobody waits that long. */
async function close(transport: Transport): Promise<void> {
  await withTimeLimit(transport.close(), CLOSE_LIMIT);
}
