import { endpoints } from '@/platform/environment';
import { DEFAULT_REQUEST_SETTINGS, getJson, ServiceError, type RequestSettings } from './request';

const CACHE_DURATION = 300_000;
const ALGO = 0;
const USDC_ON_ALGORAND = 31566704;
/** The ids are part of the URL, and servers limit its length. */
const IDS_PER_REQUEST = 500;

export class ZunPriceError extends ServiceError {
  override readonly name = 'ZunPriceError';
}

export class AlgorandPriceError extends ServiceError {
  override readonly name = 'AlgorandPriceError';
}

/** Rejects infinity too, which JSON can contain as 1e999. */
export const isPrice = (value: unknown): value is number =>
  typeof value === 'number' && Number.isFinite(value) && value >= 0;

/** The USD price of the Zun network's coin. */
export class ZunPriceService {
  private static instance?: ZunPriceService;
  private cache?: { price: number; timestamp: number };

  constructor(private readonly settings: RequestSettings = DEFAULT_REQUEST_SETTINGS) {}

  static getInstance(): ZunPriceService {
    return (ZunPriceService.instance ??= new ZunPriceService());
  }

  /** The last known price when the request fails, or 0 without any. `onFailure` is called when the request fails. */
  async getZunPrice(onFailure?: () => void): Promise<number> {
    if (this.cache && isFresh(this.cache)) return this.cache.price;
    try {
      this.cache = { price: await this.fetchPrice(), timestamp: Date.now() };
    } catch (error) {
      console.warn('Failed to fetch ZUN price:', error);
      onFailure?.();
    }
    return this.cache?.price ?? 0;
  }

  private async fetchPrice(): Promise<number> {
    const market = (await getJson(
      `${endpoints.zunPrices}/markets?token=ZUN`,
      this.settings,
      { name: 'ZUN price API', Failure: ZunPriceError },
      { failure: 'Failed to fetch ZUN price' },
    )) as { aggregates?: { weightedAveragePrice?: unknown } } | null;
    const price = market?.aggregates?.weightedAveragePrice;
    if (!isPrice(price) || price === 0) {
      throw new ZunPriceError('Invalid response format from ZUN price API');
    }
    return price;
  }
}

/** USD prices of Algorand's coin (asset id 0) and assets. */
export class AlgorandPriceService {
  private static instance?: AlgorandPriceService;
  private cache?: { requestedIds: Set<number>; prices: Map<number, number>; timestamp: number };

  constructor(private readonly settings: RequestSettings = DEFAULT_REQUEST_SETTINGS) {}

  static getInstance(): AlgorandPriceService {
    return (AlgorandPriceService.instance ??= new AlgorandPriceService());
  }

  /** By asset id, without the assets that have no price. The last known prices when the request fails. */
  async getAssetPrices(
    assetIds: readonly number[],
    onFailure?: () => void,
  ): Promise<Map<number, number>> {
    if (!this.isCached(assetIds)) {
      const requestedIds = new Set([ALGO, ...assetIds]);
      try {
        this.cache = {
          requestedIds,
          prices: await this.fetchPrices([...requestedIds]),
          timestamp: Date.now(),
        };
      } catch (error) {
        console.warn('Failed to fetch asset prices:', error);
        onFailure?.();
      }
    }
    const known = this.cache?.prices;
    return new Map(
      assetIds.flatMap((id) => {
        const price = known?.get(id);
        return price === undefined ? [] : [[id, price]];
      }),
    );
  }

  /** Compares the requested ids, as many assets have no price. But ALGO has one: without it, something went wrong. */
  private isCached(assetIds: readonly number[]): boolean {
    const { cache } = this;
    if (!cache?.prices.get(ALGO) || !isFresh(cache)) return false;
    return assetIds.every((id) => cache.requestedIds.has(id));
  }

  private async fetchPrices(assetIds: number[]): Promise<Map<number, number>> {
    const requests = [];
    for (let start = 0; start < assetIds.length; start += IDS_PER_REQUEST) {
      requests.push(this.fetchRows(assetIds.slice(start, start + IDS_PER_REQUEST)));
    }
    const rows = (await Promise.all(requests)).flat();
    const priced = rows.filter((row) => isPrice(row?.price));
    return new Map(priced.map((row) => [row.asset_id, row.price]));
  }

  private async fetchRows(assetIds: number[]): Promise<{ asset_id: number; price: number }[]> {
    const query = new URLSearchParams([
      ['asset_ids', assetIds.join(',')],
      ['network_id', '0'],
      ['denominating_asset_id', String(USDC_ON_ALGORAND)],
    ]);
    const rows = await getJson(
      `${endpoints.algorandPrices}/assets/price?${query}`,
      this.settings,
      { name: 'Algorand price API', Failure: AlgorandPriceError },
      { failure: 'Failed to fetch asset prices' },
    );
    if (!Array.isArray(rows)) {
      throw new AlgorandPriceError('Invalid response format from Vestige Labs API');
    }
    return rows;
  }
}

function isFresh({ timestamp }: { timestamp: number }): boolean {
  return Math.abs(Date.now() - timestamp) < CACHE_DURATION; // absolute, as the clock may have been set back
}
