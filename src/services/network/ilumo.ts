import { isValidAddress } from '../../utils/address';
import { reportNameFailure, requestNameRows, IlumoApiError, type NameRow } from './ilumoApi';
import { NetworkId } from './networks';
import type { NameInfo } from './types';

export interface NameSearchResult {
  name: string;
  address: string;
  avatar?: string;
}

interface Lookup {
  answer: Promise<NameInfo | null>;
  startedAt: number;
}

const CACHE_DURATION = 300_000;
const MIN_QUERY_LENGTH = 2;
const MIN_NAME_LENGTH = 3;

/** Names of accounts and the accounts behind names. A lookup that fails finds nothing. */
export class IlumoService {
  private static instance?: IlumoService;

  private isEnabled = true;
  private temporaryUsers = 0;
  private readonly namesByAddress = new Map<string, Lookup>();
  private readonly addressesByName = new Map<string, Lookup>();

  static getInstance(): IlumoService {
    return (IlumoService.instance ??= new IlumoService());
  }

  static isValidNameFormat(text: string): boolean {
    const name = normalize(text);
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
  async whileEnabled<T>(lookUp: () => Promise<T>): Promise<T> {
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

  async getNames(addresses: readonly string[]): Promise<Map<string, NameInfo | null>> {
    if (!this.answersLookups) return new Map(addresses.map((address) => [address, null]));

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

  async getAddress(name: string): Promise<NameInfo | null> {
    const key = normalize(name);
    if (!key || !this.answersLookups) return null;

    const known = this.addressesByName.get(key);
    if (isFresh(known)) return known.answer;
    const answer = this.fetchAddress(key).catch((error) => {
      this.addressesByName.delete(key); // a lost connection does not make the name unknown
      reportNameFailure('Failed to resolve Ilumo address:', error);
      return null;
    });
    this.addressesByName.set(key, { answer, startedAt: Date.now() });
    return answer;
  }

  async searchNames(query: string): Promise<NameSearchResult[]> {
    const pattern = query?.trim() ?? '';
    if (pattern.length < MIN_QUERY_LENGTH) return [];
    try {
      const rows = await requestNameRows(
        `/api/search?pattern=${encodeURIComponent(pattern)}`,
        'Failed to search names',
        { isMissingAllowed: false },
      );
      return rows
        .map((row) => ({
          name: textOf(row.name) ?? '',
          address: textOf(row.address) ?? '',
          avatar: textOf(row.metadata?.avatar) ?? textOf(row.avatar),
        }))
        .filter(({ name, address }) => name && isValidAddress(address));
    } catch (error) {
      reportNameFailure('Failed to search Ilumo names:', error);
      return [];
    }
  }

  async getAvatarUrl(address: string, full = false): Promise<string | null> {
    const avatar = (await this.getName(address))?.avatar;
    if (!avatar) return null;
    if (!full || avatar.includes('avatar=full')) return avatar;
    const url = new URL(avatar);
    url.searchParams.set('avatar', 'full');
    return url.href;
  }

  private get answersLookups(): boolean {
    return this.isEnabled || this.temporaryUsers > 0;
  }

  /** One request for all of them; an address whose refresh fails keeps the name it had. */
  private lookUpNames(addresses: string[]): void {
    const request = requestNameRows(`/api/name/${addresses.join(',')}`, 'Failed to resolve names', {
      isMissingAllowed: true,
    });
    request.catch((error) => reportNameFailure('Failed to resolve Ilumo names:', error));
    for (const address of addresses) {
      const previous = this.namesByAddress.get(address)?.answer ?? null;
      const answer = request.then(
        (rows) => {
          const row = rows.find((candidate) => candidate.address === address);
          return row ? toNameInfo(row, address) : null;
        },
        () => previous,
      );
      this.namesByAddress.set(address, { answer, startedAt: Date.now() });
    }
  }

  private async fetchAddress(name: string): Promise<NameInfo | null> {
    const rows = await requestNameRows(
      `/api/address/${encodeURIComponent(name)}`,
      'Failed to resolve address',
      { isMissingAllowed: true },
    );
    const row = findOwnRow(rows, name);
    if (!row) return null;
    const address = textOf(row.address);
    if (!address) throw new IlumoApiError('Address not found for Ilumo name');
    if (!isValidAddress(address)) {
      throw new IlumoApiError('Invalid address returned from Ilumo API');
    }
    const info = toNameInfo(row, address);
    this.namesByAddress.set(address, { answer: Promise.resolve(info), startedAt: Date.now() });
    return info;
  }
}

/**
 * The row of exactly the name asked for, or of that name with its ending ("alice" for "alice.zun"),
 * unless several accounts have such names. Any other row would send money to a stranger.
 */
function findOwnRow(rows: NameRow[], name: string): NameRow | undefined {
  const exact = rows.find((row) => normalize(row.name) === name);
  if (exact || name.includes('.')) return exact;
  const withEnding = rows.filter((row) => normalize(row.name).replace(/\.[a-z]+$/, '') === name);
  const owners = new Set(withEnding.map((row) => row.address));
  return owners.size === 1 ? withEnding[0] : undefined;
}

function toNameInfo(row: NameRow, address: string): NameInfo {
  const { metadata } = row;
  return {
    name: textOf(row.name) ?? '',
    address,
    avatar: textOf(metadata?.avatar),
    bio: textOf(metadata?.bio),
    socialLinks: metadata,
  };
}

function normalize(name: unknown): string {
  return textOf(name)?.trim().toLowerCase() ?? '';
}

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' && value ? value : undefined;
}

function isFresh(lookup: Lookup | undefined): lookup is Lookup {
  return !!lookup && Date.now() - lookup.startedAt <= CACHE_DURATION;
}
