/*
 * Checks the options with which the hook copies a recovery phrase: `localOnly` on iOS,
 * `isSensitive` elsewhere. The mock replaces just the native module, so the library's own code
 * still runs.
 */
import { act, renderHook } from '@testing-library/react-native';
import { Platform } from 'react-native';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';

const mockSetString = jest.fn(async (_text: string, _options: object) => true);
// Jest hoists this above the constant, so the factory must not read `mockSetString` before it is
// called.
jest.mock('expo-clipboard/build/ExpoClipboard', () => ({
  __esModule: true,
  default: { setStringAsync: (text: string, options: object) => mockSetString(text, options) },
}));

test('a copied recovery phrase is hidden in the clipboard preview, and not shared with other devices', async () => {
  const { result } = await renderHook(() => useCopiedPhrase('abandon ability'));
  await act(result.current.copy);
  expect(result.current.hasCopied).toBe(true);
  const options = Platform.OS === 'ios' ? { localOnly: true } : { isSensitive: true };
  expect(mockSetString).toHaveBeenCalledWith('abandon ability', options);
});
