import { readAccount } from './accounts';
import type { Connection } from './connection';
import { assertAddress, logAndRethrow } from '@/services/network/api/failures';
import type { RekeyInfo } from '@/services/network/types';

const LIFETIME = 10_000;
const RECENT_PAYMENTS = 50;

/** `skipTime` leaves out the search for the time of the rekeying, which signing can't wait for. */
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
      const known = connection.rekeyInfo.get(address);
      if (known && Math.abs(Date.now() - known.readAt) < LIFETIME) return known.info;
      const { authAddress } = await readAccount(connection, address, { holdings: false });
      return rememberRekeyInfo(connection, address, authAddress, skipTime);
    },
  );
}

/** An address whose state can't be read keeps what was last known of it; without that it is left out. */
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

/** Turns the auth address of an account record that was just read into the account's rekey state. */
export async function rememberRekeyInfo(
  connection: Connection,
  address: string,
  authAddress: string | undefined,
  skipTime = false,
): Promise<RekeyInfo> {
  const known = connection.rekeyInfo.get(address)?.info;
  const entry = { info: describeRekey(authAddress, known), readAt: Date.now() };
  connection.rekeyInfo.set(address, entry);
  if (!authAddress || entry.info.rekeyedAt || skipTime) return entry.info;

  const info = {
    ...entry.info,
    rekeyedAt: await findRekeyTime(connection, address, authAddress),
  };
  // Meanwhile the account may have been rekeyed again, and what is older must not come back
  if (connection.rekeyInfo.get(address) === entry)
    connection.rekeyInfo.set(address, { ...entry, info });
  return info;
}

function describeRekey(authAddress: string | undefined, known: RekeyInfo | undefined): RekeyInfo {
  if (!authAddress) return { isRekeyed: false };
  const rekeyedAt = known?.authAddress === authAddress ? known.rekeyedAt : undefined;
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
