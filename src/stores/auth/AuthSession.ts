import type { StoreApi } from 'zustand/vanilla';
import { biometrics } from '@/platform/adapters';
import { dialogQueue } from '@/platform/dialogs/dialogQueue';
import { setUpPin } from '@/services/accounts/pinSetup';
import { onWalletChange } from '@/services/accounts/record/walletChanges';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { SecurityUtils } from '@/services/keyStore/pin/SecurityUtils';
import { PIN_LENGTH, isPin } from '@/services/keyStore/pin/pin';
import { authStore, type AuthState } from './lockState';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { canAskForBiometrics, hasEnrolledBiometric } from '@/services/keyStore/biometrics';
import { readLockFacts } from './readLockFacts';

const MINUTE = 60_000;
const INACTIVITY_CHECK_PERIOD = 30_000;
const BACKGROUND_LIMIT = 60_000;
const FIRST_RETRY = 1_000;
const LONGEST_RETRY = 30_000;
const LONGEST_SILENCE = 10_000;

interface Moment {
  clock: number;
  uptime: number;
}

const thisMoment = (): Moment => ({ clock: Date.now(), uptime: performance.now() });

/** The clock can be set to any time meanwhile. Nobody can set the uptime, but it stops while some phones sleep. */
const timeSince = ({ clock, uptime }: Moment) =>
  Math.max(Math.abs(Date.now() - clock), performance.now() - uptime);

const locked = { isLocked: true, isAuthenticated: false, sessionId: null } as const;
const unlocked = { isLocked: false, isAuthenticated: true } as const;

/**
 * Decides when the app locks and unlocks. Every change is computed from the state at that moment,
 * never from a copy taken before a wait. Without a PIN, or without accounts, nothing ever locks.
 */
export class AuthSession {
  readonly store = authStore as StoreApi<AuthState>;

  // Not in the store: every tap renews it, and nothing on screen shows it
  private lastActivity = thisMoment();
  private backgroundedAt: Moment | null = null;
  private appState = 'active';
  private hasAccounts = false;
  private walletChanges = 0;
  private checks = 0;
  private looks = 0;
  private locks = 0;
  private retryDelay = FIRST_RETRY;

  private readonly inactivityCheck = new RestartableTimer();
  private readonly inactivityTimer = new RestartableTimer();
  private readonly backgroundTimer = new RestartableTimer();
  private readonly retryTimer = new RestartableTimer();

  constructor() {
    this.store.setState({
      ...locked,
      biometricEnabled: false,
      timeoutMinutes: 5,
      hasPin: false,
      startCheck: 'running',
    });
  }

  /** Runs until the returned function is called. */
  start(): () => void {
    const unsubscribe = this.store.subscribe((state, previous) => {
      if (state.timeoutMinutes !== previous.timeoutMinutes) this.restartInactivityCheck();
      if (state.isLocked !== previous.isLocked) this.report(state);
    });
    const stopHearing = onWalletChange((before, after) => {
      this.walletChanges += 1;
      this.hasAccounts = after.length > 0;
      // The PIN of earlier accounts ended with the last of them, and so did their settings
      if (before.length === 0 || after.length === 0) void this.reloadSettings();
      // Writing down a first phrase takes long, and is no idleness
      if (before.length === 0) this.updateActivity();
    });
    this.report(this.state);
    this.restartInactivityCheck();
    void this.recheckAuthState();
    return () => {
      unsubscribe();
      stopHearing();
      this.checks += 1; // a check still under way is nobody's any more
      this.inactivityCheck.stop();
      this.inactivityTimer.stop();
      this.backgroundTimer.stop();
      this.retryTimer.stop();
    };
  }

  recheckAuthState = async (): Promise<void> => {
    const check = ++this.checks;
    const { walletChanges } = this;
    this.retryTimer.stop();
    if (this.state.startCheck === 'running') {
      // A device that does not answer must not leave an empty screen; the check itself goes on
      const giveUpWaiting = () => this.store.setState({ startCheck: 'unreadable' });
      this.retryTimer.start(giveUpWaiting, LONGEST_SILENCE);
    }
    try {
      const facts = await readLockFacts();
      if (check !== this.checks) return;
      const { hasAccounts, ...found } = facts;
      if (walletChanges === this.walletChanges) this.hasAccounts = hasAccounts;
      const isGuarded = this.hasAccounts && found.hasPin;
      this.retryTimer.stop();
      this.backgroundedAt = null;
      this.retryDelay = FIRST_RETRY;
      this.store.setState({ ...found, startCheck: 'done', ...(!isGuarded && unlocked) });
      if (isGuarded) this.lock();
    } catch (error) {
      console.error('Failed to check initial auth state:', error);
      if (check !== this.checks) return;
      this.store.setState({ startCheck: 'unreadable' });
      this.retryTimer.start(this.recheckAuthState, this.retryDelay);
      this.retryDelay = Math.min(this.retryDelay * 2, LONGEST_RETRY);
    }
  };

  /** Only the latest look counts: an earlier one may have missed what was set meanwhile. */
  private async reloadSettings(): Promise<void> {
    const look = ++this.looks;
    const facts = await readLockFacts().catch(() => undefined);
    if (!facts || look !== this.looks) return;
    const { hasPin, biometricEnabled, timeoutMinutes } = facts;
    this.store.setState({ hasPin, biometricEnabled, timeoutMinutes });
  }

  /** False for a wrong PIN. Rejects when the PIN could not be checked: that is no wrong attempt. */
  unlock = async (pin: string): Promise<boolean> => {
    if (pin.length !== PIN_LENGTH) return false;
    const { locks } = this;
    try {
      if (!(await AccountSecureStorage.verifyPin(pin))) return false;
      if (locks !== this.locks) throw new Error('The app was locked while the PIN was checked');
    } catch (error) {
      console.error('Failed to unlock with PIN:', error);
      throw error;
    }
    this.enter();
    return true;
  };

  unlockWithBiometrics = async (): Promise<boolean> => {
    if (!this.state.biometricEnabled) return false;
    const { locks } = this;
    try {
      const result = await biometrics.authenticate({
        promptMessage: 'Unlock your wallet',
        fallbackLabel: 'Use PIN',
        cancelLabel: 'Cancel',
      });
      const isRecognised = result.success && locks === this.locks;
      if (isRecognised) this.enter();
      return isRecognised;
    } catch (error) {
      console.error('Failed to unlock with biometrics:', error);
      return false;
    }
  };

  lock = (): void => {
    this.locks += 1; // an unlock that began before must not open the app for whoever holds it now
    this.inactivityTimer.stop();
    this.backgroundTimer.stop();
    if (!this.state.hasPin || !this.hasAccounts) return;
    this.backgroundedAt = null;
    AccountSecureStorage.clearPrivateKeyCache();
    this.store.setState(locked);
  };

  updateActivity = (): void => {
    this.lastActivity = thisMoment();
    const { timeoutMinutes } = this.state;
    if (timeoutMinutes === 'never') this.inactivityTimer.stop();
    else this.inactivityTimer.start(this.lock, timeoutMinutes * MINUTE);
  };

  setupPin = async (pin: string): Promise<void> => {
    if (!isPin(pin)) throw new Error('PIN must be 6 digits');
    await setUpPin(pin);
    this.updateActivity(); // nothing was recorded while there was nothing to lock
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

  /** Takes "active", "background" and the passing "inactive" as the platform reports them. */
  appStateChanged(next: string): void {
    const previous = this.appState;
    this.appState = next;
    if (next === 'background') {
      this.backgroundedAt = thisMoment();
      this.backgroundTimer.start(this.lock, BACKGROUND_LIMIT);
    } else if (next === 'active') {
      if (previous === 'background') {
        this.returnToForeground();
        void this.lookForBiometrics();
      }
      // A phone that was locked itself gave nothing out of its keystore
      if (this.state.startCheck === 'unreadable') void this.recheckAuthState();
    }
  }

  private get state(): AuthState {
    return this.store.getState();
  }

  private enter(): void {
    this.store.setState({ ...unlocked, sessionId: SecurityUtils.generateSessionId() });
    this.updateActivity();
  }

  private returnToForeground(): void {
    this.backgroundTimer.stop();
    // Timers stand still while a phone sleeps, so the time away counts too
    if (this.backgroundedAt && timeSince(this.backgroundedAt) > BACKGROUND_LIMIT) {
      this.lock();
    } else {
      this.backgroundedAt = null;
      this.lastActivity = thisMoment();
    }
  }

  /** They come and go in the phone's own settings. */
  private async lookForBiometrics(): Promise<void> {
    this.store.setState({ biometricEnabled: await canAskForBiometrics() });
  }

  private restartInactivityCheck(): void {
    if (this.state.timeoutMinutes === 'never') this.inactivityCheck.stop();
    else this.inactivityCheck.startRepeating(this.lockIfInactive, INACTIVITY_CHECK_PERIOD);
  }

  private lockIfInactive = (): void => {
    const { isAuthenticated, timeoutMinutes } = this.state;
    if (!isAuthenticated || timeoutMinutes === 'never') return;
    if (timeSince(this.lastActivity) > timeoutMinutes * MINUTE) this.lock();
  };

  private report({ isAuthenticated, isLocked }: AuthState): void {
    const isUnlocked = isAuthenticated && !isLocked;
    console.log(
      `[AuthContext] Syncing unlock state: isAuthenticated=${isAuthenticated}, isLocked=${isLocked}, isUnlocked=${isUnlocked}`,
    );
    dialogQueue.lock(isLocked);
  }
}
