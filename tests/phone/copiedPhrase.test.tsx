import { act, renderHook } from '@testing-library/react-native';
import { Platform } from 'react-native';
import { useCopiedPhrase } from '@/components/phrase/useCopiedPhrase';

const mockWrite = jest.fn(async (_text: string, _options: object) => true);
jest.mock('expo-clipboard/build/ExpoClipboard', () => ({
  __esModule: true,
  default: { setStringAsync: (text: string, options: object) => mockWrite(text, options) },
}));

test('a copied phrase shows in no preview of the system and goes to no other device', async () => {
  const { result } = await renderHook(() => useCopiedPhrase('abandon ability'));
  await act(result.current.copy);
  expect(result.current.hasCopied).toBe(true);
  const isKept = Platform.OS === 'ios' ? { localOnly: true } : { isSensitive: true };
  expect(mockWrite).toHaveBeenCalledWith('abandon ability', isKept);
});
