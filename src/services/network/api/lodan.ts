import { endpoints } from '@/platform/environment';
import type {
  Arc200Approval,
  Arc200TokenMetadata,
  Arc200Transfer,
  LodanAccountAsset,
} from './lodanTypes';
import { createLimiter } from '@/utils/async/limiter';
import { readRows, type RowRules } from './lodanRows';
import { DEFAULT_REQUEST_SETTINGS, getJson, ServiceError, type RequestSettings } from './request';

export class LodanApiError extends ServiceError {
  override readonly name = 'LodanApiError';
}

const LODAN = { name: 'Lodan API', Failure: LodanApiError };

interface Page {
  'next-token'?: string | null;
  'total-count'?: number;
  'current-round'?: number;
}

interface RowCount {
  /** How many rows the response had, including invalid ones, which are left out. */
  rowCount: number;
}

interface Endpoint extends RowRules {
  path: string;
  failure: string;
  log: string;
  /** The field of the response that must hold an array of rows. */
  listField?: string;
  /** The error message when it doesn't. */
  invalidResponse?: string;
}

const ENDPOINTS = {
  assets: {
    path: '/account/assets',
    listField: 'balances',
    amountField: 'balance',
    requiredFields: ['contractId'],
    failure: 'Failed to fetch assets',
    invalidResponse: 'Invalid response format from Lodan API',
    log: 'Lodan API request failed:',
  },
  transfers: {
    path: '/arc200/transfers',
    listField: 'transfers',
    amountField: 'amount',
    requiredFields: ['transactionId', 'sender', 'receiver', 'timestamp', 'contractId'],
    failure: 'Failed to fetch ARC-200 transfers',
    invalidResponse: 'Invalid response format from Lodan API for ARC-200 transfers',
    log: 'Lodan API ARC-200 transfers request failed:',
  },
  tokens: {
    path: '/arc200/tokens',
    listField: 'tokens',
    requiredFields: ['contractId'],
    failure: 'Failed to fetch ARC-200 token metadata',
    invalidResponse: 'Invalid response format from Lodan API tokens endpoint',
    log: 'Lodan API tokens request failed:',
  },
  accountInfo: {
    path: '/account/info',
    failure: 'Failed to fetch account info',
    log: 'Lodan API account info request failed:',
  },
  approvals: {
    path: '/arc200/approvals',
    listField: 'approvals',
    amountField: 'amount',
    requiredFields: ['owner', 'spender', 'contractId'],
    failure: 'Failed to fetch ARC-200 approvals',
    invalidResponse: 'Invalid response format from Lodan API approvals endpoint',
    log: 'Lodan API approvals request failed:',
  },
  balances: {
    path: '/arc200/balances',
    listField: 'balances',
    amountField: 'balance',
    failure: 'Failed to fetch ARC-200 balance',
    invalidResponse: 'Invalid response format from Lodan API balances endpoint',
    log: 'Lodan API balance request failed:',
  },
} satisfies Record<string, Endpoint>;

const MAX_ASSET_PAGES = 10;
/** The ids are part of the URL, and servers limit its length. */
const IDS_PER_REQUEST = 500;
/** Strangers can approve thousands of tokens. All at once, they would block other requests, and time out themselves. */
const limitBalanceRequests = createLimiter(8);

/** The Lodan API indexes the Zun network's holdings, ARC-200 tokens, transfers and allowances. */
export class LodanApiService {
  private static instance?: LodanApiService;

  private config: RequestSettings & { baseUrl: string } = {
    ...DEFAULT_REQUEST_SETTINGS,
    baseUrl: endpoints.lodan,
  };

  static getInstance(): LodanApiService {
    return (LodanApiService.instance ??= new LodanApiService());
  }

  updateConfig(changes: Partial<RequestSettings & { baseUrl: string }>): void {
    this.config = { ...this.config, ...changes };
  }

  getAccountAssets(
    address: string,
    nextToken?: string,
  ): Promise<Page & { balances: LodanAccountAsset[] }> {
    return this.get(ENDPOINTS.assets, { accountId: address, 'next-token': nextToken });
  }

  /** Reads at most ten pages, and calls `onMore` if there are more. */
  async getAllAccountAssets(address: string, onMore?: () => void): Promise<LodanAccountAsset[]> {
    try {
      const assets: LodanAccountAsset[] = [];
      let nextToken: string | undefined;
      for (let page = 1; page <= MAX_ASSET_PAGES; page++) {
        const response = await this.getAccountAssets(address, nextToken);
        assets.push(...response.balances);
        nextToken = response['next-token'] || undefined;
        if (!nextToken) return assets;
      }
      console.warn('Lodan API pagination limit reached, some assets may be missing');
      onMore?.();
      return assets;
    } catch (error) {
      console.error('Failed to fetch all assets from Lodan API:', error);
      throw error;
    }
  }

  async getArc200Transfers(
    address: string,
    contractId?: number,
    offset?: number,
    limit?: number,
  ): Promise<Page & RowCount & { transfers: Arc200Transfer[]; hasMore: boolean }> {
    const response = await this.get<Page & RowCount & { transfers: Arc200Transfer[] }>(
      ENDPOINTS.transfers,
      {
        user: address,
        contractId,
        limit,
        offset,
      },
    );
    return { ...response, hasMore: !!limit && response.rowCount >= limit };
  }

  async getArc200TokensMetadata(
    contractIds: readonly number[],
  ): Promise<Page & { tokens: Arc200TokenMetadata[] }> {
    if (contractIds.length === 0) {
      return { tokens: [], 'next-token': null, 'total-count': 0, 'current-round': 0 };
    }
    const contractId = contractIds.slice(0, IDS_PER_REQUEST).join(',');
    const page = await this.get<Page & { tokens: Arc200TokenMetadata[] }>(ENDPOINTS.tokens, {
      contractId,
    });
    const rest = await this.getArc200TokensMetadata(contractIds.slice(IDS_PER_REQUEST));
    return { ...page, tokens: [...page.tokens, ...rest.tokens] };
  }

  getAccountInfo(address: string): Promise<{ account?: { created_round?: number } }> {
    return this.get(ENDPOINTS.accountInfo, { accountId: address });
  }

  /** The allowances that let the address spend other accounts' tokens. */
  getArc200ApprovalsForSpender(address: string): Promise<Page & { approvals: Arc200Approval[] }> {
    return this.get(ENDPOINTS.approvals, { spender: address });
  }

  /** Base units as decimal text. */
  async getArc200Balance(contractId: number, address: string): Promise<string> {
    const { balances } = await this.get<{
      balances: { accountId: string; contractId: number; balance: string }[];
    }>(ENDPOINTS.balances, { contractId, accountId: address });
    const row = balances.find(
      (balance) => balance.accountId === address && balance.contractId === contractId,
    );
    return row?.balance ?? '0';
  }

  /** Balances by "<contract id>_<owner>". A balance that can't be read is "0". */
  async batchGetArc200Balances(
    pairs: readonly { contractId: number; owner: string }[],
  ): Promise<Map<string, string>> {
    const distinct = new Map(pairs.map((pair) => [`${pair.contractId}_${pair.owner}`, pair]));
    const balances = Array.from(distinct, async ([key, { contractId, owner }]) => {
      const request = limitBalanceRequests(() => this.getArc200Balance(contractId, owner));
      const balance = await request.catch((error) => {
        console.error(`Failed to fetch balance for ${owner} on contract ${contractId}:`, error);
        return '0';
      });
      return [key, balance] as const;
    });
    return new Map(await Promise.all(balances));
  }

  private async get<T>(
    { path, listField, amountField, requiredFields, invalidResponse, ...texts }: Endpoint,
    query: Record<string, string | number | undefined>,
  ): Promise<T> {
    const url = `${this.config.baseUrl}${path}?${encode(query)}`;
    const body = (await getJson(url, this.config, LODAN, texts)) as Record<string, unknown> | null;
    if (!listField) return body as T;
    const rows = body?.[listField];
    if (!Array.isArray(rows)) throw new LodanApiError(invalidResponse ?? texts.failure);
    return {
      ...body,
      [listField]: readRows(rows, { amountField, requiredFields }),
      rowCount: rows.length,
    } as T;
  }
}

function encode(query: Record<string, string | number | undefined>): string {
  const given = Object.entries(query).filter(([, value]) => value !== undefined);
  return new URLSearchParams(given.map(([key, value]) => [key, String(value)])).toString();
}
