import type { Connection } from './connection';
import { SHORT_TIMEOUT } from './httpClient';
import { requestRawJson } from './sdk';
import { parseBaseUnits } from '@/utils/numbers/parseBaseUnits';

/** The fields of the node's account record that the wallet uses. */
export interface NodeAccount {
  amount: bigint;
  minBalance: bigint;
  /** The address whose key signs for a rekeyed account. */
  authAddress?: string;
  /** The last round that the node knew. */
  round: number;
  holdings: { assetId: number; amount: bigint }[];
}

interface AccountJson {
  amount: number | bigint;
  'min-balance': number | bigint;
  'auth-addr'?: string;
  round: number;
  assets?: { 'asset-id': number; amount: number | bigint }[];
}

export async function readAccount(
  { algod }: Connection,
  address: string,
  { holdings = true } = {},
): Promise<NodeAccount> {
  const request = algod.accountInformation(address);
  const account = await (holdings
    ? requestRawJson<AccountJson>(request)
    : requestRawJson<AccountJson>(request.exclude('all'), { timeout: SHORT_TIMEOUT }));
  return {
    amount: parseBaseUnits(account.amount),
    minBalance: parseBaseUnits(account['min-balance']),
    authAddress: account['auth-addr'],
    round: account.round,
    holdings: (account.assets ?? []).map((holding) => ({
      assetId: holding['asset-id'],
      amount: parseBaseUnits(holding.amount),
    })),
  };
}
