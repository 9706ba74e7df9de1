import Toast from 'react-native-toast-message';
import { notificationService } from '@/services/notifications/notificationService';
import { realtimeService } from '@/services/notifications/realtimeService';
import { notificationHooks } from '@/services/notifications/NotificationTaps';
import { beforeWalletReset } from '@/services/reset/cleanups';
import { isLocked } from '@/stores/auth/lockState';
import { connectAccountNotifications } from '@/stores/wallet/accounts/accountNotifications';

function showToast(title: string, body: string | undefined, onPress: () => void): void {
  if (isLocked()) return; // the phone's own notification is enough
  Toast.show({
    type: 'info',
    position: 'top',
    visibilityTime: 4000,
    text1: title,
    text2: body,
    onPress() {
      Toast.hide();
      onPress();
    },
  });
}

const stopRealtime = () => realtimeService.cleanup();

/** Called after the first screen has rendered, unlike the connections in compose.ts. */
export function connectNotifications() {
  notificationHooks.showToast = showToast;
  beforeWalletReset(stopRealtime);
  connectAccountNotifications({
    getDeviceId: () => notificationService.getDeviceId(),
    subscribeAccount: (address, changes) => notificationService.subscribeAccount(address, changes),
    unsubscribeAccount: (address) => notificationService.unsubscribeAccount(address),
    addAddress: (address) => realtimeService.addAddress(address),
    removeAddress: (address) => realtimeService.removeAddress(address),
  });
  return notificationService;
}
