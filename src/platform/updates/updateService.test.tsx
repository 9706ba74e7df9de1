import { updateService } from './updateService';

const mockNative = jest.fn();
jest.mock('expo-updates', () => ({
  isEnabled: true,
  checkForUpdateAsync: () => mockNative(),
  fetchUpdateAsync: () => mockNative(),
}));

test.each([
  ['check', 'Check your connection and try again.'],
  ['fetch', 'Check your connection and this phone’s free storage, and try again.'],
] as const)(
  'without a connection or storage, "%s" fails with words for the user',
  async (action, text) => {
    const message = `Call to function 'ExpoUpdates.${action}' has been rejected.\n→ Caused by: Unable to resolve host "u.example"`;
    mockNative.mockRejectedValue(new Error(message));
    await expect(updateService[action]()).rejects.toEqual(new Error(text));
  },
);
