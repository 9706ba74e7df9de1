import { readAccount } from './accounts';
import type { Connection } from './connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import type { RekeyInfo } from '@/services/network/types';

const CACHE_DURATION = 10_000;
const RECENT_PAYMENTS = 50;

/** `skipTime` leaves out the search for the time of the rekeying, as signing should not wait for it. */
export function readRekeyInfo(
  connection: Connection,
  address: string,
  skipTime = false,
): Promise<RekeyInfo> {
  return logAndRethrow(
    'Failed to check rekey status:',
    'Failed to check rekey status',
    async () => {
      assertAddress(address);
      const cached = connection.rekeyInfo.get(address);
      if (cached && Math.abs(Date.now() - cached.readAt) < CACHE_DURATION) return cached.info;
      const { authAddress } = await readAccount(connection, address, { holdings: false });
      return rememberRekeyInfo(connection, address, authAddress, skipTime);
    },
  );
}

/** When an address can't be read, the last known info is returned, or the address is missing if there is none. */
export async function readRekeyInfos(
  connection: Connection,
  addresses: string[],
): Promise<Record<string, RekeyInfo>> {
  const infos = await Promise.all(
    addresses.map(async (address) => {
      try {
        return await readRekeyInfo(connection, address);
      } catch (error) {
        console.error(`Failed to check rekey status for ${address}:`, error);
        return connection.rekeyInfo.get(address)?.info;
      }
    }),
  );
  return Object.fromEntries(
    addresses.flatMap((address, i) => (infos[i] ? [[address, infos[i]]] : [])),
  );
}

/** Caches and returns the rekey info that follows from a freshly read account record. */
export async function rememberRekeyInfo(
  connection: Connection,
  address: string,
  authAddress: string | undefined,
  skipTime = false,
): Promise<RekeyInfo> {
  const previous = connection.rekeyInfo.get(address)?.info;
  const entry = { info: toRekeyInfo(authAddress, previous), readAt: Date.now() };
  connection.rekeyInfo.set(address, entry);
  if (!authAddress || entry.info.rekeyedAt || skipTime) return entry.info;

  const info = {
    ...entry.info,
    rekeyedAt: await findRekeyTime(connection, address, authAddress),
  };
  // Not if there is a newer entry: the account may have been rekeyed again meanwhile
  if (connection.rekeyInfo.get(address) === entry)
    connection.rekeyInfo.set(address, { ...entry, info });
  return info;
}

function toRekeyInfo(authAddress: string | undefined, previous: RekeyInfo | undefined): RekeyInfo {
  if (!authAddress) return { isRekeyed: false };
  const rekeyedAt = previous?.authAddress === authAddress ? previous.rekeyedAt : undefined;
  return { isRekeyed: true, authAddress, rekeyedAt };
}

async function findRekeyTime(
  { indexer }: Connection,
  address: string,
  authAddress: string,
): Promise<number | undefined> {
  try {
    const { transactions } = await indexer
      .lookupAccountTransactions(address)
      .txType('pay')
      .limit(RECENT_PAYMENTS)
      .do();
    const rekeying = transactions.find((row) => row.rekeyTo?.toString() === authAddress);
    return rekeying?.roundTime ? rekeying.roundTime * 1000 : undefined;
  } catch (error) {
    console.error('Failed to fetch rekey timestamp:', error);
    return undefined;
  }
}
