import { updateService } from './updateService';

const mockNative = jest.fn();
jest.mock('expo-updates', () => ({
  isEnabled: true,
  checkForUpdateAsync: () => mockNative(),
  fetchUpdateAsync: () => mockNative(),
}));

test.each(['check', 'fetch'] as const)(
  'without a connection, "%s" fails with words for the user',
  async (action) => {
    const message = `Call to function 'ExpoUpdates.${action}' has been rejected.\n→ Caused by: Unable to resolve host "u.example"`;
    mockNative.mockRejectedValue(new Error(message));
    await expect(updateService[action]()).rejects.toThrow(
      /^Check your connection and try again\.$/,
    );
  },
);
