import { isDevice } from 'expo-device';
import * as Notifications from 'expo-notifications';
import { Platform } from 'react-native';
import type { PushNotification, PushService } from './types';

const toPushNotification = ({
  request: { identifier, content },
}: Notifications.Notification): PushNotification => ({
  id: identifier,
  title: content.title ?? undefined,
  body: content.body ?? undefined,
  data: content.data ?? undefined,
});

export const pushService: PushService = {
  isPhysicalDevice: isDevice,
  isPermitted: async () => (await Notifications.getPermissionsAsync()).granted,
  askPermission: async () => (await Notifications.requestPermissionsAsync()).granted,

  async setChannel({ id, importance, ...channel }) {
    if (Platform.OS !== 'android') return;
    // eslint-disable-next-line import/namespace -- it is there; the rule misses it behind the package's `export *`
    const { HIGH, DEFAULT } = Notifications.AndroidImportance;
    await Notifications.setNotificationChannelAsync(id, {
      ...channel,
      importance: importance === 'high' ? HIGH : DEFAULT,
    });
  },

  getToken: async (projectId) => (await Notifications.getExpoPushTokenAsync({ projectId })).data,

  presentInForeground() {
    Notifications.setNotificationHandler({
      handleNotification: async () => ({
        shouldShowBanner: true,
        shouldShowList: true,
        shouldPlaySound: true,
        shouldSetBadge: true,
      }),
    });
  },

  onReceived(listener) {
    const subscription = Notifications.addNotificationReceivedListener((notification) =>
      listener(toPushNotification(notification)),
    );
    return () => subscription.remove();
  },

  onTapped(listener) {
    const subscription = Notifications.addNotificationResponseReceivedListener(({ notification }) =>
      listener(toPushNotification(notification)),
    );
    return () => subscription.remove();
  },

  async getLastTapped() {
    const response = Notifications.getLastNotificationResponse();
    return response && toPushNotification(response.notification);
  },

  /** Android's badge stands for the notifications in its list, and all of them would be deleted, read or not. */
  async clearBadge() {
    if (Platform.OS === 'ios') await Notifications.setBadgeCountAsync(0);
  },
};
