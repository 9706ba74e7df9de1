// In a browser an update is only a signed manifest, because the code comes from the web server. Otherwise it behaves
// as on a phone: its signature is checked, and once fetched it counts as running from the next start on.
import { endpoints } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { parseJson } from '@/utils/json/parseJson';
import type { UpdateService } from './types';

interface Manifest {
  id: string;
  createdAt: string;
}

/** The public key of the devnet's signatures. Phones use the certificate in the build instead. */
const DEVNET_KEY = 'LVO3ohihiklhy+Fp15469J5npJYJGYjgE4PFRnwTsyA=';
const FETCHED_UPDATE_KEY = 'fetchedUpdate';

const listeners = new Set<() => void>();
let launchState: { manifest?: Manifest } | undefined;
let pending: Manifest | undefined;

/** Read once, before anything is fetched: an update fetched later runs only after a reload. */
const getRunningManifest = () =>
  (launchState ??= { manifest: parseJson<Manifest>(localStorage.getItem(FETCHED_UPDATE_KEY)) })
    .manifest;

async function fetchNewerManifest(): Promise<Manifest | undefined> {
  const url = `${endpoints.devnetUpdates}/manifest`;
  const { ok, status, text } = await fetchText({ url, headers: {}, timeout: 15_000 });
  if (!ok) throw new Error(`The update server answered with status ${status}`);
  if (status === 204) return undefined;

  const { getEd25519 } = await import('@/utils/codecs/ed25519');
  const manifest = parseJson(text, (signed: { manifest: string; signature: string }) =>
    getEd25519().verify(
      Buffer.from(signed.signature, 'base64'),
      Buffer.from(signed.manifest),
      Buffer.from(DEVNET_KEY, 'base64'),
    )
      ? (JSON.parse(signed.manifest) as Manifest)
      : undefined,
  );
  if (!manifest) throw new Error('The signature of the update is not valid');
  return manifest.createdAt > (getRunningManifest()?.createdAt ?? '') ? manifest : undefined;
}

export const updateService: UpdateService = {
  isEnabled: true,
  check: fetchNewerManifest,
  async fetch() {
    const manifest = await fetchNewerManifest();
    if (!manifest) return undefined;
    localStorage.setItem(FETCHED_UPDATE_KEY, JSON.stringify(manifest));
    pending = manifest;
    listeners.forEach((listener) => listener());
    return manifest;
  },
  pendingId: () => pending?.id,
  onChange(listener) {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
  reload: reloadApp,
  running() {
    const manifest = getRunningManifest();
    return manifest && { id: manifest.id, createdAt: new Date(manifest.createdAt) };
  },
};
