import type { UnusedWalletSettings, WalletSettings } from '@/services/model/types';

/** Returns a new object each time. */
export const getDefaultWalletSettings = (): WalletSettings => ({
  numberLocale: null,
  ...unusedSettings(),
});

/** Backups don't contain the number format, so a restore keeps the one of this phone. */
export function getRestoredWalletSettings(old?: WalletSettings): WalletSettings {
  const unused = unusedSettings();
  return {
    numberLocale: old?.numberLocale ?? null,
    ...unused,
    requireBiometric: false,
    autoLock: 5,
    notifications: { ...unused.notifications, priceAlerts: false },
  };
}

const unusedSettings = (): UnusedWalletSettings => ({
  theme: 'system',
  currency: 'USD',
  hideSmallBalances: false,
  requireBiometric: true,
  autoLock: 15,
  notifications: {
    transactionAlerts: true,
    priceAlerts: true,
    securityAlerts: true,
    pushNotifications: true,
  },
});
