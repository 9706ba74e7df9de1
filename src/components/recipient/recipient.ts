import { isLikelyIlumoName } from '@/services/network/names/addressDisplay';
import { IlumoService } from '@/services/network/names/ilumo';
import { eachOnce } from '@/services/network/names/nameRows';
import { getNetworkDisplayName, NetworkId } from '@/services/network/networks';
import type { NameSearchResult } from '@/services/network/types';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { looksLikeAddress } from '@/utils/tidyText';

const MAX_SUGGESTIONS = 5;
const LONGEST_CHECK = 5_000;

/** The recipient field. An address that came with the text is gone with the first change of it. */
export interface RecipientField {
  text: string;
  known?: {
    address: string;
    /** The name service said that this name is the address's. */
    name?: string;
    /** What the wallet calls its own account. */
    label?: string;
    /** What somebody else calls the address. Anybody can write anything there. */
    claim?: string;
    /** The claim is a name, with or without its ending. */
    isName?: boolean;
  };
}

export interface Resolution {
  address?: string;
  name?: string;
  error?: string;
  /** What to do about the error, where that isn't plain. */
  hint?: string;
  /** The same question may be answered later. */
  canRetry?: boolean;
}

/** Who a text that is no address means on a network. Never fails. */
export async function resolveName(text: string, networkId: NetworkId): Promise<Resolution> {
  if (!isLikelyIlumoName(text, networkId)) {
    const hint = `${getNetworkDisplayName(networkId)} has no names`;
    return { error: 'Invalid address', hint: isNameClaim(text) ? hint : undefined };
  }
  const ilumo = IlumoService.getInstance();
  try {
    const found = await ilumo.whileEnabled(() => ilumo.findAddress(text));
    return found ? { address: found.address, name: found.name } : { error: 'Name not found' };
  } catch (error) {
    console.error('Failed to resolve recipient:', error);
    return { error: 'Failed to resolve', canRetry: true };
  }
}

/**
 * Who has the name that an address came with, whatever the payment's network. Nothing while nobody can tell,
 * for which no payment waits long.
 */
export const findOwner = async (name: string): Promise<Resolution> =>
  (await withTimeLimit(resolveName(name, NetworkId.ZUN_MAINNET), LONGEST_CHECK)) ?? {};

/** "bob.zun" says whose an address is, and only the name service knows if that is so. */
export const isNameClaim = (text: string): boolean =>
  text.includes('.') && IlumoService.isValidNameFormat(text);

export function pickedRecipient(address: string, label = '', isFriend = false): RecipientField {
  // An account may have come with the name that a backup or a code gave it, and a friend too
  if (!label || looksLikeAddress(label)) return { text: address, known: { address } };
  const isName = isFriend || isNameClaim(label);
  return { text: address, known: { address, ...(isName ? { claim: label, isName } : { label }) } };
}

/** What to look for while a name is being typed, or nothing. */
export function nameQuery(typed: string): string | undefined {
  const query = typed.toLowerCase();
  return /^[a-z0-9-_.]{2,}$/.test(query) ? query : undefined;
}

/** Each account once, under the first of its names. */
export async function suggestNames(query: string): Promise<NameSearchResult[]> {
  const found = await IlumoService.getInstance().searchNames(query);
  return eachOnce(found, 'address').slice(0, MAX_SUGGESTIONS);
}
