import { openAppSettings } from '@/platform/device/appSettings';
import { onForeground } from '@/platform/runtime/foreground';
import { showDialog } from './dialogs';

/** For a permission that the user has denied. Resolves to whether they have just been in the settings. */
export const offerAppSettings = (title: string, text: string) =>
  new Promise<boolean>((resolve) => {
    const ok = { text: 'OK', onPress: () => resolve(false) };
    const openSettings = {
      text: 'Open Settings',
      onPress() {
        const unsubscribe = onForeground(() => {
          unsubscribe();
          resolve(true);
        });
        void openAppSettings?.();
      },
    };
    showDialog(title, text, openAppSettings ? [ok, openSettings] : [ok]);
  });
