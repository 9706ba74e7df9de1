import {
  LedgerAccountError,
  LedgerAppNotOpenError,
  LedgerDeviceNotConnectedError,
  LedgerUserRejectedError,
} from '@/services/model/errors';

/**
 * Each transport has its own copy of the library's error classes, so `instanceof` doesn't work. Names and codes are the
 * same in all copies.
 */
interface TransportFailure extends Error {
  /** The status code in the device's response. */
  statusCode?: number;
  /** The kind of transport error. */
  id?: string;
  /** The error code of the Bluetooth library. */
  errorCode?: number;
}

const LOCKED = [0x5515, 0x6982];
const REJECTED = [0x6985, 0x6986, 0x5501];
const NO_ALGORAND_APP = [0x5123, 0x6e00, 0x6d00];
const UNREADABLE = 0x6984;
const BLUETOOTH_UNAUTHORIZED = 101;

const REMOVE = "remove the Ledger in the phone's Bluetooth settings and connect again.";

/** For errors whose message is only their name, or the technical one of another library. */
const messages: Record<string, string> = {
  DisconnectedDevice: 'Your Ledger is not connected. Connect and unlock it.',
  DisconnectedDeviceDuringOperation: 'The connection to your Ledger was lost.',
  BluetoothRequired: 'Bluetooth is off. Switch it on to reach your Ledger.',
  PairingFailed: `Your Ledger was not paired. Confirm the pairing on both devices. If they do not ask, ${REMOVE}`,
  PeerRemovedPairing: `Your Ledger no longer knows this phone. Please ${REMOVE}`,
};

/** Android reports the same for a Ledger that is off or out of reach as for one that has forgotten the phone. */
const NO_BLUETOOTH_CONNECTION = `Your Ledger does not respond. Switch it on and unlock it. If that does not help, ${REMOVE}`;

const CANNOT_READ =
  'Your Ledger cannot read this transaction. Update the Algorand app on it, then try again. If that does not help, no Ledger can sign it.';

const NO_USB_PERMISSION = 'Permission denied. To use your Ledger, connect again and allow it.';

/** Android's own messages if the Ledger was unplugged, or if it still answers an earlier connection. */
const USB_FAILURE = /^(Attempt to invoke|Invalid (tag|sequence)$)/;

const nameOf = ({ name, message }: Error) =>
  USB_FAILURE.test(message) ? 'DisconnectedDeviceDuringOperation' : name;

const isLinkLostName = (name: string) => name.startsWith('DisconnectedDevice');

/** Gives errors of the transport a message for the user. */
export function toReadable(failure: unknown): Error {
  if (!(failure instanceof Error)) return new Error(String(failure));
  const text = messages[nameOf(failure)];
  if (text && !isPermissionFailure(failure)) failure.message = text;
  return failure;
}

/** Explains why a device could not be opened. */
export function explainOpenFailure(failure: unknown, type: 'ble' | 'usb'): Error {
  const error = toReadable(failure);
  const isDenied = isPermissionFailure(error);
  const isExplained = error.name in messages && !isLinkLostName(error.name);
  if (isExplained || (isDenied && type === 'ble')) return error;
  const noUsbConnection = isDenied ? NO_USB_PERMISSION : messages.DisconnectedDevice;
  const text = type === 'usb' ? noUsbConnection : NO_BLUETOOTH_CONNECTION;
  return new Error(text, { cause: failure });
}

export function isPermissionFailure(failure: unknown): boolean {
  const { errorCode, message } = failure as TransportFailure;
  return errorCode === BLUETOOTH_UNAUTHORIZED || /Permission|Unauthorized/.test(message);
}

/** Whether the connection is lost, so that a new one is needed. */
export function isLinkLost(failure: unknown): boolean {
  const { message } = failure as TransportFailure;
  return (
    isLinkLostName(nameOf(failure as Error)) ||
    /disconnected|Device not found|Connection lost|Invalid channel/.test(message)
  );
}

/** Whether the device has rejected a command because it is locked. */
export function isLocked(failure: unknown): boolean {
  const { statusCode, code } = failure as TransportFailure & { code?: string };
  if (code === 'LEDGER_DEVICE_LOCKED') return true;
  return LOCKED.some((status) => status === statusCode || code === `LEDGER_STATUS_${status}`);
}

/** Converts any error to one of the Ledger error classes. */
export function normalizeLedgerError(failure: unknown): LedgerAccountError {
  if (failure instanceof LedgerAccountError) return failure;
  const options = { cause: failure };
  if (!(failure instanceof Error)) {
    return new LedgerAccountError('Unknown Ledger error', undefined, options);
  }
  const { statusCode, id, errorCode } = failure as TransportFailure;
  const name = nameOf(failure);
  const { message } = toReadable(failure);
  if (name === 'UserRefusedOnDevice') {
    return new LedgerUserRejectedError('Transaction rejected on Ledger device', options);
  }
  if (statusCode !== undefined) {
    if (NO_ALGORAND_APP.includes(statusCode))
      return new LedgerAppNotOpenError('Ledger Algorand app is not open', options);
    if (REJECTED.includes(statusCode))
      return new LedgerUserRejectedError('Action rejected on Ledger device', options);
    const code = `LEDGER_STATUS_${statusCode}`;
    const text = statusCode === UNREADABLE ? CANNOT_READ : `Ledger transport error: ${message}`;
    return new LedgerAccountError(text, code, options);
  }
  if (isLinkLostName(name)) return new LedgerDeviceNotConnectedError(message, options);
  if (id || errorCode !== undefined || /^(Hw)?Transport/.test(name)) {
    const code = id ?? 'LEDGER_TRANSPORT_ERROR';
    return new LedgerAccountError(`Ledger transport error: ${message}`, code, options);
  }
  return new LedgerAccountError(message, undefined, options);
}
