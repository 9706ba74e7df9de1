import {
  AuthenticationRequiredError,
  LedgerAccountError,
  LedgerDeviceNotConnectedError,
} from '@/services/model/errors';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { buildUserFacingLedgerMessage, toLedgerFriendlyError } from './ledgerErrors';

const wrapped = (cause: Error) =>
  new Error(`Transaction signing failed: ${cause.message}`, { cause });
const fromNode = (message: string) => Object.assign(new Error(message), { response: {} });

it.each([
  [
    'a rejection on the device as the cause of another error',
    wrapped(new LedgerAccountError('Ledger is unable to go on', 'LEDGER_USER_REJECTED')),
    'LEDGER_USER_REJECTED',
    false,
  ],
  [
    'a request that has timed out',
    wrapped(new RequestFailure('timeout', { cause: new Error('Request has been canceled') })),
    'LEDGER_UNKNOWN',
    false,
  ],
  ["a node's refusal", wrapped(fromNode('connection refused')), 'LEDGER_UNKNOWN', true],
  ['a wrong PIN', wrapped(new AuthenticationRequiredError('Invalid PIN')), 'LEDGER_UNKNOWN', false],
  ['anything else', wrapped(new Error('out of memory')), 'LEDGER_UNKNOWN', true],
  [
    'a malformed transaction',
    new LedgerAccountError('x', 'LEDGER_INVALID_TRANSACTION'),
    'LEDGER_INVALID_REQUEST',
    false,
  ],
  ['a status word', new LedgerAccountError('x', 'LEDGER_STATUS_27264'), 'LEDGER_TRANSPORT', true],
  [
    'a locked device',
    new LedgerAccountError('Ledger device is locked', 'LEDGER_DEVICE_LOCKED'),
    'LEDGER_TRANSPORT',
    true,
  ],
  ['a thrown string', 'access denied', 'LEDGER_UNKNOWN', true],
])('classifies %s', (_, error, code, retryable) => {
  expect(toLedgerFriendlyError(error)).toMatchObject({ code, retryable, deviceState: 'unknown' });
});

it('tells the user what to do', () => {
  const text = (error: Error) => buildUserFacingLedgerMessage(toLedgerFriendlyError(error));
  expect(text(new LedgerDeviceNotConnectedError(''))).toBe(
    'Ledger device is not connected. Connect and unlock your Ledger, then open the Algorand app. ' +
      'Connect and unlock your Ledger, open the Algorand app, then try again.',
  );
  expect(
    text(new LedgerAccountError('Ledger transport error: x', 'LEDGER_TRANSPORT_ERROR')),
  ).toMatch(/reconnecting your Ledger device\. Try using a different USB cable .* Bluetooth\.$/);
});
