import { generalStorage } from '@/platform/storage/generalStorage';
import { connectionKeys } from '@/services/walletconnect/connectionKeys';
import { sanitizeMetadata } from '@/services/walletconnect/sessions';
import type { PeerMetadata } from '@/services/walletconnect/types';
import { taskQueue } from '@/utils/async/taskQueue';
import { parseJson } from '@/utils/json/parseJson';

const WC_V1_SESSION_STORAGE_KEY = '@zunwallet:wc_v1_sessions';

export interface WalletConnectV1SessionData {
  /** Whether the user has approved it. */
  connected: boolean;
  /** The dApp may not have received the approval yet. */
  isOnItsWay?: boolean;
  /** Addresses without chain ids. */
  accounts: string[];
  chainId: number;
  bridge: string;
  /** The topic on which the wallet listens. */
  clientId: string;
  clientMeta: PeerMetadata;
  /** The topic on which the dApp listens. */
  peerId: string;
  peerMeta: PeerMetadata;
  handshakeId: number;
  /** The topic of the link. It identifies the session. */
  handshakeTopic: string;
}

/** Earlier versions of the app stored the key in the record. */
type StoredRecord = WalletConnectV1SessionData & { updatedAt?: number; key?: string };

const recordName = (topic: string) => `${WC_V1_SESSION_STORAGE_KEY}:${topic}` as const;
const keyName = (topic: string) => `zun_wc_v1_session_key_${topic}`;

const runExclusive = taskQueue();

/** If the storage fails, the session continues in memory. */
const tryStorage = <T>(what: string, work: () => Promise<T>) =>
  runExclusive(work).catch((error) => void console.error(`WC v1 Client: Failed to ${what}`, error));

/** Replaces the stored session, as there is at most one. */
export const storeSession = (session: WalletConnectV1SessionData, key: string) =>
  tryStorage('store session', () => write(session, key));

export const clearSession = (topic: string) => tryStorage('clear session', () => remove(topic));

/** The approved session that was stored last, with its key. */
export const loadSession = () =>
  tryStorage('load session', async () => {
    const entries = await generalStorage.multiGet((await storedTopics()).map(recordName));
    const [latest] = entries
      .flatMap(([, text]) => parseJson<StoredRecord>(text) ?? [])
      .filter(({ connected, accounts }) => connected === true && Array.isArray(accounts))
      .sort((a, b) => (b.updatedAt ?? 0) - (a.updatedAt ?? 0));
    if (!latest) return undefined;
    const { key: keyInRecord, updatedAt: _, ...record } = latest;
    const session = { ...record, peerMeta: sanitizeMetadata(record.peerMeta) };
    const key = (await connectionKeys.get(keyName(session.handshakeTopic))) ?? keyInRecord;
    if (!key) return undefined;
    await write(session, key).catch((error) => {
      console.error('WC v1 Client: Failed to store session', error);
    });
    return { session, key };
  });

async function write(session: WalletConnectV1SessionData, key: string): Promise<void> {
  const topic = session.handshakeTopic;
  await connectionKeys.set(keyName(topic), key);
  await generalStorage.setItem(
    recordName(topic),
    JSON.stringify({ ...session, updatedAt: Date.now() }),
  );
  for (const other of await storedTopics()) if (other !== topic) await remove(other);
}

async function remove(topic: string): Promise<void> {
  await generalStorage.removeItem(recordName(topic));
  await connectionKeys.delete(keyName(topic));
}

async function storedTopics(): Promise<string[]> {
  const prefix = recordName('');
  const names = await generalStorage.getAllKeys();
  return names.filter((name) => name.startsWith(prefix)).map((name) => name.slice(prefix.length));
}
