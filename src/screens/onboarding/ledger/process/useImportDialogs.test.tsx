import { act, renderHook } from '@testing-library/react-native';

import { InScreen } from '~/tests/support/InScreen';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useImportDialogs } from './useImportDialogs';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/stores/auth/AuthProvider', () => ({ useAuth: () => ({ authState: {} }) }));

test.each([
  ['wallet', ['Search for Rekeyed Accounts']],
  ['signer', ['Done']], // it is offline
] as const)('after an import a %s offers %j', async (appMode, offers) => {
  await act(async () => useRemoteSignerStore.setState({ appMode }));
  const { result } = await renderHook(() => useImportDialogs(false, jest.fn()), {
    wrapper: InScreen,
  });
  result.current.showImported(1, 0);
  const [, , buttons] = jest.mocked(showDialog).mock.lastCall!;
  expect(buttons!.map(({ text }) => text)).toEqual(offers);
});
