/** What the wallet needs of the push notifications when its accounts change. */
export interface AccountNotifications {
  /** Null while this phone gets no notifications. */
  getDeviceId(): string | null;
  /** Subscribes with the default preferences, except those given. */
  subscribeAccount(address: string, preferences: { messages?: boolean }): Promise<boolean>;
  unsubscribeAccount(address: string): Promise<boolean>;
  /** The addresses that the realtime channel listens for. */
  addAddress(address: string): void;
  removeAddress(address: string): void;
}

let service: AccountNotifications | undefined;

/** The app connects the notifications at start-up; without them, accounts come and go silently. */
export function connectAccountNotifications(notifications: AccountNotifications): void {
  service = notifications;
}

export function subscribe(address: string, preferences: { messages?: boolean }, kind: string) {
  if (!service || service.getDeviceId() === null) return;
  service.subscribeAccount(address, preferences).catch((error) => {
    console.warn(`Failed to subscribe ${kind} account to notifications:`, error);
  });
  service.addAddress(address);
}

export function unsubscribe(address: string) {
  if (!service || service.getDeviceId() === null) return;
  service.unsubscribeAccount(address).catch((error) => {
    console.warn('Failed to unsubscribe deleted account from notifications:', error);
  });
  service.removeAddress(address);
}
