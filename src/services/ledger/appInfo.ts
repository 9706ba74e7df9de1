import type Transport from '@ledgerhq/hw-transport';

import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { LedgerAccountError } from '@/services/model/errors';
import type { LedgerAppInfo } from './types';

const RESPONSE_TIMEOUT_MS = 5_000;
const SUCCESS = [0x90, 0x00];

/** For commands that need no confirmation on the device, so that it responds immediately. */
export async function withResponseTimeout<T>(answer: Promise<T>): Promise<T> {
  const result = await withTimeLimit(answer, RESPONSE_TIMEOUT_MS);
  if (result !== undefined) return result;
  throw new LedgerAccountError('Your Ledger does not answer.', 'LEDGER_COMMUNICATION_ERROR');
}

/** The device handles one command at a time, and the health check of the connection may send one at any moment. */
export async function whenDeviceIdle<T>(
  transport: Pick<Transport, 'exchangeBusyPromise'>,
  ask: () => Promise<T>,
): Promise<T> {
  while (transport.exchangeBusyPromise) await transport.exchangeBusyPromise;
  return ask();
}

/** Asks the device which app is open. This works in every app, so it also serves to test the connection. */
export async function requestAppInfo(transport: Transport): Promise<Uint8Array> {
  let hasTimedOut = false;
  const ask = async () => {
    if (hasTimedOut) throw new Error('The request has timed out');
    return transport.send(0xb0, 0x01, 0x00, 0x00);
  };
  try {
    return await withResponseTimeout(whenDeviceIdle(transport, ask));
  } finally {
    hasTimedOut = true;
  }
}

/** The response consists of a format byte, name and version with their lengths, flags, and the status. */
export function parseAppInfo(answer: Uint8Array): LedgerAppInfo {
  const hasStatus = SUCCESS.every((byte, i) => answer.at(i - 2) === byte);
  const data = hasStatus ? answer.subarray(0, -2) : answer;
  if (data.length < 3) {
    throw invalid(`Unable to read Ledger app information (response length: ${data.length})`);
  }
  const nameEnd = 2 + data[1]!;
  if (nameEnd > data.length) {
    throw invalid(
      `Malformed Ledger app information payload (name end: ${nameEnd}, data length: ${data.length})`,
    );
  }
  const versionEnd = nameEnd + 1 + (data[nameEnd] ?? 0);
  const version = versionEnd <= data.length ? toText(data.subarray(nameEnd + 1, versionEnd)) : '';
  return { name: toText(data.subarray(2, nameEnd)), version: version || '1.0.0' };
}

const toText = (bytes: Uint8Array) => String.fromCharCode(...bytes);

const invalid = (message: string) => new LedgerAccountError(message, 'LEDGER_INVALID_APP_INFO');

/** Returns 1 if the first version is higher, and −1 if it is lower. Missing parts count as 0. */
export function compareVersions(first: string, second: string): 1 | 0 | -1 {
  const parts = (version: string) => version.split('.').map((part) => Number.parseInt(part, 10));
  const [a, b] = [parts(first), parts(second)];
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = (a[i] ?? 0) - (b[i] ?? 0);
    if (difference) return difference > 0 ? 1 : -1; // NaN, from a part that isn't a number, counts as equal
  }
  return 0;
}
