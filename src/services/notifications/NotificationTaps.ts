import { pushService } from '@/platform/push/pushService';
import type { PushNotification } from '@/platform/push/types';
import { generalStorage } from '@/platform/storage/generalStorage';

/** Comes from outside the app, so validate each field before using it. */
export interface NotificationTapData {
  /** "message", "payment", "arc200", "arc72", "key_registration", "test", or anything else */
  type?: string;
  sender?: string;
  receiver?: string;
  [key: string]: unknown;
}

export type NotificationTapHandler = (data: NotificationTapData) => unknown;

/** Set by `app/` at start-up. */
export const notificationHooks = {
  showToast: (_title: string, _body: string | undefined, _onPress: () => void): void => undefined,
};

const LAST_HANDLED_KEY = '@zun_wallet/last_handled_notification';

/** Passes each tap on a notification to the handler once. Until a handler is set, it keeps the last tap. */
export class NotificationTaps {
  private handler?: NotificationTapHandler;
  private pendingTap?: NotificationTapData;
  /** Filters duplicates: the system may report the tap that opened the app to the listener and in `getLastTapped`. */
  private lastId?: string;

  setHandler(handler: NotificationTapHandler): void {
    this.handler = handler;
    const { pendingTap } = this;
    this.pendingTap = undefined;
    if (pendingTap) this.deliver(pendingTap);
  }

  onTapped({ id, data = {} }: PushNotification): void {
    if (id === this.lastId) return;
    this.lastId = id;
    // Otherwise the next start would treat this tap as the one that opened the app
    generalStorage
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
    if (id === (await generalStorage.getItem(LAST_HANDLED_KEY)) || id === this.lastId) return;
    this.lastId = id;
    await generalStorage.setItem(LAST_HANDLED_KEY, id);
    this.deliver(data);
  }

  private deliver(data: NotificationTapData): void {
    const { handler } = this;
    if (!handler) {
      this.pendingTap = data;
      return;
    }
    (async () => handler(data))().catch((error) =>
      console.error('Failed to handle a notification tap:', error),
    );
  }
}
