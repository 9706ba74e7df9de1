import { appStorage } from '@/platform/storage/appStorage';
import { failingAs } from '@/services/backup/format/BackupError';
import type {
  BackupPairedSigner,
  BackupPayload,
  BackupSettings,
} from '@/services/backup/format/payload';
import { type StoredName, storedKeys } from '@/services/backup/format/storedKeys';
import { readFriends } from '@/services/friends/storedFriends';
import { readBiometricFlag, readPinTimeout } from '@/services/keyStore/records/authSettings';
import { queued } from '@/services/keyStore/storeQueue';
import { DEFAULT_OVERLAY_INTENSITY } from '@/theme/settings/themeStorage';
import { parseJson } from '@/utils/json/parseJson';

// A stored text that makes no sense counts as none, as it does for its owner. A store that can't be read
// fails the backup: the owners' own readers would answer with defaults instead.

export function collectSettings(): Promise<BackupSettings> {
  return failingAs('Failed to collect settings', 'COLLECTION_FAILED', async () => {
    const stored = new Map(await appStorage.multiGet(Object.values(storedKeys)));
    const text = (name: StoredName) => stored.get(storedKeys[name]) || null;
    const number = (name: StoredName, otherwise: number) => {
      const value = Number.parseFloat(text(name) ?? '');
      return Number.isFinite(value) ? value : otherwise;
    };
    return {
      theme: {
        mode: text('mode') ?? 'system',
        nftTheme: parseJson<BackupSettings['theme']['nftTheme']>(text('nftTheme')) ?? null,
        nftThemeEnabled: text('nftEnabled') === 'true',
        selectedPaletteIndex: Math.trunc(number('paletteIndex', 0)),
        backgroundImageEnabled: text('backgroundEnabled') !== 'false',
        overlayIntensity: number('overlayIntensity', DEFAULT_OVERLAY_INTENSITY),
      },
      security: {
        pinTimeout: await queued(readPinTimeout),
        biometricEnabled: await queued(readBiometricFlag),
      },
      network: text('network'),
      assetFilters: {
        sortBy: text('sortBy') ?? 'value',
        sortOrder: text('sortOrder') ?? 'desc',
        balanceThreshold: number('balanceThreshold', 0),
        valueThreshold: number('valueThreshold', 0),
        nativeTokensFirst: text('nativeTokensFirst') !== 'false',
      },
      remoteSigner: {
        appMode: text('appMode') === 'signer' ? 'signer' : 'wallet',
        signerConfig:
          parseJson<BackupSettings['remoteSigner']['signerConfig']>(text('signerConfig')) ?? null,
        pairedSigners: parseJson(text('pairedSigners'), signersOf) ?? [],
      },
    };
  });
}

const signersOf = (pairs: [string, BackupPairedSigner][]): BackupPairedSigner[] =>
  pairs.map(([, { deviceId, deviceName, pairedAt, addresses = [], lastActivity }]) => ({
    deviceId,
    deviceName,
    pairedAt,
    addresses,
    lastActivity,
  }));

export function collectFriends(): Promise<BackupPayload['friends']> {
  return failingAs('Failed to collect friends', 'COLLECTION_FAILED', readFriends);
}

type Flags = BackupPayload['experimental'];

export function collectExperimental(): Promise<Flags> {
  return failingAs('Failed to collect preferences', 'COLLECTION_FAILED', async () => {
    const flags = parseJson(
      await appStorage.getItem(storedKeys.experimental),
      (stored: Partial<Flags> & { state?: Partial<Flags> }) => stored.state ?? stored,
    );
    return {
      swapEnabled: flags?.swapEnabled === true,
      messagingEnabled: flags?.messagingEnabled === true,
    };
  });
}
