import { pushService } from '@/platform/push/pushService';
import type { PushNotification } from '@/platform/push/types';
import { appStorage } from '@/platform/storage/appStorage';

/** Comes from outside the app: whoever uses a field checks it first. */
export interface NotificationTapData {
  /** "message", "payment", "arc200", "arc72", "key_registration", "test", or anything else */
  type?: string;
  sender?: string;
  receiver?: string;
  [key: string]: unknown;
}

export type NotificationTapHandler = (data: NotificationTapData) => unknown;

/** The app connects this at start-up. */
export const notificationHooks = {
  showToast: (_title: string, _body: string | undefined, _onPress: () => void): void => undefined,
};

const LAST_HANDLED_KEY = '@zun_wallet/last_handled_notification';

/** Brings each tap to the handler once, and holds the last one while there is no handler. */
export class NotificationTaps {
  private handler?: NotificationTapHandler;
  private held?: NotificationTapData;
  /** The system may report the tap that opened the app twice: to the listener, and when asked. */
  private lastId?: string;

  setHandler(handler: NotificationTapHandler): void {
    this.handler = handler;
    const { held } = this;
    this.held = undefined;
    if (held) this.deliver(held);
  }

  onTapped({ id, data = {} }: PushNotification): void {
    if (id === this.lastId) return;
    this.lastId = id;
    // Or the next start would take this tap for the one that opened it
    appStorage
      .setItem(LAST_HANDLED_KEY, id)
      .catch((error) => console.warn('Failed to note a tap:', error));
    this.deliver(data);
  }

  onReceived({ title, body, data }: PushNotification): void {
    if (!title && !body) return;
    notificationHooks.showToast(title || 'Notification', body, () => {
      if (this.handler && data) this.deliver(data);
    });
  }

  async deliverOpeningTap(): Promise<void> {
    const { id, data } = (await pushService.getLastTapped()) ?? {};
    if (!id || !data?.type) return;
    if (id === (await appStorage.getItem(LAST_HANDLED_KEY)) || id === this.lastId) return;
    this.lastId = id;
    await appStorage.setItem(LAST_HANDLED_KEY, id);
    this.deliver(data);
  }

  private deliver(data: NotificationTapData): void {
    const { handler } = this;
    if (!handler) {
      this.held = data;
      return;
    }
    (async () => handler(data))().catch((error) =>
      console.error('Failed to handle a notification tap:', error),
    );
  }
}
