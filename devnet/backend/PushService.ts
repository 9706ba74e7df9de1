import { randomUUID } from 'node:crypto';

export interface Notification {
  title?: string;
  body?: string;
  channelId?: string;
  data?: Record<string, unknown>;
}

export type SentNotification = Notification & { id: string; token: string };

/** Replaces the phones' push services: sends notifications to the browser that registered the token. */
export class PushService {
  /** Oldest first, including what was sent while the app was closed */
  readonly sent: SentNotification[] = [];
  /** The app's URL for each token */
  readonly apps = new Map<string, string>();
  readonly receivers = new Set<(notification: SentNotification) => void>();

  send(token: string, notification: Notification): void {
    const sent = { ...notification, id: randomUUID(), token };
    this.sent.push(sent);
    for (const receive of this.receivers) receive(sent);
  }
}
