import { choice, flag, number, record, setting } from '@/platform/storage/setting';
import { checkedFriends } from '@/services/friends/checkedFriends';
import { FRIENDS_KEY, readFriends } from '@/services/friends/storedFriends';
import { AccountSecureStorage } from '@/services/keyStore/AccountSecureStorage';
import {
  DEFAULT_PIN_TIMEOUT,
  MAX_PIN_TIMEOUT,
  readBiometricFlag,
  readPinTimeout,
} from '@/services/keyStore/records/authSettings';
import type { PinTimeout } from '@/services/keyStore/records/records';
import { runExclusive } from '@/services/keyStore/storeQueue';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { parsePairedSigners, parseSignerConfig } from '@/services/signer/restoredSigners';
import type { PairedSigner } from '@/services/signer/types';
import { storedTheme } from '@/theme/settings/storedTheme';
import { asObject, asNumber } from '@/utils/json/untrustedJson';
import { withRestoredMode } from './appMode';

export interface ExperimentalFlags {
  swapEnabled: boolean;
  messagingEnabled: boolean;
}

const checkedTimeout = (value: unknown): PinTimeout | undefined =>
  value === 'never' ? value : asNumber(value, 1, MAX_PIN_TIMEOUT);

/**
 * All user settings except the number format, which is stored with the wallet, and everything else that a backup
 * contains beside the accounts. Each entry has the storage key, the valid values, and what a backup and a reset do with
 * it. Backup, restore and reset use this list.
 */
export const settings = {
  ...storedTheme,
  network: setting('zun_selected_network', choice(...AVAILABLE_NETWORKS), {
    backupPath: 'settings.network',
  }),

  sortBy: setting('@wallet-asset-sort-by', choice('name', 'balance', 'value'), {
    backupPath: 'settings.assetFilters.sortBy',
    backupDefault: 'value',
  }),
  sortOrder: setting('@wallet-asset-sort-order', choice('asc', 'desc'), {
    backupPath: 'settings.assetFilters.sortOrder',
    backupDefault: 'desc',
  }),
  balanceThreshold: setting('@wallet-asset-filter-balance-threshold', number(), {
    backupPath: 'settings.assetFilters.balanceThreshold',
    backupDefault: 0,
  }),
  valueThreshold: setting('@wallet-asset-filter-value-threshold', number(), {
    backupPath: 'settings.assetFilters.valueThreshold',
    backupDefault: 0,
  }),
  nativeTokensFirst: setting('@wallet-asset-native-tokens-first', flag, {
    backupPath: 'settings.assetFilters.nativeTokensFirst',
    backupDefault: true,
  }),

  appMode: withRestoredMode(
    setting('@zun_remote_signer_mode', choice('wallet', 'signer'), {
      backupPath: 'settings.remoteSigner.appMode',
      backupDefault: 'wallet',
    }),
  ),
  signerConfig: setting('@zun_signer_config', record(parseSignerConfig), {
    backupPath: 'settings.remoteSigner.signerConfig',
  }),
  pairedSigners: setting(
    '@zun_paired_signers',
    record(
      parsePairedSigners,
      (pairs: [string, PairedSigner][]) => pairs.map(([, signer]) => signer),
      (signers) => signers.map((signer) => [signer.deviceId, signer]),
    ),
    { backupPath: 'settings.remoteSigner.pairedSigners', backupDefault: [], deletedOnReset: true },
  ),

  friends: {
    ...setting(FRIENDS_KEY, record(checkedFriends), {
      backupPath: 'friends',
      deletedOnReset: true,
    }),
    load: readFriends,
  },
  experimental: setting(
    'experimental-features',
    record(
      experimentalFlags,
      (stored: { state?: unknown; version?: number }) =>
        experimentalFlags(stored.version ? undefined : (stored.state ?? stored)),
      (state) => ({ state, version: 0 }),
    ),
    { backupPath: 'experimental', backupDefault: experimentalFlags(undefined) },
  ),

  slippage: setting('@zun_wallet_slippage_tolerance', number(Number.MIN_VALUE, 50)),
  networkFilter: setting('@wallet-asset-network-filter', choice('all', 'zun', 'algorand')),
  customPinTimeout: setting('zun_custom_pin_timeout', number()),
  pinTimeoutCopy: setting<PinTimeout>('zun_pin_timeout_minutes', {
    read: (text) => checkedTimeout(text === 'never' ? text : Number.parseInt(text, 10)),
    write: String,
    check: checkedTimeout,
  }),
};

/** Settings that protect the keys and are stored with them. A restore changes them only if it replaces all keys. */
export const lockSettings = {
  pinTimeout: {
    backupPath: 'settings.security.pinTimeout',
    backupDefault: DEFAULT_PIN_TIMEOUT as PinTimeout,
    check: checkedTimeout,
    load: () => runExclusive(readPinTimeout),
    async save(timeout: PinTimeout) {
      await settings.pinTimeoutCopy.save(timeout);
      await AccountSecureStorage.setPinTimeout(timeout); // the one that the lock uses
    },
  },
  biometricEnabled: {
    backupPath: 'settings.security.biometricEnabled',
    backupDefault: false,
    check: flag.check,
    load: () => runExclusive(readBiometricFlag),
    save: (isEnabled: boolean) => AccountSecureStorage.setBiometricEnabled(isEnabled),
  },
};

function experimentalFlags(value: unknown): ExperimentalFlags {
  const { swapEnabled, messagingEnabled } = asObject(value);
  return { swapEnabled: swapEnabled === true, messagingEnabled: messagingEnabled === true };
}
