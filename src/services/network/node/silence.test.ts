/*
 * Checks that a node that stays silent costs a signature ten seconds once, and that asking again
 * right afterwards fails without a second request.
 */
import { person } from '~/devnet/people';
import { openConnection } from './connection';
import { readRekeyInfo } from './rekeyInfo';

test('one signature waits once for a node that does not say who signs', async () => {
  // `setImmediate` stays real because the loop below awaits it before any timer is advanced. With
  // a fake one the loop would hang.
  jest.useFakeTimers({ doNotFake: ['nextTick', 'setImmediate'] });
  jest.spyOn(console, 'error').mockReturnValue();
  const asked = jest.spyOn(globalThis, 'fetch').mockImplementation(
    (_url, options) =>
      new Promise((_resolve, reject) => {
        options!.signal!.onabort = () => reject(new Error('Request has been canceled'));
      }),
  );
  const connection = openConnection('zun-mainnet');
  const ask = () => readRekeyInfo(connection, person('alice').address, true);
  const first = ask().catch((error) => error.message);
  while (asked.mock.calls.length === 0) await new Promise(setImmediate); // the library loads late
  await jest.advanceTimersByTimeAsync(10_000);
  expect(await first).toMatch('No answer in time');
  await expect(ask()).rejects.toThrow('No answer in time');
  expect(asked).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
