import type { NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { readEntered } from '@/utils/readEntered';
import {
  findOwner,
  looksLikeName,
  type RecipientField,
  type Resolution,
  resolveName,
} from './recipient';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { useRegularRetry } from '@/components/hooks/useRegularRetry';

export interface Recipient extends Omit<Resolution, 'savedAddress'> {
  /** The typed text, without surrounding spaces and invisible characters. The other fields always belong to this text. */
  text: string;
  /** The label of an account in the wallet. */
  label?: string;
  /** A name from a link or a QR code. It must be shown as unverified. */
  unverifiedName?: string;
  /**
   * Set if the name doesn't belong to the address that came with it, or that was saved with it. The user must then choose
   * an address.
   */
  moved?: { name: string; address: string; movedTo?: string };
  isResolving: boolean;
  tryAgain: () => void;
}

/** Finds the recipient for the content of the recipient field. */
export function useRecipient({ text, known }: RecipientField, networkId: NetworkId): Recipient {
  const typed = readEntered(text);
  const isAddress = isValidAddress(typed);
  const lookup = useDebouncedQuery(
    typed && !known && !isAddress ? `${networkId} ${typed}` : undefined,
    () => resolveName(typed, networkId),
    500,
  );
  useRegularRetry(lookup.data?.canRetry ? lookup.refetchQuietly : undefined);
  const { unverifiedName = '' } = known ?? {};
  const givenName = known?.name ?? (looksLikeName(unverifiedName) ? unverifiedName : undefined);
  const name = givenName?.toLowerCase(); // as registered: a capital I would look like an l
  const owner = useDebouncedQuery(name, () => findOwner(name!));

  const tryAgain = known ? owner.refetch : lookup.refetch;
  const common = { text: typed, isResolving: lookup.isLoading, tryAgain };
  const { savedAddress, ...found } = (known ? owner.data : lookup.data) ?? {};
  if (savedAddress)
    return {
      ...common,
      moved: { name: found.name!, address: savedAddress, movedTo: found.address },
    };
  if (!known) return { ...common, ...(isAddress ? { address: typed } : found) };
  const { address, label } = known;
  if (!name) return { ...common, address, label, unverifiedName };
  if (!owner.data) return { ...common, isResolving: true };
  const { address: movedTo, name: registered, canRetry } = found;
  if (movedTo === address) return { ...common, address, name: registered };
  // An unverified name that isn't registered may just be a label that looks like a name
  const isOnlyLabel = !movedTo && !known.name;
  if (canRetry || isOnlyLabel) return { ...common, address };
  return { ...common, moved: { name, address, movedTo } };
}
