import { crypto } from '@/platform/crypto/crypto';
import { endpoints } from '@/platform/environment';
import { keyValueStore } from '@/platform/storage/keyValueStore';
import { parseJson } from '@/utils/json/parseJson';
import { showBanner } from './banner';
import type { PushNotification, PushService } from './types';

type Listener = (notification: PushNotification) => void;

const RECONNECT_DELAY = 3_000;

/** Apart from the wallet's stores: a phone's token outlives a reset too. */
const system = keyValueStore('push');
const received = new Set<Listener>();
const tapped = new Set<Listener>();
let isPresenting = false;
let connection: Promise<string> | undefined;

const listening = (listeners: Set<Listener>) => (listener: Listener) => {
  listeners.add(listener);
  return () => void listeners.delete(listener);
};

function deliver(notification: PushNotification | undefined) {
  if (!notification) return;
  if (isPresenting) showBanner(notification, () => tapped.forEach((tap) => tap(notification)));
  received.forEach((receive) => receive(notification));
}

/** Fails when the line can't be opened. One that was open is opened again for as long as the page lives. */
function listen(token: string, isAgain = false): Promise<void> {
  return new Promise((resolve, reject) => {
    const socket = new WebSocket(`${endpoints.devnetPush.replace(/^http/, 'ws')}/devices/${token}`);
    let wasOpen = isAgain;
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
  const token = (await system.getItem('token')) ?? crypto.randomUUID();
  await system.setItem('token', token);
  await listen(token);
  return token;
}

/** No push service of a phone reaches a browser: here the devnet plays it, under the browser's permission. */
export const pushService: PushService = {
  platform: 'web',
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
    isPresenting = true;
  },
  onReceived: listening(received),
  onTapped: listening(tapped),

  /** The devnet's list of notifications opens the app with the id of the one that was clicked. */
  async getLastTapped() {
    const id = new URLSearchParams(location.search).get('notification');
    if (!id || !/^[\w-]+$/.test(id)) return null;
    const answer = await fetch(`${endpoints.devnetPush}/notifications/${id}`).catch(() => null);
    return answer?.ok ? answer.json() : null;
  },

  clearBadge: async () => undefined,
};
