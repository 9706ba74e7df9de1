export interface PushNotification {
  id: string;
  title?: string;
  body?: string;
  /** From outside the app, and unchecked. */
  data?: Record<string, unknown>;
}

/** Android sorts an app's notifications into these, and lets the user silence each. */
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
  platform: string;
  /** No push service reaches an emulator. */
  isPhysicalDevice: boolean;
  isPermitted(): Promise<boolean>;
  askPermission(): Promise<boolean>;
  setChannel(channel: PushChannel): Promise<void>;
  getToken(projectId: string): Promise<string>;
  /** From now on the system also shows what arrives while the app is in front. */
  presentInForeground(): void;
  onReceived: Listen;
  onTapped: Listen;
  /** The system may name the same one again at a later start. */
  getLastTapped(): Promise<PushNotification | null>;
  clearBadge(): Promise<void>;
}
