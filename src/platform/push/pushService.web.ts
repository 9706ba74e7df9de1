import { crypto } from '@/platform/crypto/crypto';
import { endpoints } from '@/platform/environment';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { parseJson } from '@/utils/json/parseJson';
import { showBanner } from './banner';
import type { PushNotification, PushService } from './types';

type Listener = (notification: PushNotification) => void;

const RECONNECT_DELAY = 3_000;

/** Not in the wallet's stores, because on a phone the token also survives a reset of the wallet. */
const pushStorage = keyValueStore('push');
const receivedListeners = new Set<Listener>();
const tappedListeners = new Set<Listener>();
let showsBanners = false;
let connection: Promise<string> | undefined;

const subscribeTo = (listeners: Set<Listener>) => (listener: Listener) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

function deliver(notification: PushNotification | undefined) {
  if (!notification) return;
  if (showsBanners)
    showBanner(notification, () => tappedListeners.forEach((tap) => tap(notification)));
  receivedListeners.forEach((receive) => receive(notification));
}

/** Rejects if the first connection fails. A connection that is lost later is opened again. */
function listen(token: string, isReconnect = false): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = new WebSocket(`${endpoints.devnetPush.replace(/^http/, 'ws')}/devices/${token}`);
    let wasOpen = isReconnect;
    socket.onopen = () => {
      wasOpen = true;
      resolve();
    };
    socket.onmessage = ({ data }) => deliver(parseJson<PushNotification>(data));
    socket.onclose = () => {
      if (wasOpen) setTimeout(() => void listen(token, true), RECONNECT_DELAY);
      else reject(new Error('The push service cannot be reached'));
    };
  });
}

async function connect(): Promise<string> {
  const token = (await pushStorage.getItem('token')) ?? crypto.randomUUID();
  await pushStorage.setItem('token', token);
  await listen(token);
  return token;
}

/** The devnet's push service, for browsers. It uses the browser's own notification permission. */
export const pushService: PushService = {
  isPhysicalDevice: true,
  // `Notification.permission` always says "denied" in a headless browser
  isPermitted: async () =>
    (await navigator.permissions.query({ name: 'notifications' })).state === 'granted',
  askPermission: async () => (await globalThis.Notification?.requestPermission()) === 'granted',
  setChannel: async () => undefined,

  getToken() {
    connection ??= connect();
    connection.catch(() => (connection = undefined));
    return connection;
  },

  presentInForeground() {
    showsBanners = true;
  },
  onReceived: subscribeTo(receivedListeners),
  onTapped: subscribeTo(tappedListeners),

  /** A click in the devnet's list of notifications opens the app with the notification's id in the URL. */
  async getLastTapped() {
    const id = new URLSearchParams(location.search).get('notification');
    if (!id || !/^[\w-]+$/.test(id)) return null;
    const answer = await fetch(`${endpoints.devnetPush}/notifications/${id}`).catch(() => null);
    return answer?.ok ? answer.json() : null;
  },

  clearBadge: async () => undefined,
};
