/*
 * Turns the untyped settings sections of a backup into values that can be stored. Fields are
 * checked one by one, so a bad one becomes undefined or a default while the rest is still
 * restored. readPreferences covers theme, network, lock timeout, asset filters and experimental
 * flags, and readSignerSettings the app mode and the remote signer; both return StoredValues, in
 * which undefined means removal. Nothing is written here: the caller has to store the result.
 */
import { bytesToHex } from '@noble/hashes/utils.js';

import { crypto } from '@/platform/adapters';
import type {
  BackupPairedSigner,
  BackupPayload,
  BackupSettings,
} from '@/services/backup/format/payload';
import type { StoredName } from '@/services/backup/format/storedKeys';
import type { Friend } from '@/services/friends/friend';
import { DEFAULT_PIN_TIMEOUT } from '@/services/keyStore/records/authSettings';
import type { PinTimeout } from '@/services/keyStore/records/records';
import { AVAILABLE_NETWORKS, type NetworkId } from '@/services/network/networks';
import type { AppMode } from '@/services/signer/types';
import type { NftThemeRecord } from '@/theme/settings/themeStorage';
import { isValidAddress } from '@/utils/codecs/address';
import { outsideName } from '@/utils/tidyText';
import { indexOf, isObject, listOf, membersOf, numberOf, oneOf, textOf } from './members';

/** Values as their owners store them. One that is absent is removed, so that its default holds. */
export interface StoredValues extends Partial<Record<StoredName, unknown>> {
  mode?: 'light' | 'dark' | 'system';
  nftTheme?: NftThemeRecord;
  nftEnabled?: boolean;
  paletteIndex?: number;
  backgroundEnabled?: boolean;
  overlayIntensity?: number;
  network?: NetworkId;
  pinTimeout?: PinTimeout;
  sortBy?: 'name' | 'balance' | 'value';
  sortOrder?: 'asc' | 'desc';
  balanceThreshold?: number;
  valueThreshold?: number;
  nativeTokensFirst?: boolean;
  /**
   * The flags are wrapped in `state` beside a fixed version, unlike the plain values around them.
   */
  experimental?: { state: BackupPayload['experimental']; version: 0 };
  friends?: Friend[];
  appMode?: AppMode;
  signerConfig?: NonNullable<BackupSettings['remoteSigner']['signerConfig']>;
  /**
   * Pairs of id and signer, the form that the Map constructor takes.
   */
  pairedSigners?: [deviceId: string, BackupPairedSigner][];
  /**
   * The type admits no value, so a restore can clear this entry but can't fill it.
   */
  processedRequests?: undefined;
}

/**
 * Returns both fields even if the section is missing. The timeout is 'never' or what numberOf
 * accepts with the limits 1 and 1440, and the default otherwise. Biometrics need an exact true, so
 * the text 'true' leaves them off.
 */
export function readSecurity(section: unknown): BackupSettings['security'] {
  const { pinTimeout, biometricEnabled } = membersOf(section);
  return {
    pinTimeout:
      pinTimeout === 'never' ? pinTimeout : (numberOf(pinTimeout, 1, 1440) ?? DEFAULT_PIN_TIMEOUT),
    biometricEnabled: biometricEnabled === true,
  };
}

/**
 * The network lies directly in the settings, while the other values lie in named sections. Most
 * bad values end up undefined, but pinTimeout falls back to its default and the experimental flags
 * to false, so these two entries are present in the result whatever the backup holds. Of the
 * security section only the timeout is taken over.
 */
export function readPreferences(settings: unknown, experimental: unknown): StoredValues {
  const { network, ...sections } = membersOf(settings);
  const theme = membersOf(sections.theme);
  const filters = membersOf(sections.assetFilters);
  const flags = membersOf(experimental);
  // Keeps a stored false apart from a missing value. With `=== true` both would become false, and
  // a setting whose default is true would be turned off by a backup that doesn't mention it.
  const flagOf = (value: unknown) => oneOf(value, [true, false]);
  return {
    mode: oneOf(theme.mode, ['light', 'dark', 'system']),
    nftTheme: isNftTheme(theme.nftTheme) ? theme.nftTheme : undefined,
    nftEnabled: flagOf(theme.nftThemeEnabled),
    paletteIndex: indexOf(theme.selectedPaletteIndex),
    backgroundEnabled: flagOf(theme.backgroundImageEnabled),
    overlayIntensity: numberOf(theme.overlayIntensity, 0, 1),
    network: oneOf(network, AVAILABLE_NETWORKS),
    pinTimeout: readSecurity(sections.security).pinTimeout,
    sortBy: oneOf(filters.sortBy, ['name', 'balance', 'value']),
    sortOrder: oneOf(filters.sortOrder, ['asc', 'desc']),
    balanceThreshold: numberOf(filters.balanceThreshold),
    valueThreshold: numberOf(filters.valueThreshold),
    nativeTokensFirst: flagOf(filters.nativeTokensFirst),
    experimental: {
      state: {
        swapEnabled: flags.swapEnabled === true,
        messagingEnabled: flags.messagingEnabled === true,
      },
      version: 0,
    },
  };
}

/** The theme repairs colours by itself; names and the picture's address it takes as they are. */
function isNftTheme(record: unknown): record is NftThemeRecord {
  // The default applies to a record without palettes, which is accepted. If there are some, one
  // without a name makes the whole theme invalid. The caller then stores the record as it is,
  // including members that aren't checked here.
  const { nftData, extractedColors, theme, palettes = [] } = membersOf(record);
  const { imageUrl, nftName, tokenId, contractId } = membersOf(nftData);
  return (
    [imageUrl, nftName, tokenId].every((text) => typeof text === 'string') &&
    typeof contractId === 'number' &&
    [extractedColors, theme].every(isObject) &&
    Array.isArray(palettes) &&
    palettes.every((palette) => textOf(membersOf(palette).name))
  );
}

/** A restored signer gets a new identity: the phone that made the backup may still be in use. */
export async function readSignerSettings(section: unknown): Promise<StoredValues> {
  const { appMode, signerConfig, pairedSigners } = membersOf(section);
  // The fallback to an empty list makes flatMap drop an unusable entry, so one broken signer
  // doesn't cost the user the others.
  const signers = listOf(pairedSigners).flatMap((entry) => readPairedSigner(entry) ?? []);
  return {
    appMode: oneOf(appMode, ['wallet', 'signer']),
    signerConfig: isObject(signerConfig)
      ? {
          deviceId: await generateDeviceId(),
          deviceName: outsideName(signerConfig.deviceName) ?? 'Zun Signer',
          requirePinPerTxn: signerConfig.requirePinPerTxn === true,
        }
      : undefined,
    pairedSigners:
      signers.length > 0 ? signers.map((signer) => [signer.deviceId, signer]) : undefined,
  };
}

/**
 * Needs an id, a pairing time and at least one valid address. Of three addresses with one invalid,
 * the signer is kept with the other two.
 */
function readPairedSigner(entry: unknown): BackupPairedSigner | undefined {
  const signer = membersOf(entry);
  const deviceId = textOf(signer.deviceId);
  const pairedAt = numberOf(signer.pairedAt);
  // The cast is for the type checker alone. The entries come straight from the backup and count as
  // addresses after the filter, not before.
  const addresses = (listOf(signer.addresses) as string[]).filter(isValidAddress);
  // The time is compared with undefined, because a plain truth test would also reject 0.
  if (!deviceId || pairedAt === undefined || addresses.length === 0) {
    console.warn('Skipping an incomplete paired signer of the backup');
    return undefined;
  }
  // The name and the last activity may be undefined; neither makes the signer incomplete.
  const deviceName = outsideName(signer.deviceName);
  return { deviceId, deviceName, pairedAt, addresses, lastActivity: numberOf(signer.lastActivity) };
}

/**
 * Eight random bytes give 16 hex digits, of which the first ten are kept, so 40 random bits tell
 * apart two ids made in the same millisecond.
 */
async function generateDeviceId(): Promise<string> {
  const random = bytesToHex(await crypto.getRandomBytes(8)).slice(0, 10);
  return `zun-signer-${Date.now().toString(36)}-${random}`;
}
