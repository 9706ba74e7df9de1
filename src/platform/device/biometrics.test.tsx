import * as LocalAuthentication from 'expo-local-authentication';

jest.mock('expo-local-authentication', () => ({
  ...jest.requireActual('expo-local-authentication'),
  hasHardwareAsync: async () => true,
  isEnrolledAsync: async () => true,
  getEnrolledLevelAsync: jest.fn(),
  authenticateAsync: jest.fn(async () => ({ success: true })),
}));

const { biometrics } = jest.requireActual<typeof import('./biometrics')>('./biometrics');
const { BIOMETRIC_WEAK, BIOMETRIC_STRONG } = LocalAuthentication.SecurityLevel;

test('accepts neither the phone’s passcode nor a weak face unlock', async () => {
  await biometrics.authenticate({ promptMessage: 'Sign' });
  expect(LocalAuthentication.authenticateAsync).toHaveBeenCalledWith(
    expect.objectContaining({ disableDeviceFallback: true, biometricsSecurityLevel: 'strong' }),
  );
});

test.each([
  [BIOMETRIC_WEAK, false],
  [BIOMETRIC_STRONG, true],
])('biometrics of security level %d count as enrolled: %s', async (level, enrolled) => {
  jest.mocked(LocalAuthentication.getEnrolledLevelAsync).mockResolvedValue(level);
  expect(await biometrics.getCapability()).toEqual({ available: true, enrolled });
});
