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
  answer: Promise<NameInfo | null>;
  /** False when nobody answered: then there may be a name after all. */
  isAnswered?: Promise<boolean>;
  startedAt: number;
}

/** Several addresses in one request. */
interface Batch {
  addresses: string[];
  rows: Promise<NameRow[]>;
  isAnswered: Promise<boolean>;
}

const CACHE_DURATION = 300_000;
/** They stand in the request's own address, which servers take only up to some length. */
const MAX_ADDRESSES_PER_REQUEST = 50;
const MIN_QUERY_LENGTH = 2;
const MIN_NAME_LENGTH = 3;

/** Names of accounts and the accounts behind names. A lookup that fails finds nothing. */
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

  /** For the active network only: a service made for the other one must not switch names off. */
  configureForNetwork(networkId: NetworkId): void {
    this.setEnabled(networkId === NetworkId.ZUN_MAINNET);
  }

  /**
   * Runs lookups that are needed whatever the active network is. Unlike switching the service on and
   * back, this leaves it as it was when several of them overlap.
   */
  async withServiceEnabled<T>(lookUp: () => Promise<T>): Promise<T> {
    this.temporaryUsers += 1;
    try {
      return await lookUp();
    } finally {
      this.temporaryUsers -= 1;
    }
  }

  /** For showing only: where a payment goes is decided by the name that was typed. */
  async getName(address: string): Promise<NameInfo | null> {
    return (await this.getNames([address])).get(address) ?? null;
  }

  /** Null when the address has no name; fails when that can't be told, and asks anew each time until then. */
  async findName(address: string): Promise<NameInfo | null> {
    const known = this.namesByAddress.get(address);
    if (!isFresh(known) || (await known.isAnswered) === false) this.lookUpNames([address]);
    const { answer, isAnswered } = this.namesByAddress.get(address)!;
    const name = await answer;
    if (!name && (await isAnswered) === false) throw new IlumoApiError('Failed to resolve names');
    return name;
  }

  async getNames(addresses: readonly string[]): Promise<Map<string, NameInfo | null>> {
    if (!this.canLookUp) return new Map(addresses.map((address) => [address, null]));

    const unknown = new Set(
      addresses.filter(
        (address) => !isFresh(this.namesByAddress.get(address)) && isValidAddress(address),
      ),
    );
    if (unknown.size > 0) this.lookUpNames([...unknown]);
    return new Map(
      await Promise.all(
        addresses.map(async (address): Promise<[string, NameInfo | null]> => {
          const name = await this.namesByAddress.get(address)?.answer;
          return [address, name ?? null];
        }),
      ),
    );
  }

  /** Null also when the service can't be asked. */
  async getAddress(name: string): Promise<NameInfo | null> {
    try {
      return await this.findAddress(name);
    } catch (error) {
      reportNameFailure('Failed to resolve Ilumo address:', error);
      return null;
    }
  }

  /** Null when nobody has the name; fails when that can't be told. An answer older than `maxAge` doesn't count. */
  async findAddress(name: string, maxAge = CACHE_DURATION): Promise<NameInfo | null> {
    const key = normalizeName(name);
    if (!key || looksLikeSecret(key) || !this.canLookUp) return null;

    const known = this.addressesByName.get(key);
    if (isFresh(known, maxAge)) return known.answer;
    const answer = this.fetchAddress(key);
    this.addressesByName.set(key, { answer, startedAt: Date.now() });
    answer.catch(() => this.addressesByName.delete(key)); // a lost connection does not make the name unknown
    return answer;
  }

  /** Empty also when the service can't be asked. */
  async searchNames(query: string): Promise<NameSearchResult[]> {
    try {
      return await this.findNames(query);
    } catch (error) {
      reportNameFailure('Failed to search Ilumo names:', error);
      return [];
    }
  }

  /** Each name once. Empty when none matches; fails when that can't be told. */
  async findNames(query: string): Promise<NameSearchResult[]> {
    const pattern = query?.trim() ?? '';
    if (pattern.length < MIN_QUERY_LENGTH || looksLikeSecret(pattern)) return [];
    const rows = await requestNameRows(
      `/api/search?pattern=${encodeURIComponent(pattern)}`,
      'Failed to search names',
      { isMissingAllowed: false },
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

  /** An address whose refresh fails keeps the name it had. */
  private lookUpNames(addresses: string[]): void {
    for (const address of addresses) {
      const { rows, isAnswered } = this.addToBatch(address);
      const previous = this.namesByAddress.get(address)?.answer ?? null;
      const answer = rows.then(
        (found) => {
          const row = found.find((candidate) => candidate.address === address);
          return row ? toNameInfo(row) : null;
        },
        () => previous,
      );
      this.namesByAddress.set(address, { answer, isAnswered, startedAt: Date.now() });
    }
  }

  /** The rows of a list ask one by one, but at the same moment: they share a request. */
  private addToBatch(address: string): Batch {
    if (!this.batch || this.batch.addresses.length >= MAX_ADDRESSES_PER_REQUEST) {
      const addresses: string[] = [];
      const rows = Promise.resolve().then(() => {
        if (this.batch?.addresses === addresses) this.batch = undefined;
        return requestNameRows(`/api/name/${addresses.join(',')}`, 'Failed to resolve names', {
          isMissingAllowed: true,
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
      { isMissingAllowed: true },
    );
    const row = findMatchingRow(rows, name);
    if (!row) return null;
    const info = toNameInfo(row);
    if (!info.name) return null;
    if (!info.address) throw new IlumoApiError('Address not found for Ilumo name');
    if (!isValidAddress(info.address)) {
      throw new IlumoApiError('Invalid address returned from Ilumo API');
    }
    this.namesByAddress.set(info.address, { answer: Promise.resolve(info), startedAt: Date.now() });
    return info;
  }
}

function isFresh(lookup: Lookup | undefined, maxAge = CACHE_DURATION): lookup is Lookup {
  return !!lookup && Math.abs(Date.now() - lookup.startedAt) <= maxAge;
}
