// A browser gets its code from the web server, so here an update is only its signed manifest. It takes the
// way that one takes on a phone: checked, kept when it is fetched, and in force from the next start on.
import { endpoints } from '@/platform/environment';
import { fetchText } from '@/platform/http/fetchText';
import { reloadApp } from '@/platform/runtime/reloadApp';
import { parseJson } from '@/utils/json/parseJson';
import type { UpdateService } from './types';

interface Manifest {
  id: string;
  createdAt: string;
}

/** Stands for the certificate in a phone's build: the public half of the key that the devnet signs with. */
const DEVNET_KEY = 'LVO3ohihiklhy+Fp15469J5npJYJGYjgE4PFRnwTsyA=';
const FETCHED = 'fetchedUpdate';

const listeners = new Set<() => void>();
let launch: { manifest?: Manifest } | undefined;
let pending: Manifest | undefined;

/** Read before anything is fetched, and never again: that is what a start does. */
const launched = () =>
  (launch ??= { manifest: parseJson<Manifest>(localStorage.getItem(FETCHED)) }).manifest;

async function newest(): Promise<Manifest | undefined> {
  const url = `${endpoints.devnetUpdates}/manifest`;
  const { ok, status, text } = await fetchText({ url, headers: {}, timeout: 15_000 });
  if (!ok) throw new Error(`The update server answered with status ${status}`);
  if (status === 204) return undefined;

  const { curve } = await import('@/utils/codecs/ed25519');
  const manifest = parseJson(text, (signed: { manifest: string; signature: string }) =>
    curve().verify(
      Buffer.from(signed.signature, 'base64'),
      Buffer.from(signed.manifest),
      Buffer.from(DEVNET_KEY, 'base64'),
    )
      ? (JSON.parse(signed.manifest) as Manifest)
      : undefined,
  );
  if (!manifest) throw new Error('The signature of the update is not valid');
  return manifest.createdAt > (launched()?.createdAt ?? '') ? manifest : undefined;
}

export const updateService: UpdateService = {
  isEnabled: true,
  check: newest,
  async fetch() {
    const manifest = await newest();
    if (!manifest) return undefined;
    localStorage.setItem(FETCHED, JSON.stringify(manifest));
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
    const manifest = launched();
    return manifest && { id: manifest.id, createdAt: new Date(manifest.createdAt) };
  },
};
