import type { NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import {
  findOwner,
  looksLikeName,
  type RecipientField,
  type Resolution,
  resolveName,
} from './recipient';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';

export interface Recipient extends Resolution {
  /** As typed, without blanks around it and without unseen characters. The address is that of exactly this text. */
  text: string;
  /** What the wallet calls its own account. */
  label?: string;
  /** What somebody else calls the address, to be shown as such. */
  unverifiedName?: string;
  /**
   * The name that the address came with is somebody else's, or nobody's. Nobody is paid before an address is chosen.
   */
  moved?: { name: string; address: string; movedTo?: string };
  isResolving: boolean;
  tryAgain: () => void;
}

/** Who the recipient field stands for. */
export function useRecipient({ text, known }: RecipientField, networkId: NetworkId): Recipient {
  const typed = stripUnsafeCharacters(text).trim();
  const isAddress = isValidAddress(typed);
  const lookup = useDebouncedQuery(
    typed && !known && !isAddress ? `${networkId} ${typed}` : undefined,
    () => resolveName(typed, networkId),
    500,
  );
  const { unverifiedName = '' } = known ?? {};
  const name = known?.name ?? (looksLikeName(unverifiedName) ? unverifiedName : undefined);
  const owner = useDebouncedQuery(name, () => findOwner(name!));

  const tryAgain = known ? owner.refetch : lookup.refetch;
  const common = { text: typed, isResolving: lookup.isLoading, tryAgain };
  if (!known) return { ...common, ...(isAddress ? { address: typed } : lookup.data) };
  const { address, label } = known;
  if (!name) return { ...common, address, label, unverifiedName };
  if (!owner.data) return { ...common, isResolving: true };
  const { address: movedTo, name: registered, canRetry } = owner.data;
  if (movedTo === address) return { ...common, address, name: registered };
  // A claim may only look like a name
  const isNobodys = !movedTo && !known.name;
  if (canRetry || isNobodys) return { ...common, address };
  return { ...common, moved: { name, address, movedTo } };
}
