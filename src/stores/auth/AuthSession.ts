import type { StoreApi } from 'zustand/vanilla';
import { dialogQueue } from '@/platform/dialogs/dialogQueue';
import { setUpPin } from '@/services/accounts/pinSetup';
import { onWalletChange } from '@/services/accounts/record/walletChanges';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecurityUtils } from '@/services/keyStore/pin/SecurityUtils';
import { PIN_LENGTH, isPin } from '@/services/keyStore/pin/pin';
import { authStore, type AuthState } from './lockState';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import {
  canAskForBiometrics,
  hasEnrolledBiometric,
  showBiometricPrompt,
} from '@/services/keyStore/biometrics';
import { readLockConditions } from './readLockConditions';

const MINUTE = 60_000;
const INACTIVITY_CHECK_INTERVAL = 30_000;
const MAX_BACKGROUND_TIME = 60_000;
const FIRST_RETRY_DELAY = 1_000;
const MAX_RETRY_DELAY = 30_000;
const START_CHECK_TIMEOUT = 10_000;

interface Timestamp {
  clock: number;
  uptime: number;
}

const getTimestamp = (): Timestamp => ({ clock: Date.now(), uptime: performance.now() });

/** Uses both: the user can change the clock, and the uptime stops while some phones sleep. */
const timeSince = ({ clock, uptime }: Timestamp) =>
  Math.max(Math.abs(Date.now() - clock), performance.now() - uptime);

const locked = { isLocked: true, isAuthenticated: false, sessionId: null } as const;
const unlocked = { isLocked: false, isAuthenticated: true } as const;

/**
 * Decides when the app locks and unlocks. Without a PIN, or without accounts, it never locks. After each `await` the
 * state is read again, as it may have changed.
 */
export class AuthSession {
  readonly store = authStore as StoreApi<AuthState>;

  // Not in the store: it changes with every tap, and no screen shows it
  private lastActivity = getTimestamp();
  private backgroundedAt: Timestamp | null = null;
  private appState = 'active';
  private hasAccounts = false;
  private walletChangeCount = 0;
  private lastCheck = 0;
  private lastSettingsLoad = 0;
  private lockCount = 0;
  private retryDelay = FIRST_RETRY_DELAY;

  private readonly inactivityCheck = new RestartableTimer();
  private readonly inactivityTimer = new RestartableTimer();
  private readonly backgroundTimer = new RestartableTimer();
  private readonly retryTimer = new RestartableTimer();

  constructor() {
    this.store.setState({
      ...locked,
      lockCount: 0,
      biometricEnabled: false,
      timeoutMinutes: 5,
      hasPin: false,
      startCheck: 'running',
    });
  }

  /** Returns a function that stops the session. */
  start(): () => void {
    const unsubscribe = this.store.subscribe((state, previous) => {
      if (state.timeoutMinutes !== previous.timeoutMinutes) this.restartInactivityCheck();
      if (state.isLocked !== previous.isLocked) this.syncUnlockState(state);
    });
    const unsubscribeWallet = onWalletChange((before, after) => {
      this.walletChangeCount += 1;
      this.hasAccounts = after.length > 0;
      // The PIN and its settings are removed with the last account
      if (before.length === 0 || after.length === 0) void this.reloadSettings();
      // Writing down the recovery phrase of the first account takes long, and must not count as inactivity
      if (before.length === 0) this.updateActivity();
    });
    this.syncUnlockState(this.state);
    this.restartInactivityCheck();
    void this.recheckAuthState();
    return () => {
      unsubscribe();
      unsubscribeWallet();
      this.lastCheck += 1; // ignores the result of a running check
      this.inactivityCheck.stop();
      this.inactivityTimer.stop();
      this.backgroundTimer.stop();
      this.retryTimer.stop();
    };
  }

  recheckAuthState = async (): Promise<void> => {
    const check = ++this.lastCheck;
    const { walletChangeCount } = this;
    this.retryTimer.stop();
    if (this.state.startCheck === 'running') {
      // If the device doesn't respond, a message replaces the empty screen. The check continues
      const onTimeout = () => this.store.setState({ startCheck: 'unreadable' });
      this.retryTimer.start(onTimeout, START_CHECK_TIMEOUT);
    }
    try {
      const conditions = await readLockConditions();
      if (check !== this.lastCheck) return;
      const { hasAccounts, ...found } = conditions;
      if (walletChangeCount === this.walletChangeCount) this.hasAccounts = hasAccounts;
      const needsLock = this.hasAccounts && found.hasPin;
      this.retryTimer.stop();
      this.backgroundedAt = null;
      this.retryDelay = FIRST_RETRY_DELAY;
      this.store.setState({ ...found, startCheck: 'done', ...(!needsLock && unlocked) });
      if (needsLock) this.lock();
    } catch (error) {
      console.error('Failed to check initial auth state:', error);
      if (check !== this.lastCheck) return;
      this.store.setState({ startCheck: 'unreadable' });
      this.retryTimer.start(this.recheckAuthState, this.retryDelay);
      this.retryDelay = Math.min(this.retryDelay * 2, MAX_RETRY_DELAY);
    }
  };

  /** Only the latest load is applied: an earlier one may not have the newest settings. */
  private async reloadSettings(): Promise<void> {
    const load = ++this.lastSettingsLoad;
    const conditions = await readLockConditions().catch(() => undefined);
    if (!conditions || load !== this.lastSettingsLoad) return;
    const { hasPin, biometricEnabled, timeoutMinutes } = conditions;
    this.store.setState({ hasPin, biometricEnabled, timeoutMinutes });
  }

  /** Returns false for a wrong PIN. Rejects when the PIN could not be checked, which doesn't count as an attempt. */
  unlock = async (pin: string): Promise<boolean> => {
    if (pin.length !== PIN_LENGTH) return false;
    const { lockCount } = this;
    try {
      if (!(await AccountSecureStorage.verifyPin(pin))) return false;
      if (lockCount !== this.lockCount)
        throw new Error('The app was locked while the PIN was checked');
    } catch (error) {
      console.error('Failed to unlock with PIN:', error);
      throw error;
    }
    this.startSession();
    return true;
  };

  unlockWithBiometrics = async (): Promise<boolean> => {
    if (!this.state.biometricEnabled) return false;
    const { lockCount } = this;
    try {
      const result = await showBiometricPrompt('Unlock your wallet');
      const isRecognised = result.success && lockCount === this.lockCount;
      if (isRecognised) this.startSession();
      return isRecognised;
    } catch (error) {
      console.error('Failed to unlock with biometrics:', error);
      return false;
    }
  };

  lock = (): void => {
    this.lockCount += 1; // an unlock that began before this must not succeed: someone else may have the phone now
    this.inactivityTimer.stop();
    this.backgroundTimer.stop();
    if (!this.state.hasPin || !this.hasAccounts) return;
    this.backgroundedAt = null;
    AccountSecureStorage.clearPrivateKeyCache();
    this.store.setState({ ...locked, lockCount: this.lockCount });
  };

  updateActivity = (): void => {
    this.lastActivity = getTimestamp();
    const { isLocked, timeoutMinutes } = this.state;
    // The screens behind the lock screen also load, and another lock would refuse a PIN that is being checked
    if (isLocked || timeoutMinutes === 'never') this.inactivityTimer.stop();
    else this.inactivityTimer.start(this.lock, timeoutMinutes * MINUTE);
  };

  setupPin = async (pin: string): Promise<void> => {
    if (!isPin(pin)) throw new Error('PIN must be 6 digits');
    await setUpPin(pin);
    this.updateActivity(); // without a PIN, no activity was recorded
    this.store.setState({ hasPin: true });
    void this.reloadSettings();
  };

  enableBiometrics = async (enabled: boolean): Promise<void> => {
    if (enabled && !(await hasEnrolledBiometric())) {
      throw new Error('Biometric authentication not available or not enrolled');
    }
    await AccountSecureStorage.setBiometricEnabled(enabled);
    this.store.setState({ biometricEnabled: enabled });
    void this.reloadSettings();
  };

  updateTimeoutSetting = async (): Promise<void> => {
    try {
      this.store.setState({ timeoutMinutes: await AccountSecureStorage.getPinTimeout() });
    } catch (error) {
      console.error('Failed to update timeout setting:', error);
    }
  };

  /** Gets the states of React Native's `AppState`: "active", "background" and, in between, "inactive". */
  appStateChanged(next: string): void {
    const previous = this.appState;
    this.appState = next;
    if (next === 'background') {
      this.backgroundedAt = getTimestamp();
      this.backgroundTimer.start(this.lock, MAX_BACKGROUND_TIME);
    } else if (next === 'active') {
      if (previous === 'background') {
        this.returnToForeground();
        void this.refreshBiometrics();
      }
      // The keystore can't be read while the phone is locked
      if (this.state.startCheck === 'unreadable') void this.recheckAuthState();
    }
  }

  private get state(): AuthState {
    return this.store.getState();
  }

  private startSession(): void {
    this.store.setState({ ...unlocked, sessionId: SecurityUtils.generateSessionId() });
    this.updateActivity();
  }

  private returnToForeground(): void {
    this.backgroundTimer.stop();
    // Timers don't run while a phone sleeps, so the time is also checked here
    if (this.backgroundedAt && timeSince(this.backgroundedAt) > MAX_BACKGROUND_TIME) {
      this.lock();
    } else {
      this.backgroundedAt = null;
      this.lastActivity = getTimestamp();
    }
  }

  /** The user may have added or removed fingers in the phone's settings. */
  private async refreshBiometrics(): Promise<void> {
    this.store.setState({ biometricEnabled: await canAskForBiometrics() });
  }

  private restartInactivityCheck(): void {
    if (this.state.timeoutMinutes === 'never') this.inactivityCheck.stop();
    else this.inactivityCheck.startRepeating(this.lockIfInactive, INACTIVITY_CHECK_INTERVAL);
  }

  private lockIfInactive = (): void => {
    const { isAuthenticated, timeoutMinutes } = this.state;
    if (!isAuthenticated || timeoutMinutes === 'never') return;
    if (timeSince(this.lastActivity) > timeoutMinutes * MINUTE) this.lock();
  };

  private syncUnlockState({ isAuthenticated, isLocked }: AuthState): void {
    const isUnlocked = isAuthenticated && !isLocked;
    console.log(
      `[AuthContext] Syncing unlock state: isAuthenticated=${isAuthenticated}, isLocked=${isLocked}, isUnlocked=${isUnlocked}`,
    );
    dialogQueue.lock(isLocked);
  }
}
