import type { NetworkConfig } from '@/services/network/networks';
import { getWithRetry } from '@/services/network/api/request';

/** An account in an indexer's response, where empty fields may be missing. */
export interface IndexerAccount {
  address?: string;
  amount?: number | bigint;
  'min-balance'?: number | bigint;
  'total-assets-opted-in'?: number;
}

interface Page {
  accounts?: IndexerAccount[];
  'next-token'?: string;
}

const PAGE_SIZE = 100;
const requestOptions = { timeout: 30_000, retryAttempts: 1, retryDelay: 0 };

/** All accounts that the address signs for, page by page. */
export async function* pagesOfAuthAccounts(
  { indexerUrl, token }: NetworkConfig,
  authAddress: string,
): AsyncGenerator<IndexerAccount[]> {
  let next: string | undefined;
  do {
    const query = new URLSearchParams({
      'auth-addr': authAddress,
      limit: String(PAGE_SIZE),
      exclude: 'all', // the whole page would be refused if one account had more than 1000 assets
    });
    if (next) query.set('next', next);
    const response = await getWithRetry(`${indexerUrl}/v2/accounts?${query}`, {
      ...requestOptions,
      headers: { 'X-API-Key': token },
    });
    if (!response.ok) throw new Error(explainStatus(response.status, response.statusText));
    const page = response.json() as Page;
    yield Array.isArray(page.accounts) ? page.accounts : [];
    next = page['next-token'];
  } while (next);
}

function explainStatus(status: number, text: string): string {
  if (status === 429) return 'Rate limit exceeded. Please try again in a moment.';
  if (status >= 500) return 'Network service temporarily unavailable. Please try again.';
  if (status === 404) return 'Indexer endpoint not found.';
  return `Network error ${status}: ${text}`;
}
