import { act, renderHook } from '@testing-library/react-native';

import { showDialog } from '@/platform/dialogs/dialogs';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useImportDialogs } from './useImportDialogs';

jest.mock('@/platform/dialogs/dialogs', () => ({ showDialog: jest.fn() }));
jest.mock('@/stores/auth/AuthProvider', () => ({ useAuth: () => ({ authState: {} }) }));
jest.mock('@react-navigation/native', () => ({ useNavigation: () => ({ goBack: jest.fn() }) }));

test.each([
  ['wallet', ['Search for Rekeyed Accounts']],
  ['signer', ['Done']], // it is offline
] as const)('after an import a %s offers %j', async (appMode, offers) => {
  await act(async () => useRemoteSignerStore.setState({ appMode }));
  const { result } = await renderHook(() => useImportDialogs(false, jest.fn()));
  result.current.showImported(1, 0);
  const [, , buttons] = jest.mocked(showDialog).mock.lastCall!;
  expect(buttons!.map(({ text }) => text)).toEqual(offers);
});
