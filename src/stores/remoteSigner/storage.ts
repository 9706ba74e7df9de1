import { appStorage } from '@/platform/storage/appStorage';
import type { AppMode } from '@/services/signer/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';
import type { PairedSigner, SignerConfig } from './types';

const keys = {
  mode: '@zun_remote_signer_mode',
  config: '@zun_signer_config',
  pairedSigners: '@zun_paired_signers',
  processedRequests: '@zun_processed_requests',
} as const;

const queued = taskQueue();

export async function readAppMode(): Promise<AppMode> {
  return (await appStorage.getItem(keys.mode)) === 'signer' ? 'signer' : 'wallet';
}

export const writeAppMode = (mode: AppMode) => appStorage.setItem(keys.mode, mode);

export const readSignerConfig = () =>
  readJson(keys.config, (value: SignerConfig | null) => value, null);

export const writeSignerConfig = (config: SignerConfig) =>
  appStorage.setItem(keys.config, JSON.stringify(config));

export const readPairedSigners = () =>
  readJson(
    keys.pairedSigners,
    (entries: [string, PairedSigner][]) => new Map(entries),
    new Map<string, PairedSigner>(),
  );

export const readProcessedRequests = () =>
  readJson(keys.processedRequests, (ids: string[]) => new Set(ids), new Set<string>());

/**
 * Changes what is stored, not what the app has in memory: that may lack entries which could not be read at
 * start. Rejects, and leaves everything as it was, when they still can't be read.
 */
export const changePairedSigners = (change: (signers: Map<string, PairedSigner>) => void) =>
  queued(async () => {
    const signers = new Map(await readPairedSigners());
    change(signers);
    await appStorage.setItem(keys.pairedSigners, JSON.stringify([...signers]));
    return signers;
  });

export const addProcessedRequests = (ids: Iterable<string>) =>
  queued(async () => {
    const all = new Set([...(await readProcessedRequests()), ...ids]);
    await appStorage.setItem(keys.processedRequests, JSON.stringify([...all]));
  });

/** Rejects when the store can't be read. A damaged text can't be saved any more and counts as absent. */
async function readJson<Stored, T>(
  key: string,
  revive: (stored: Stored) => T,
  absent: T,
): Promise<T> {
  const text = await appStorage.getItem(key);
  if (!text) return absent;
  const value = parseJson(text, revive);
  if (value === undefined) console.error(`[RemoteSignerStore] ${key} is damaged`);
  return value ?? absent;
}
