/*
 * Covers the fallbacks: a session id without `randomUUID`, and an error text for each way in which
 * biometrics can be unavailable.
 */
import { biometrics, crypto } from '@/platform/adapters';
import { SecurityUtils } from './SecurityUtils';

afterEach(() => jest.restoreAllMocks());

test('creates a session id even without a secure random source', () => {
  // A UUID has 36 characters: 32 hex digits and four hyphens.
  expect(SecurityUtils.generateSessionId()).toMatch(/^session_[0-9a-f-]{36}$/);
  jest.spyOn(crypto, 'randomUUID').mockImplementation(() => {
    throw new Error('no random source');
  });
  expect(SecurityUtils.generateSessionId()).toMatch(/^session_[0-9a-z]+_[0-9a-z]+$/);
});

// With neither hardware nor enrolment, the missing hardware is reported. An error thrown by the
// platform becomes a result with its message, not a rejection.
test.each([
  [{ available: false, enrolled: false }, 'Biometric authentication not available'],
  [{ available: true, enrolled: false }, 'No biometric authentication enrolled'],
  [new Error('scanner broken'), 'scanner broken'],
])('explains why biometric authentication is unavailable', async (capability, error) => {
  jest.spyOn(biometrics, 'getCapability').mockImplementation(async () => {
    if (capability instanceof Error) throw capability;
    return capability;
  });
  const result = await SecurityUtils.authenticateWithBiometrics();
  expect(result).toEqual({ success: false, error });
});
