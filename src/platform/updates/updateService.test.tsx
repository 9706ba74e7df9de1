import * as Updates from 'expo-updates';

import { updateService } from './updateService';

jest.mock('expo-updates', () => ({
  isEnabled: true,
  checkForUpdateAsync: jest.fn(),
  fetchUpdateAsync: jest.fn(),
}));

test.each([
  ['check', 'checkForUpdateAsync'],
  ['fetch', 'fetchUpdateAsync'],
] as const)('without a connection, "%s" fails with words for the user', async (action, method) => {
  const native = `Call to function 'ExpoUpdates.${method}' has been rejected.\n→ Caused by: Failed: Unable to resolve host "u.example"`;
  jest.mocked<() => Promise<unknown>>(Updates[method]).mockRejectedValue(new Error(native));
  await expect(updateService[action]()).rejects.toThrow(/^Check your connection and try again\.$/);
});
