/** The part of the notification services that the wallet store uses when accounts are added or deleted. */
export interface AccountNotifications {
  /** Null if push notifications are not set up on this phone. */
  getDeviceId(): string | null;
  /** The given preferences replace their defaults. */
  subscribeAccount(address: string, preferences: { messages?: boolean }): Promise<boolean>;
  unsubscribeAccount(address: string): Promise<boolean>;
  /** Adds the address to the realtime channel. */
  addAddress(address: string): void;
  removeAddress(address: string): void;
}

let service: AccountNotifications | undefined;

/** Called at start-up. Until then, accounts are neither subscribed nor unsubscribed. */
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
