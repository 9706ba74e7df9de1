import { useEffect, useState } from 'react';
import { showDialog } from '@/platform/dialogs/dialogs';
import { AppStorage } from '@/services/preferences/AppStorage';
import { lockSettings } from '@/services/preferences/settings';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import { MAX_PIN_TIMEOUT } from '@/services/keyStore/records/authSettings';
import type { PinTimeout } from '@/services/keyStore/records/records';
import { useAuth } from '@/stores/auth/AuthProvider';

export const AUTO_LOCK_OPTIONS = [
  { label: '1 minute', value: 1, description: 'Lock after 1 minute of inactivity' },
  { label: '2 minutes', value: 2, description: 'Lock after 2 minutes of inactivity' },
  { label: '5 minutes', value: 5, description: 'Lock after 5 minutes of inactivity' },
  { label: '10 minutes', value: 10, description: 'Lock after 10 minutes of inactivity' },
  { label: 'Never', value: 'never', description: 'Never lock automatically' },
  { label: 'Custom', value: 'custom', description: 'Set a custom timeout' },
] as const;

export type AutoLockOption = (typeof AUTO_LOCK_OPTIONS)[number];

export const formatMinutes = (count: number) => `${count} minute${count === 1 ? '' : 's'}`;

export function useAutoLock() {
  const { updateTimeoutSetting } = useAuth();
  const [isLoading, setIsLoading] = useState(true);
  const [period, setPeriod] = useState<PinTimeout>(5);
  const [selected, setSelected] = useState<AutoLockOption['value']>(5);
  const [customText, setCustomText] = useState('');

  useEffect(() => {
    const load = async () => {
      const stored = await AccountSecureStorage.getPinTimeout();
      const option = AUTO_LOCK_OPTIONS.find(({ value }) => value === stored);
      setPeriod(stored);
      setSelected(option?.value ?? 'custom');
      if (!option) setCustomText(String(stored));
      setIsLoading(false);
    };
    void load();
  }, []);

  const store = async (value: PinTimeout, name: string, storeMore?: () => Promise<void>) => {
    try {
      await lockSettings.pinTimeout.save(value);
      setPeriod(value);
      await storeMore?.();
      await updateTimeoutSetting();
      showDialog('Settings Updated', `PIN timeout has been set to ${name}`);
    } catch (error) {
      const message = error instanceof Error ? error.message : '';
      showDialog('Error', message || 'Failed to update timeout setting');
    }
  };

  const select = async ({ value, label }: AutoLockOption) => {
    setSelected(value);
    if (value !== 'custom') await store(value, label.toLowerCase());
  };

  const saveCustom = async () => {
    const minutes = Number.parseInt(customText, 10);
    if (!(minutes >= 1 && minutes <= MAX_PIN_TIMEOUT)) {
      showDialog(
        'Invalid Timeout',
        'Please enter a valid number between 1 and 1440 minutes (24 hours).',
      );
      return;
    }
    await store(minutes, formatMinutes(minutes), () => AppStorage.saveCustomPinTimeout(minutes));
  };

  return { isLoading, period, selected, select, customText, setCustomText, saveCustom };
}
