/*
 * Runs the real `biometrics` module against a fake of the native module beneath
 * `expo-local-authentication`, so its queueing, cancelling and mapping of results are exercised
 * too. A test starts a request without awaiting it, lets it reach the fake, then plays the phone
 * by answering or by emitting app state changes. The tests share the fake, which holds at most one
 * unanswered request.
 */
import * as LocalAuthentication from 'expo-local-authentication';
import { AppState, DeviceEventEmitter, Platform } from 'react-native';

type Result = LocalAuthentication.LocalAuthenticationResult;

/** Android's native module. It knows before the JavaScript side whether the app is on the screen. */
const mockPhone = {
  isOnScreen: true,
  /** Answers the open prompt, or the one that was never opened. */
  answer: undefined as ((result: Result) => void) | undefined,

  hasHardwareAsync: jest.fn(async () => true),
  supportedAuthenticationTypesAsync: jest.fn(async (): Promise<number[]> => []),
  isEnrolledAsync: async () => true,
  getEnrolledLevelAsync: jest.fn(),
  authenticateAsync: jest.fn(
    async ({ promptMessage }: { promptMessage: string }): Promise<Result> => {
      // Refuses a second request while one is unanswered, so prompts that overlapped instead of
      // queueing would fail here.
      if (mockPhone.answer) return { success: false, error: 'app_cancel' };
      // Off the screen nothing opens, yet the request stays pending and blocks later ones until
      // `cancelAuthenticate` answers it.
      if (mockPhone.isOnScreen) mockPhone.opened.push(promptMessage);
      return new Promise<Result>((resolve) => (mockPhone.answer = resolve)).finally(
        () => (mockPhone.answer = undefined),
      );
    },
  ),
  async cancelAuthenticate() {
    mockPhone.answer?.({ success: false, error: 'user_cancel' });
  },
  opened: [] as string[],
};
jest.mock('expo-local-authentication/build/ExpoLocalAuthentication', () => ({
  __esModule: true,
  // Jest hoists this mock above the imports, so a getter reads `mockPhone` only on use, when it
  // has been initialised.
  get default() {
    return mockPhone;
  },
}));

const { biometrics } = jest.requireActual<typeof import('./biometrics')>('./biometrics');
const { BIOMETRIC_WEAK, BIOMETRIC_STRONG } = LocalAuthentication.SecurityLevel;
/**
 * Lets pending promise callbacks run first, so that the request has reached the fake and `answer`
 * is set.
 */
const settled = () => new Promise(setImmediate);

beforeEach(() => {
  jest.replaceProperty(Platform, 'OS', 'android');
  jest
    .mocked(AppState.addEventListener)
    .mockImplementation((type, listener) => DeviceEventEmitter.addListener(type, listener));
  mockPhone.opened = [];
});
afterEach(() => jest.restoreAllMocks());

test('accepts neither the phone’s passcode nor a weak face unlock', async () => {
  const recognised = biometrics.authenticate({ promptMessage: 'Sign' });
  await settled();
  mockPhone.answer!({ success: true });
  expect(await recognised).toEqual({ success: true });
  expect(mockPhone.authenticateAsync).toHaveBeenCalledWith(
    expect.objectContaining({ disableDeviceFallback: true, biometricsSecurityLevel: 'strong' }),
  );
});

test('a prompt that could not open as the app left the screen fails on the return, and the next one opens', async () => {
  mockPhone.isOnScreen = false;
  const lost = biometrics.authenticate({ promptMessage: 'Lost' });
  await settled();
  DeviceEventEmitter.emit('change', 'background');
  mockPhone.isOnScreen = true;
  DeviceEventEmitter.emit('change', 'active');
  // Waits in the queue behind the lost request, which stays open until it is cancelled
  // `ANSWER_DELAY_MS` (1,000 ms) after the return.
  const next = biometrics.authenticate({ promptMessage: 'Next' });
  expect(await lost).toEqual({ success: false, error: 'user_cancel' });
  await settled();
  expect(mockPhone.opened).toEqual(['Next']);
  mockPhone.answer!({ success: true });
  expect(await next).toEqual({ success: true });
});

test.each([
  [BIOMETRIC_WEAK, false],
  [BIOMETRIC_STRONG, true],
])('biometrics of security level %d count as enrolled: %s', async (level, enrolled) => {
  // `isEnrolledAsync` is true for both rows, so the level alone decides.
  mockPhone.getEnrolledLevelAsync.mockResolvedValue(level);
  expect(await biometrics.getCapability()).toMatchObject({ available: true, enrolled });
});

test.each([
  [[LocalAuthentication.AuthenticationType.FACIAL_RECOGNITION], true],
  [[], false],
])(
  'an iPhone that says it has no scanner, but its type (%j), has denied it: %s',
  async (types, isDenied) => {
    mockPhone.hasHardwareAsync.mockResolvedValueOnce(false);
    // `getCapability` asks for the types only when hardware is missing: face recognition maps to
    // 'face' and counts as denied, an empty list to 'none'.
    mockPhone.supportedAuthenticationTypesAsync.mockResolvedValueOnce(types);
    expect(await biometrics.getCapability()).toMatchObject({ available: false, isDenied });
  },
);
