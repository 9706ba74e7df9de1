import { deviceId } from '@/platform/adapters';
import { backend } from '@/platform/environment';
import { pushService } from '@/platform/push/pushService';
import type { PushChannel } from '@/platform/push/types';
import { onForeground } from '@/platform/runtime/foreground';
import { onWalletChange } from '@/services/accounts/record/walletChanges';
import { isSupabaseConfigured, setDeviceId } from '@/services/backend/client';
import type { AccountRecord } from '@/services/model/types';
import { settings } from '@/services/preferences/settings';
import { beforeWalletReset } from '@/services/reset/cleanups';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { backendRows } from './subscriptionState';
import { getWalletAccounts, Subscriptions } from './Subscriptions';
import { type NotificationTapHandler, NotificationTaps } from './NotificationTaps';

export { DEFAULT_NOTIFICATION_PREFERENCES } from './preferences';

const CHANNELS: PushChannel[] = [
  {
    id: 'messages',
    name: 'Messages',
    description: 'Encrypted message notifications',
    importance: 'high',
    vibrationPattern: [0, 250, 250, 250],
    lightColor: '#8B5CF6',
  },
  {
    id: 'transactions',
    name: 'Transactions',
    description: 'Payment and token transfer notifications',
    importance: 'default',
    vibrationPattern: [0, 250],
    lightColor: '#10B981',
  },
  { id: 'default', name: 'General', description: 'General notifications', importance: 'default' },
];

/** Without a connection, iPhones don't answer until there is one. */
const TOKEN_TIMEOUT_MS = 30_000;

const hasAccountsNotIn = (others: AccountRecord[], accounts: AccountRecord[]) =>
  accounts.some(({ address }) => !others.some((other) => other.address === address));

/** None on a signer phone, which is offline: it is one as soon as the mode is stored, before the app restarts. */
const getNotifiedAccounts = async () =>
  (await settings.appMode.load()) === 'signer' ? [] : getWalletAccounts();

const logFailure = (error: unknown) => console.warn('[NotificationService]', error);

/** Push notifications: the device's push token, the accounts' subscriptions and the handling of taps. */
export class NotificationService extends Subscriptions {
  private readonly taps = new NotificationTaps();
  private pushToken: string | null = null;
  private registration?: Promise<string | null>;
  private isPresenting = false;
  private isListening = false;

  async initialize(): Promise<void> {
    if (!this.isPresenting) pushService.presentInForeground();
    this.isPresenting = true;
    if (!isSupabaseConfigured()) {
      console.log('Supabase not configured, skipping notification initialization');
      return;
    }
    await this.loadDeviceId();
    if (!this.isListening) {
      this.isListening = true;
      pushService.onReceived((notification) => this.taps.onReceived(notification));
      pushService.onTapped((notification) => this.taps.onTapped(notification));
      onForeground(() => this.returnToForeground());
      onWalletChange((before, after) => void this.followWallet(before, after).catch(logFailure));
      beforeWalletReset(() => this.unregisterDevice());
      void this.deleteStaleSubscriptions();
    }
    await this.taps.deliverOpeningTap();
  }

  /** Calls the handler at once if there is a pending tap. */
  setNotificationTapHandler(handler: NotificationTapHandler): void {
    this.taps.setHandler(handler);
  }

  async requestPermissions(): Promise<boolean> {
    if (!pushService.isPhysicalDevice) {
      console.warn('Push notifications only work on physical devices');
      return false;
    }
    if (!(await pushService.isPermitted()) && !(await pushService.askPermission())) {
      console.log('Push notification permissions not granted');
      return false;
    }
    for (const channel of CHANNELS) await pushService.setChannel(channel);
    return true;
  }

  /** Never shows the system's permission dialog. */
  areNotificationsEnabled(): Promise<boolean> {
    return pushService.isPermitted();
  }

  async registerPushToken(): Promise<string | null> {
    if (!(await this.requestPermissions()) || !this.deviceId) return null;
    // The app may return to the foreground while the start's registration still runs
    this.registration ??= this.requestToken().finally(() => (this.registration = undefined));
    return this.registration;
  }

  private async requestToken(): Promise<string | null> {
    try {
      if (!backend.pushProjectId) throw new Error('The build names no project for push tokens');
      const request = pushService.getToken(backend.pushProjectId);
      const token = await withTimeLimit(request, TOKEN_TIMEOUT_MS);
      if (token) return await this.saveToken(token);
      // It comes with the connection, and the app may not return to the foreground before the next payment
      void request.then((late) => this.registerIfPermitted(late)).catch(logFailure);
      throw new Error('The push service does not respond');
    } catch (error) {
      console.error('Error registering push token:', error);
      return null;
    }
  }

  private async saveToken(token: string): Promise<string | null> {
    // The wallet may have been reset meanwhile, or the phone may have become a signer
    if ((await getNotifiedAccounts()).length === 0) return null;
    const isSaved = await this.attempt('Failed to register push token:', (rows) =>
      rows.saveToken(token),
    );
    return isSaved ? (this.pushToken = token) : null;
  }

  clearBadge(): Promise<void> {
    return pushService.clearBadge();
  }

  /** Uses the id of the existing rows, if there are any, because a reset replaces the device's own id. */
  private async loadDeviceId(): Promise<void> {
    const id = (await backendRows.readDeviceId()) ?? (await deviceId.getDeviceId());
    if (id !== this.deviceId) setDeviceId(id);
    this.deviceId = id;
  }

  private returnToForeground(): void {
    const { pushToken } = this;
    if (pushToken)
      void this.attempt('Failed to report activity:', (rows) => rows.touchToken(pushToken));
    // At the start, notifications may not have been allowed yet, or the token server was out of reach
    else void this.registerIfPermitted().catch(logFailure);
    if (this.hasPendingDeletions) void this.deleteStaleSubscriptions();
    this.clearBadge().catch(logFailure);
  }

  private async followWallet(before: AccountRecord[], after: AccountRecord[]): Promise<void> {
    if (after.length === 0) this.pushToken = null;
    if (hasAccountsNotIn(after, before)) void this.deleteStaleSubscriptions();
    // Accounts that were added since the start get notifications at once, and not only after the next start
    if (hasAccountsNotIn(before, after)) await this.registerIfPermitted();
  }

  /** Unless there is a token already. Never shows the system's permission dialog. */
  private async registerIfPermitted(lateToken?: string): Promise<void> {
    if (this.pushToken || !(await pushService.isPermitted())) return;
    if ((await getNotifiedAccounts()).length === 0) return;
    await this.loadDeviceId();
    if (await (lateToken ? this.saveToken(lateToken) : this.registerPushToken()))
      await this.subscribeAllAccounts(await getNotifiedAccounts());
  }

  /** Deletes all rows of this device, so that it gets no more notifications. Never rejects. */
  async unregisterDevice(): Promise<void> {
    this.pushToken = null;
    this.hasPendingDeletions = !(await this.attempt(
      'Failed to leave the back end:',
      async (rows) => {
        if (await backendRows.mayExist()) await rows.deleteAll();
      },
    ));
  }
}

export const notificationService = new NotificationService();
