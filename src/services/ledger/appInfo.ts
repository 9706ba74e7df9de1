import type Transport from '@ledgerhq/hw-transport';

import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { LedgerAccountError } from '@/services/model/errors';
import type { LedgerAppInfo } from './types';

const ANSWER_LIMIT = 5_000;
const SUCCESS = [0x90, 0x00];

/** For commands that the device answers without asking its user. */
export async function promptAnswer<T>(answer: Promise<T>): Promise<T> {
  const inTime = await withTimeLimit(answer, ANSWER_LIMIT);
  if (inTime !== undefined) return inTime;
  throw new LedgerAccountError('Your Ledger does not answer.', 'LEDGER_COMMUNICATION_ERROR');
}

/** The device takes one question at a time, and the look at the connection may ask one at any moment. */
export async function inTurn<T>(
  transport: Pick<Transport, 'exchangeBusyPromise'>,
  ask: () => Promise<T>,
): Promise<T> {
  while (transport.exchangeBusyPromise) await transport.exchangeBusyPromise;
  return ask();
}

/** Asks the device which app is open. Needs no app and changes nothing, so it also shows that the link works. */
export async function askForApp(transport: Transport): Promise<Uint8Array> {
  let isOver = false;
  const ask = async () => {
    if (isOver) throw new Error('Nobody waits for the answer any more');
    return transport.send(0xb0, 0x01, 0x00, 0x00);
  };
  try {
    return await promptAnswer(inTurn(transport, ask));
  } finally {
    isOver = true;
  }
}

/** The answer: a format byte, then name and version, each after its length, then flags and the status. */
export function readAppInfo(answer: Uint8Array): LedgerAppInfo {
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

/** 1 when the first version is the higher one, −1 when it is the lower one. Missing parts count as 0. */
export function compareVersions(first: string, second: string): 1 | 0 | -1 {
  const parts = (version: string) => version.split('.').map((part) => Number.parseInt(part, 10));
  const [a, b] = [parts(first), parts(second)];
  for (let i = 0; i < Math.max(a.length, b.length); i++) {
    const difference = (a[i] ?? 0) - (b[i] ?? 0);
    if (difference) return difference > 0 ? 1 : -1; // parts that are no numbers never decide
  }
  return 0;
}
