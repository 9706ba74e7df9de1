import { isLikelyIlumoName } from '@/services/network/names/addressDisplay';
import { findNamesake, type NamedPerson, withFriendsAsSaved } from '@/services/friends/people';
import { IlumoService } from '@/services/network/names/ilumo';
import { uniqueBy } from '@/services/network/names/nameRows';
import {
  getNetworkConfig,
  getNetworkDisplayName,
  type NetworkId,
} from '@/services/network/networks';
import { withTimeLimit } from '@/utils/async/withTimeLimit';
import { looksLikeAddress } from '@/utils/sanitizeText';

const MAX_SUGGESTIONS = 5;
const LOOKUP_TIMEOUT = 5_000;

/** The state of the recipient field. `known` is set if the text was not typed, and removed when the user edits it. */
export interface RecipientField {
  text: string;
  known?: {
    address: string;
    /**
     * The registered name of a friend or of a suggestion. As names can be transferred, the name service is asked again
     * whether it belongs to the address.
     */
    name?: string;
    /** The label of an account in the wallet. */
    label?: string;
    /** A name from a link or a QR code, which can be anything. */
    unverifiedName?: string;
    /** The network on which a link or a code asks for the payment. */
    networkId?: NetworkId;
  };
}

export interface Resolution {
  address?: string;
  name?: string;
  /** Set if the name is that of a friend who was saved with this other address. */
  savedAddress?: string;
  error?: string;
  /** The lookup failed and may succeed later. */
  canRetry?: boolean;
}

/** Looks up the recipient for a text that is not an address. Never rejects. */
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
    if (!found) return { error: 'Name not found' };
    const savedAddress = (await findNamesake(found))?.address;
    return { address: found.address, name: found.name, savedAddress };
  } catch (error) {
    console.error('Failed to resolve recipient:', error);
    return { error: 'Failed to resolve', canRetry: true };
  }
}

const timedOut: Resolution = { canRetry: true };

/** Finds the address that a name belongs to, with a timeout. Also used for payments on networks without names. */
export const findOwner = async (name: string, maxAge?: number): Promise<Resolution> =>
  (await withTimeLimit(lookUpName(name, maxAge), LOOKUP_TIMEOUT)) ?? timedOut;

/**
 * Whether the name belongs to another address. Looks up the address first, as those lookups are batched and give the
 * answer for most friends.
 */
export async function isOthersName(name: string, address: string): Promise<{ isOthers: boolean }> {
  const ilumo = IlumoService.getInstance();
  const registered = (await ilumo.withServiceEnabled(() => ilumo.getName(address)))?.name;
  if (registered?.toLowerCase() === name.toLowerCase()) return { isOthers: false };
  const owner = await findOwner(name);
  return { isOthers: !owner.canRetry && owner.address !== address };
}

/** Whether users may take the text for a registered name, such as "bob.zun". Includes letters of all scripts. */
export const looksLikeName = (text: string): boolean => /^[^\s.]+\.\p{L}+$/u.test(text);

export function pickedRecipient(address: string, label = '', isFriend = false): RecipientField {
  if (isFriend) return { text: address, known: { address, name: label } };
  // The label may come from a backup or a QR code and imitate a registered name
  if (!label || looksLikeAddress(label)) return { text: address, known: { address } };
  return {
    text: address,
    known: { address, [looksLikeName(label) ? 'unverifiedName' : 'label']: label },
  };
}

/** The query for name suggestions, or undefined if the text can't be the beginning of a name. */
export function nameQuery(typed: string): string | undefined {
  const query = typed.toLowerCase();
  return /^[a-z0-9-_.]{2,}$/.test(query) ? query : undefined;
}

/** If an address has several names, only the first is suggested. */
export async function suggestNames(query: string): Promise<NamedPerson[]> {
  const found = await IlumoService.getInstance().searchNames(query);
  return uniqueBy(await withFriendsAsSaved(found), 'address').slice(0, MAX_SUGGESTIONS);
}
