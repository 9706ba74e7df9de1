import { useState } from 'react';

import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useOneAtATime } from '@/components/hooks/useOneAtATime';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';
import { showDialog } from '@/platform/dialogs/dialogs';
import { offerAppSettings } from '@/platform/dialogs/offerAppSettings';
import {
  DEFAULT_NOTIFICATION_PREFERENCES,
  notificationService,
} from '@/services/notifications/notificationService';
import type { NotificationPreferences } from '@/services/notifications/preferences';

type Changes = Partial<NotificationPreferences>;

interface Loaded {
  /** Undefined if loading has failed. */
  isEnabled?: boolean;
  stored?: NotificationPreferences | null;
}

async function load(address: string): Promise<Loaded> {
  try {
    // The app's start may not have initialised the service yet, and without a device id no subscription is found
    if (!notificationService.getDeviceId()) await notificationService.initialize();
    const isPermitted = await notificationService.areNotificationsEnabled();
    const stored = await notificationService.getPreferences(address);
    return { isEnabled: isPermitted && stored !== null, stored };
  } catch (error) {
    console.error('Failed to load notification preferences:', error);
    return {};
  }
}

async function enable(address: string, preferences: NotificationPreferences): Promise<boolean> {
  try {
    await notificationService.initialize();
    const token = await notificationService.registerPushToken();
    if (!token && !(await notificationService.areNotificationsEnabled())) {
      const wasInSettings = await offerAppSettings(
        'Permission Required',
        'Please enable notifications in your device settings to receive push notifications.',
      );
      const isAllowed = wasInSettings && (await notificationService.areNotificationsEnabled());
      return isAllowed && enable(address, preferences);
    }
    if (token && (await notificationService.subscribeAccount(address, preferences))) {
      showDialog('Success', 'Push notifications have been enabled for this account');
      return true;
    }
  } catch (error) {
    console.error('Failed to enable notifications:', error);
  }
  showDialog('Error', 'Failed to enable notifications. Please try again.');
  return false;
}

/** The notification settings of one account. For another account, the component needs a new `key`. */
export function useNotificationSettings(address: string) {
  const { data, refetch, refetchQuietly } = useDebouncedQuery(address, () => load(address));
  const hasFailed = data !== undefined && data.isEnabled === undefined;
  useRegularRetry(hasFailed ? refetchQuietly : undefined);
  const { isBusy: isSaving, run } = useOneAtATime();
  const [switched, setEnabled] = useState<boolean>();
  const isEnabled = switched ?? data?.isEnabled ?? false;
  const [saved, setSaved] = useState<Changes>();
  /** Changes that are being saved. They are shown at once, and only a failed one is reverted. */
  const [pendingChanges, setPendingChanges] = useState<Changes[]>([]);
  const preferences: NotificationPreferences = Object.assign(
    {},
    DEFAULT_NOTIFICATION_PREFERENCES,
    data?.stored,
    saved,
    ...pendingChanges,
  );

  const switchOn = () => run(async () => setEnabled(await enable(address, preferences)));

  const switchOff = () =>
    run(async () => {
      if (await notificationService.disableAccount(address)) setEnabled(false);
      else showDialog('Error', 'Failed to disable notifications.');
    });

  function confirmSwitchOff() {
    showDialog(
      'Disable Notifications',
      'Are you sure you want to disable push notifications for this account?',
      [
        { text: 'Cancel', style: 'cancel' },
        { text: 'Disable', style: 'destructive', onPress: () => void switchOff() },
      ],
    );
  }

  async function change(changes: Changes) {
    if (!isEnabled) return;
    setPendingChanges((all) => [...all, changes]);
    if (await notificationService.updatePreferences(address, changes))
      setSaved((before) => ({ ...before, ...changes }));
    else console.error('Failed to update preference:', Object.keys(changes));
    setPendingChanges((all) => all.filter((other) => other !== changes));
  }

  return {
    status: hasFailed ? 'failed' : data ? 'ready' : 'loading',
    isSaving,
    isEnabled,
    preferences,
    retry: refetch,
    setEnabled: (on: boolean) => (on ? void switchOn() : confirmSwitchOff()),
    change: (changes: Changes) => void change(changes),
  };
}

export type NotificationSettings = ReturnType<typeof useNotificationSettings>;
