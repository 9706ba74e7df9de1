import { renderHook, waitFor } from '@testing-library/react-native';

import * as signers from '@/services/secure/signers';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { useSigner } from './useSigner';

test('an account that nobody could tell about in a tunnel can sign after it, without leaving the page', async () => {
  jest.useFakeTimers();
  const failure = new RequestFailure('noConnection');
  const unknown = { keyLocation: 'none', cannotSignReason: 'No answer', failure } as const;
  const known = { keyLocation: 'phone' } as signers.Signer;
  const find = jest.spyOn(signers, 'findSigner').mockResolvedValue(known);
  find.mockResolvedValueOnce(unknown);
  const { result } = await renderHook(() => useSigner('ADDRESS', 'zun-mainnet'));
  await waitFor(() => expect(result.current).toBe(unknown));
  await waitFor(() => expect(result.current).toBe(known), { timeout: 25_000 });
});
