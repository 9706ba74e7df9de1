import { isLikelyIlumoName } from '@/services/network/names/addressDisplay';
import { IlumoService } from '@/services/network/names/ilumo';
import { uniqueBy } from '@/services/network/names/nameRows';
import {
  getNetworkConfig,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import type { NameSearchResult } from '@/services/network/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { looksLikeAddress } from '@/utils/sanitizeText';

const MAX_SUGGESTIONS = 5;
const LOOKUP_TIMEOUT = 5_000;

/** The recipient field. An address that came with the text is gone with the first change of it. */
export interface RecipientField {
  text: string;
  known?: {
    address: string;
    /**
     * The registered name of a friend or of a suggestion. Names change hands: it counts while the name service says
     * so.
     */
    name?: string;
    /** What the wallet calls its own account. */
    label?: string;
    /** What somebody else calls the address. Anybody can write anything there. */
    unverifiedName?: string;
  };
}

export interface Resolution {
  address?: string;
  name?: string;
  error?: string;
  /** The same question may be answered later. */
  canRetry?: boolean;
}

/** Who a text that is no address means on a network. Never fails. */
export async function resolveName(text: string, networkId: NetworkId): Promise<Resolution> {
  if (isLikelyIlumoName(text, networkId)) return lookUpName(text);
  const hasNoNames = looksLikeName(text) && !getNetworkConfig(networkId).features.ilumo;
  const reason = hasNoNames ? `: ${getNetworkDisplayName(networkId)} has no names` : '';
  return { error: `Invalid address${reason}` };
}

async function lookUpName(name: string, maxAge?: number): Promise<Resolution> {
  const ilumo = IlumoService.getInstance();
  try {
    const found = await ilumo.withServiceEnabled(() => ilumo.findAddress(name, maxAge));
    return found ? { address: found.address, name: found.name } : { error: 'Name not found' };
  } catch (error) {
    console.error('Failed to resolve recipient:', error);
    return { error: 'Failed to resolve', canRetry: true };
  }
}

const timedOut: Resolution = { canRetry: true };

/** Who has the name that an address came with, whatever the payment's network. No payment waits long for the answer. */
export const findOwner = async (name: string, maxAge?: number): Promise<Resolution> =>
  (await withTimeLimit(lookUpName(name, maxAge), LOOKUP_TIMEOUT)) ?? timedOut;

/** For a list: most friends are known by the name that their address gives, which costs few requests. */
export async function isOthersName(name: string, address: string): Promise<{ isOthers: boolean }> {
  const ilumo = IlumoService.getInstance();
  const registered = (await ilumo.withServiceEnabled(() => ilumo.getName(address)))?.name;
  if (registered?.toLowerCase() === name.toLowerCase()) return { isOthers: false };
  const owner = await findOwner(name);
  return { isOthers: !owner.canRetry && owner.address !== address };
}

/** "bob.zun" says whose an address is, in whatever letters, and only the name service knows if that is so. */
export const looksLikeName = (text: string): boolean => /^[^\s.]+\.\p{L}+$/u.test(text);

export function pickedRecipient(address: string, label = '', isFriend = false): RecipientField {
  if (isFriend) return { text: address, known: { address, name: label } };
  // An account may have come with the name that a backup or a code gave it
  if (!label || looksLikeAddress(label)) return { text: address, known: { address } };
  return {
    text: address,
    known: { address, [looksLikeName(label) ? 'unverifiedName' : 'label']: label },
  };
}

/** What to look for while a name is being typed, or nothing. */
export function nameQuery(typed: string): string | undefined {
  const query = typed.toLowerCase();
  return /^[a-z0-9-_.]{2,}$/.test(query) ? query : undefined;
}

/** Each account once, under the first of its names. */
export async function suggestNames(query: string): Promise<NameSearchResult[]> {
  const found = await IlumoService.getInstance().searchNames(query);
  return uniqueBy(found, 'address').slice(0, MAX_SUGGESTIONS);
}
