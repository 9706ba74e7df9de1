export interface PushNotification {
  id: string;
  title?: string;
  body?: string;
  /** From outside the app, so validate it before use. */
  data?: Record<string, unknown>;
}

/** An Android notification channel, which the user can mute in the system's settings. */
export interface PushChannel {
  id: string;
  name: string;
  description: string;
  importance: 'high' | 'default';
  vibrationPattern?: number[];
  lightColor?: string;
}

type Listen = (listener: (notification: PushNotification) => void) => () => void;

export interface PushService {
  /** Emulators can't receive push notifications. */
  isPhysicalDevice: boolean;
  isPermitted(): Promise<boolean>;
  askPermission(): Promise<boolean>;
  setChannel(channel: PushChannel): Promise<void>;
  getToken(projectId: string): Promise<string>;
  /** From now on notifications are also shown while the app is in the foreground. */
  presentInForeground(): void;
  onReceived: Listen;
  onTapped: Listen;
  /** May return the same notification again at a later start. */
  getLastTapped(): Promise<PushNotification | null>;
  clearBadge(): Promise<void>;
}
