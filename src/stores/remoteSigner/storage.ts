/*
 * Reads and writes what the remote signer keeps in storage, with defaults for absent values.
 * Changes to paired signers and processed requests share one queue, in which each reads, changes
 * and saves before the next begins, so overlapping changes don't lose entries.
 */
import { generalStorage } from '@/platform/storage/generalStorage';
import { settings } from '@/services/preferences/settings';
import type { AppMode, PairedSigner, SignerConfig } from '@/services/signer/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

const PROCESSED_REQUESTS = '@zun_processed_requests';

const runExclusive = taskQueue();

export const readAppMode = async (): Promise<AppMode> =>
  (await settings.appMode.load()) ?? 'wallet';
export const writeAppMode = settings.appMode.save;

export const readSignerConfig = async (): Promise<SignerConfig | null> =>
  (await settings.signerConfig.load()) ?? null;
export const writeSignerConfig = settings.signerConfig.save;

export async function readPairedSigners(): Promise<Map<string, PairedSigner>> {
  const signers = (await settings.pairedSigners.load()) ?? [];
  // If a device id occurs twice in the stored list, the later record wins.
  return new Map(signers.map((signer) => [signer.deviceId, signer]));
}

export const readProcessedRequests = async (): Promise<Set<string>> =>
  parseJson(await generalStorage.getItem(PROCESSED_REQUESTS), (ids: string[]) => new Set(ids)) ??
  new Set();

/**
 * Changes the stored signers, not those in memory, which may be incomplete if they could not be read at start. Rejects
 * without a change if they still can't be read.
 */
export const changePairedSigners = (change: (signers: Map<string, PairedSigner>) => void) =>
  runExclusive(async () => {
    const signers = await readPairedSigners();
    change(signers);
    await settings.pairedSigners.save([...signers.values()]);
    // Returns the Map as it was saved, so a caller can take it over without reading again.
    return signers;
  });

export const addProcessedRequests = (ids: Iterable<string>) =>
  runExclusive(async () => {
    // The Set drops repeats and keeps the order: stored a and b with new b and c give a, b, c.
    const all = new Set([...(await readProcessedRequests()), ...ids]);
    await generalStorage.setItem(PROCESSED_REQUESTS, JSON.stringify([...all]));
  });
