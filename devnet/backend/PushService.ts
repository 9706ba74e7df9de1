import { randomUUID } from 'node:crypto';

export interface Notification {
  title?: string;
  body?: string;
  channelId?: string;
  data?: Record<string, unknown>;
}

export type SentNotification = Notification & { id: string; token: string };

/** Stands in for the phones' push services: carries notifications to the browser that holds a token. */
export class PushService {
  /** Oldest first. Like a phone's notification list, it also has what came while the app was closed. */
  readonly sent: SentNotification[] = [];
  /** Where the app of each token is opened */
  readonly apps = new Map<string, string>();
  readonly receivers = new Set<(notification: SentNotification) => void>();

  send(token: string, notification: Notification): void {
    const sent = { ...notification, id: randomUUID(), token };
    this.sent.push(sent);
    for (const receive of this.receivers) receive(sent);
  }
}
