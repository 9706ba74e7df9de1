import { countReconnections } from '@/platform/http/reconnections';
import { isValidAddress } from '@/utils/codecs/address';
import { IlumoApiError, reportNameFailure, requestNameRows } from './ilumoApi';
import {
  uniqueBy,
  findMatchingRow,
  type NameRow,
  normalizeName,
  toNameInfo,
  toSearchResult,
} from './nameRows';
import { NetworkId } from '@/services/network/networks';
import type { NameInfo, NameSearchResult } from '@/services/network/types';
import { looksLikeSecret } from '@/utils/looksLikeSecret';

interface Lookup {
  result: Promise<NameInfo | null>;
  /** False when the request failed, so that a result of null doesn't mean that there is no name. */
  isAnswered?: Promise<boolean>;
  startedAt: number;
  /** Set when the request failed. It is repeated once the network is back. */
  reconnections?: number;
}

/** Addresses that are looked up with one request. */
interface Batch {
  addresses: string[];
  rows: Promise<NameRow[]>;
  isAnswered: Promise<boolean>;
}

const CACHE_DURATION = 300_000;
/** The addresses are part of the URL, and servers limit its length. */
const MAX_ADDRESSES_PER_REQUEST = 50;
const MIN_QUERY_LENGTH = 2;
const MIN_NAME_LENGTH = 3;

/** Looks up the names of addresses and the addresses of names. */
export class IlumoService {
  private static instance?: IlumoService;

  private isEnabled = true;
  private temporaryUsers = 0;
  private readonly namesByAddress = new Map<string, Lookup>();
  private readonly addressesByName = new Map<string, Lookup>();
  private batch?: Batch;

  static getInstance(): IlumoService {
    return (IlumoService.instance ??= new IlumoService());
  }

  static isValidNameFormat(text: string): boolean {
    const name = normalizeName(text);
    return name.length >= MIN_NAME_LENGTH && /^[a-z0-9_-]+(\.[a-z]+)?$/.test(name);
  }

  setEnabled(on: boolean): void {
    this.isEnabled = on;
    console.log(`Ilumo service ${on ? 'enabled' : 'disabled'}`);
  }

  isServiceEnabled(): boolean {
    return this.isEnabled;
  }

  /** Enables names only on the Zun network. Call it only when the active network changes. */
  configureForNetwork(networkId: NetworkId): void {
    this.setEnabled(networkId === NetworkId.ZUN_MAINNET);
  }

  /** Runs a lookup that must work on every active network. Calls may overlap, unlike pairs of `setEnabled`. */
  async withServiceEnabled<T>(lookUp: () => Promise<T>): Promise<T> {
    this.temporaryUsers += 1;
    try {
      return await lookUp();
    } finally {
      this.temporaryUsers -= 1;
    }
  }

  /** Only for display. To resolve the recipient of a payment use `findAddress`. */
  async getName(address: string): Promise<NameInfo | null> {
    return (await this.getNames([address])).get(address) ?? null;
  }

  /** Null when the address has no name. Rejects when the request fails, and a failed request is not cached. */
  async findName(address: string): Promise<NameInfo | null> {
    const cached = this.namesByAddress.get(address);
    if (!isFresh(cached) || (await cached.isAnswered) === false) this.lookUpNames([address]);
    const { result, isAnswered } = this.namesByAddress.get(address)!;
    const name = await result;
    if (!name && (await isAnswered) === false) throw new IlumoApiError('Failed to resolve names');
    return name;
  }

  async getNames(addresses: readonly string[]): Promise<Map<string, NameInfo | null>> {
    if (!this.canLookUp) return new Map(addresses.map((address) => [address, null]));

    const unknown = [...new Set(addresses)].filter(
      (address) => !isFresh(this.namesByAddress.get(address)) && isValidAddress(address),
    );
    if (unknown.length > 0) this.lookUpNames(unknown);
    return new Map(
      await Promise.all(
        addresses.map(async (address): Promise<[string, NameInfo | null]> => {
          const name = await this.namesByAddress.get(address)?.result;
          return [address, name ?? null];
        }),
      ),
    );
  }

  /** Also null when the request fails. */
  async getAddress(name: string): Promise<NameInfo | null> {
    try {
      return await this.findAddress(name);
    } catch (error) {
      reportNameFailure('Failed to resolve Ilumo address:', error);
      return null;
    }
  }

  /**
   * Null when nobody has the name. Rejects when the request fails. Cached results are used up to `maxAge` milliseconds.
   */
  async findAddress(name: string, maxAge = CACHE_DURATION): Promise<NameInfo | null> {
    const key = normalizeName(name);
    if (!key || looksLikeSecret(key) || !this.canLookUp) return null;

    const cached = this.addressesByName.get(key);
    if (isFresh(cached, maxAge)) return cached.result;
    const result = this.fetchAddress(key);
    this.addressesByName.set(key, { result, startedAt: Date.now() });
    result.catch(() => this.addressesByName.delete(key));
    return result;
  }

  /** Also empty when the request fails. */
  async searchNames(query: string): Promise<NameSearchResult[]> {
    try {
      return await this.findNames(query);
    } catch (error) {
      reportNameFailure('Failed to search Ilumo names:', error);
      return [];
    }
  }

  /** Without duplicates. Rejects when the request fails. */
  async findNames(query: string): Promise<NameSearchResult[]> {
    const pattern = query?.trim() ?? '';
    if (pattern.length < MIN_QUERY_LENGTH || looksLikeSecret(pattern)) return [];
    const rows = await requestNameRows(
      `/api/search?pattern=${encodeURIComponent(pattern)}`,
      'Failed to search names',
      { allowNotFound: false },
    );
    const isPayable = (row: NameSearchResult) => row.name && isValidAddress(row.address);
    return uniqueBy(rows.map(toSearchResult).filter(isPayable), 'name');
  }

  async getAvatarUrl(address: string, full = false): Promise<string | null> {
    const avatar = (await this.getName(address))?.avatar;
    if (!avatar) return null;
    if (!full || avatar.includes('avatar=full')) return avatar;
    const url = new URL(avatar);
    url.searchParams.set('avatar', 'full');
    return url.href;
  }

  private get canLookUp(): boolean {
    return this.isEnabled || this.temporaryUsers > 0;
  }

  /** When the request fails, an address keeps its previous name. */
  private lookUpNames(addresses: string[]): void {
    for (const address of addresses) {
      const { rows, isAnswered } = this.addToBatch(address);
      const previous = this.namesByAddress.get(address)?.result ?? null;
      const result = rows.then(
        (found) => {
          const row = found.find((candidate) => candidate.address === address);
          return row ? toNameInfo(row) : null;
        },
        () => {
          lookup.reconnections = countReconnections();
          return previous;
        },
      );
      const lookup: Lookup = { result, isAnswered, startedAt: Date.now() };
      this.namesByAddress.set(address, lookup);
    }
  }

  /** Combines lookups that start at the same moment into one request. */
  private addToBatch(address: string): Batch {
    if (!this.batch || this.batch.addresses.length >= MAX_ADDRESSES_PER_REQUEST) {
      const addresses: string[] = [];
      const rows = Promise.resolve().then(() => {
        if (this.batch?.addresses === addresses) this.batch = undefined;
        return requestNameRows(`/api/name/${addresses.join(',')}`, 'Failed to resolve names', {
          allowNotFound: true,
        });
      });
      const isAnswered = rows.then(
        () => true,
        (error) => {
          reportNameFailure('Failed to resolve Ilumo names:', error);
          return false;
        },
      );
      this.batch = { addresses, rows, isAnswered };
    }
    this.batch.addresses.push(address);
    return this.batch;
  }

  private async fetchAddress(name: string): Promise<NameInfo | null> {
    const rows = await requestNameRows(
      `/api/address/${encodeURIComponent(name)}`,
      'Failed to resolve address',
      { allowNotFound: true },
    );
    const row = findMatchingRow(rows, name);
    if (!row) return null;
    const info = toNameInfo(row);
    if (!info.name) return null;
    if (!info.address) throw new IlumoApiError('Address not found for Ilumo name');
    if (!isValidAddress(info.address)) {
      throw new IlumoApiError('Invalid address returned from Ilumo API');
    }
    this.namesByAddress.set(info.address, { result: Promise.resolve(info), startedAt: Date.now() });
    return info;
  }
}

function isFresh(lookup: Lookup | undefined, maxAge = CACHE_DURATION): lookup is Lookup {
  if (!lookup || Math.abs(Date.now() - lookup.startedAt) > maxAge) return false;
  return lookup.reconnections === undefined || lookup.reconnections === countReconnections();
}
