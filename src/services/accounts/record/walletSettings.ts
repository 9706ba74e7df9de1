import type { WalletSettings } from '@/services/model/types';

/** Returns a new object each time. */
export function getDefaultWalletSettings(): WalletSettings {
  return {
    theme: 'system',
    currency: 'USD',
    numberLocale: null,
    hideSmallBalances: false,
    requireBiometric: true,
    autoLock: 15,
    notifications: {
      transactionAlerts: true,
      priceAlerts: true,
      securityAlerts: true,
      pushNotifications: true,
    },
  };
}
