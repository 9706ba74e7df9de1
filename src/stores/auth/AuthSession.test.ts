import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { storeEarlierPin } from '~/tests/support/earlierPin';
import { biometrics } from '@/platform/adapters';
import { MultiAccountWalletService } from '@/services/accounts/MultiAccountWalletService';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { onUnlockStateChange } from './lockState';
import { AuthSession } from './AuthSession';

const PIN = '135791';
const MINUTE = 60_000;

let stores: CrashingStores;
let session: AuthSession;
let stop: (() => void) | undefined;

/** Starts a session and waits until it has read the stores. */
async function startApp() {
  stop?.();
  session = new AuthSession();
  stop = session.start();
  await settle();
}
/** Key derivation doesn't use the fake timers, so this waits in real time. */
const settle = async () => {
  for (let i = 0; i < 20; i++) await new Promise((resolve) => setImmediate(resolve));
};
const removePin = () => stores.secure.delete('zun_wallet_pin');
async function deleteOnlyAccount() {
  const [account] = await MultiAccountWalletService.getAllAccounts();
  await MultiAccountWalletService.deleteAccount(account!.id);
}
const isLocked = () => session.store.getState().isLocked;
const pass = (milliseconds: number) => jest.advanceTimersByTime(milliseconds);

beforeEach(async () => {
  jest.useFakeTimers({ doNotFake: ['setImmediate', 'queueMicrotask', 'nextTick'] });
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  stores = crashingStores();
  await MultiAccountWalletService.createStandardAccount({});
  await storeEarlierPin(PIN);
});
afterEach(() => {
  stop?.();
  stop = undefined;
  globalThis.ZUN_FINGERPRINT = undefined;
  jest.useRealTimers();
  jest.restoreAllMocks();
});

describe('at its start', () => {
  test('the app is locked when there are an account and a PIN', async () => {
    await startApp();
    expect(session.store.getState()).toMatchObject({
      isLocked: true,
      isAuthenticated: false,
      hasPin: true,
      startCheck: 'done',
    });
  });

  test.each([
    ['no PIN', removePin],
    ['no account', deleteOnlyAccount],
    ['no wallet', () => MultiAccountWalletService.clearAllWallets()],
  ])('the app is unlocked when there is %s, and never locks', async (_, remove) => {
    await remove();
    await startApp();
    session.lock();
    pass(2 * 60 * MINUTE);
    session.appStateChanged('background');
    pass(2 * MINUTE);
    expect(isLocked()).toBe(false);
  });

  test('what the screens behind the lock screen report does not lock the app a second time', async () => {
    await startApp();
    const { lockCount } = session.store.getState();
    session.updateActivity(); // the home screen loads
    pass(10 * MINUTE);
    expect(session.store.getState().lockCount).toBe(lockCount);
  });

  test('the PIN of a deleted installation is ignored, but not deleted', async () => {
    stores.wallet.clear(); // when an app is deleted, iOS only keeps its keychain
    stores.app.clear();
    await startApp();
    expect(session.store.getState()).toMatchObject({ isLocked: false, hasPin: false });
    expect(await AccountSecureStorage.verifyPin(PIN)).toBe(true);
  });

  test('an empty wallet locks once it has an account, and no longer when the last is deleted', async () => {
    await deleteOnlyAccount();
    await startApp();
    pass(20 * MINUTE);
    await session.setupPin(PIN);
    await MultiAccountWalletService.createStandardAccount({});
    pass(MINUTE);
    expect(isLocked()).toBe(false);
    pass(5 * MINUTE);
    expect(isLocked()).toBe(true);

    await session.unlock(PIN);
    await deleteOnlyAccount();
    pass(20 * MINUTE);
    expect(isLocked()).toBe(false);
  });

  test('after the last account was deleted, its PIN does not lock a new wallet', async () => {
    await startApp();
    await session.unlock(PIN);
    await deleteOnlyAccount();
    await MultiAccountWalletService.createStandardAccount({});
    await settle();
    session.lock();
    expect(isLocked()).toBe(false);
  });

  test('a new wallet does not use the lock timeout of the deleted one', async () => {
    await AccountSecureStorage.setPinTimeout('never');
    await startApp();
    await session.unlock(PIN);
    await deleteOnlyAccount();
    await settle();
    await session.setupPin(PIN);
    await MultiAccountWalletService.createStandardAccount({});
    await settle();
    pass(6 * MINUTE);
    expect(isLocked()).toBe(true);
  });

  test('a slow read that began before the PIN was set does not reset `hasPin`', async () => {
    await deleteOnlyAccount();
    await startApp();
    const { hasPin } = AccountSecureStorage;
    let finishRead = () => {};
    const slow = new Promise<void>((resolve) => (finishRead = resolve));
    jest.spyOn(AccountSecureStorage, 'hasPin').mockImplementationOnce(async () => {
      const found = await hasPin();
      await slow;
      return found;
    });
    await MultiAccountWalletService.createStandardAccount({});
    await settle();
    await session.setupPin(PIN);
    finishRead();
    await settle();
    expect(session.store.getState().hasPin).toBe(true);
  });

  test('setting the first PIN counts as activity', async () => {
    removePin();
    await startApp();
    pass(20 * MINUTE);
    await session.setupPin(PIN);
    pass(MINUTE);
    expect(isLocked()).toBe(false);
  });

  test('a PIN set during onboarding stays valid', async () => {
    stores.wallet.clear();
    await startApp();
    await session.setupPin(PIN);
    await session.recheckAuthState();
    expect(session.store.getState().hasPin).toBe(true);
    await MultiAccountWalletService.createStandardAccount({});
    expect(await AccountSecureStorage.verifyPin(PIN)).toBe(true);
  });

  test.each(['zun_wallet_pin', 'zun_wallet_metadata'])(
    'while %s cannot be read the app stays locked and retries',
    async (unreadable) => {
      stores.makeUnreadable((key) => key === unreadable);
      await startApp();
      expect(session.store.getState()).toMatchObject({ isLocked: true, startCheck: 'unreadable' });
      pass(1_000);
      await settle();
      expect(session.store.getState()).toMatchObject({ isLocked: true, startCheck: 'unreadable' });

      stores.makeUnreadable(() => false);
      pass(2_000);
      await settle();
      expect(session.store.getState()).toMatchObject({ isLocked: true, startCheck: 'done' });
      expect(await session.unlock(PIN)).toBe(true);
    },
  );
});

test('a check that hangs counts as unreadable, and its late result changes nothing', async () => {
  stores.wallet.clear(); // a new installation, which still has the old PIN
  stores.wallet.set('zun_biometric_enabled', 'true');
  let finishCheck = () => {};
  const { getCapability } = biometrics;
  jest.spyOn(biometrics, 'getCapability').mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => (finishCheck = resolve));
    return getCapability();
  });
  await startApp();
  pass(10_000);
  expect(session.store.getState()).toMatchObject({ isLocked: true, startCheck: 'unreadable' });

  await session.recheckAuthState();
  expect(session.store.getState()).toMatchObject({ isLocked: false, startCheck: 'done' });
  await session.setupPin('246802');
  finishCheck();
  await settle();
  expect(await AccountSecureStorage.verifyPin('246802')).toBe(true);
});

test('biometric unlock follows the fingers enrolled in the settings of the phone', async () => {
  const isEnabled = () => session.store.getState().biometricEnabled;
  const visitSettings = async (finger?: () => boolean) => {
    session.appStateChanged('background');
    globalThis.ZUN_FINGERPRINT = finger;
    session.appStateChanged('active');
    await settle();
  };
  globalThis.ZUN_FINGERPRINT = () => true;
  await AccountSecureStorage.setBiometricEnabled(true);
  await startApp();
  expect(isEnabled()).toBe(true);
  await visitSettings();
  expect(isEnabled()).toBe(false);
  await visitSettings(() => true);
  expect(isEnabled()).toBe(true);
});

test('an app started while the phone was locked reads the PIN again when it comes to the foreground', async () => {
  stores.makeUnreadable((key) => key === 'zun_wallet_pin');
  await startApp();
  session.appStateChanged('background');
  stores.makeUnreadable(() => false);
  session.appStateChanged('active');
  await settle();
  expect(session.store.getState()).toMatchObject({ isLocked: true, startCheck: 'done' });
});

describe('unlocking', () => {
  test('accepts only the right PIN', async () => {
    await startApp();
    for (const wrong of ['', '13579', '1357911', '000000']) {
      expect(await session.unlock(wrong)).toBe(false);
    }
    expect(isLocked()).toBe(true);
    expect(await session.unlock(PIN)).toBe(true);
    expect(isLocked()).toBe(false);
  });

  test('rejects when the PIN cannot be checked, instead of calling it wrong', async () => {
    await startApp();
    stores.makeUnreadable(() => true);
    await expect(session.unlock(PIN)).rejects.toThrow('Failed to verify PIN');
    expect(isLocked()).toBe(true);
  });

  test('accepts a recognised finger once biometrics are enabled', async () => {
    await startApp();
    await expect(session.enableBiometrics(true)).rejects.toThrow(
      'Biometric authentication not available or not enrolled',
    );
    let recognised = false;
    const prompt = jest.fn(() => recognised);
    globalThis.ZUN_FINGERPRINT = prompt;
    expect(await session.unlockWithBiometrics()).toBe(false);
    expect(prompt).not.toHaveBeenCalled();

    await session.enableBiometrics(true);
    expect(await session.unlockWithBiometrics()).toBe(false);
    expect(isLocked()).toBe(true);
    recognised = true;
    expect(await session.unlockWithBiometrics()).toBe(true);
    expect(isLocked()).toBe(false);
  });

  test('fails if the app was locked while the PIN was checked', async () => {
    await startApp();
    const unlocking = session.unlock(PIN);
    session.appStateChanged('background');
    jest.setSystemTime(Date.now() + 90_000);
    session.appStateChanged('active');
    await expect(unlocking).rejects.toThrow();
    expect(isLocked()).toBe(true);
  });

  test('is reported to listeners', async () => {
    const reports: boolean[] = [];
    await startApp();
    const unsubscribe = onUnlockStateChange((isUnlocked) => reports.push(isUnlocked));
    await session.unlock(PIN);
    session.lock();
    unsubscribe();
    expect(reports).toEqual([false, true, false]);
  });
});

describe('an unlocked app locks', () => {
  beforeEach(async () => {
    await startApp();
    await session.unlock(PIN);
  });

  test('after the chosen time without activity', async () => {
    pass(4 * MINUTE);
    session.updateActivity();
    pass(5 * MINUTE - 1);
    expect(isLocked()).toBe(false);
    pass(1);
    expect(isLocked()).toBe(true);
  });

  test('after a changed timeout, counted from the last activity', async () => {
    await AccountSecureStorage.setPinTimeout(1);
    await session.updateTimeoutSetting();
    pass(MINUTE);
    expect(isLocked()).toBe(false);
    pass(MINUTE / 2);
    expect(isLocked()).toBe(true);
  });

  test('after a minute in the background, even if the timeout is "never"', async () => {
    await AccountSecureStorage.setPinTimeout('never');
    await session.updateTimeoutSetting();
    session.updateActivity();
    pass(24 * 60 * MINUTE);
    expect(isLocked()).toBe(false);
    session.appStateChanged('inactive');
    session.appStateChanged('background');
    pass(MINUTE);
    expect(isLocked()).toBe(true);
  });

  test('when it returns after more than a minute, even if the timer was suspended', async () => {
    session.appStateChanged('background');
    jest.setSystemTime(Date.now() + 90_000);
    session.appStateChanged('active');
    expect(isLocked()).toBe(true);
  });

  test('also when the clock was set back meanwhile', () => {
    session.appStateChanged('background');
    jest.setSystemTime(Date.now() - 90_000);
    session.appStateChanged('active');
    expect(isLocked()).toBe(true);
  });

  test('also when the clock was set to the time when it went to the background', () => {
    session.appStateChanged('background');
    jest.spyOn(performance, 'now').mockReturnValue(performance.now() + 90_000);
    session.appStateChanged('active');
    expect(isLocked()).toBe(true);
  });

  test('but not after a short while away', async () => {
    session.appStateChanged('background');
    pass(20_000);
    session.appStateChanged('active');
    pass(50_000);
    expect(isLocked()).toBe(false);
  });

  test('and then removes decrypted keys from memory', async () => {
    const [account] = await MultiAccountWalletService.getAllAccounts();
    await AccountSecureStorage.getPrivateKey(account!.id, PIN);
    session.lock();
    stores.makeUnreadable(() => true);
    await expect(AccountSecureStorage.getPrivateKey(account!.id, PIN)).rejects.toThrow();
  });

  test('when the state is read again, as after a change of the PIN', async () => {
    await session.recheckAuthState();
    expect(isLocked()).toBe(true);
  });
});
