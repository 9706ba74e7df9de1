import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
  LedgerUserRejectedError,
} from '@/services/model/errors';

/**
 * Each transport brings its own copy of the library's error classes, so a class proves nothing. Names and
 * codes are the same in all of them.
 */
interface TransportFailure extends Error {
  /** What the device answered. */
  statusCode?: number;
  /** Which trouble of the transport it was. */
  id?: string;
  /** The Bluetooth library's number. */
  errorCode?: number;
}

const LOCKED = [0x5515, 0x6982];
const REFUSED = [0x6985, 0x6986, 0x5501];
const NO_ALGORAND_APP = [0x5123, 0x6e00, 0x6d00];
const BLUETOOTH_UNAUTHORIZED = 101;

/** For errors that have no more to say than their name. */
const texts: Record<string, string> = {
  DisconnectedDevice: 'Your Ledger is not connected. Connect and unlock it.',
  DisconnectedDeviceDuringOperation: 'The connection to your Ledger was lost.',
  BluetoothRequired: 'Bluetooth is off. Switch it on to reach your Ledger.',
  PairingFailed: 'Your Ledger was not paired. Confirm the pairing on both devices.',
  PeerRemovedPairing:
    'Your Ledger no longer knows this phone. Remove it in the Bluetooth settings and connect again.',
};

const isLinkLostName = (name: string) => name.startsWith('DisconnectedDevice');

/** A failure of the transport in words for the user, its name and codes kept. */
export function toReadable(failure: unknown): Error {
  if (!(failure instanceof Error)) return new Error(String(failure));
  const text = texts[failure.name];
  if (text && (!failure.message || failure.message === failure.name)) failure.message = text;
  return failure;
}

export function isPermissionFailure(failure: unknown): boolean {
  const { errorCode, message } = failure as TransportFailure;
  return errorCode === BLUETOOTH_UNAUTHORIZED || /Permission|Unauthorized/.test(message);
}

/** The device can't be reached over this connection any more. */
export function isLinkLost(failure: unknown): boolean {
  const { name, message } = failure as TransportFailure;
  return (
    isLinkLostName(name) ||
    /disconnected|Device not found|Connection lost|Invalid channel/.test(message)
  );
}

/** A locked device refuses whatever it is asked. */
export function isLocked(failure: unknown): boolean {
  const { statusCode, code } = failure as TransportFailure & { code?: string };
  if (code === 'LEDGER_DEVICE_LOCKED') return true;
  return LOCKED.some((status) => status === statusCode || code === `LEDGER_STATUS_${status}`);
}

/** Whatever went wrong with the device as one of the Ledger errors, on which callers branch. */
export function normalizeLedgerError(failure: unknown): LedgerAccountError {
  if (failure instanceof LedgerAccountError) return failure;
  const options = { cause: failure };
  if (!(failure instanceof Error)) {
    return new LedgerAccountError('Unknown Ledger error', undefined, options);
  }
  const { name, statusCode, id, errorCode } = failure as TransportFailure;
  const { message } = toReadable(failure);
  if (name === 'UserRefusedOnDevice') {
    return new LedgerUserRejectedError('Transaction rejected on Ledger device', options);
  }
  if (statusCode !== undefined) {
    if (NO_ALGORAND_APP.includes(statusCode))
      return new LedgerAppNotOpenError('Ledger Algorand app is not open', options);
    if (REFUSED.includes(statusCode))
      return new LedgerUserRejectedError('Action rejected on Ledger device', options);
    const code = `LEDGER_STATUS_${statusCode}`;
    return new LedgerAccountError(`Ledger transport error: ${message}`, code, options);
  }
  if (isLinkLostName(name)) return new LedgerDeviceNotConnectedError(message, options);
  if (id || errorCode !== undefined || /^(Hw)?Transport/.test(name)) {
    const code = id ?? 'LEDGER_TRANSPORT_ERROR';
    return new LedgerAccountError(`Ledger transport error: ${message}`, code, options);
  }
  return new LedgerAccountError(message, undefined, options);
}
