import type { NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import {
  findOwner,
  isNameClaim,
  type RecipientField,
  type Resolution,
  resolveName,
} from './recipient';
import { useAnswer } from '@/components/hooks/useAnswer';

export interface Recipient extends Resolution {
  /** As typed, without blanks around it. The address is that of exactly this text. */
  text: string;
  /** What the wallet calls its own account. */
  label?: string;
  /** What somebody else calls the address, to be shown as such. */
  claim?: string;
  /** The name that the address came with is somebody else's. Nobody is paid before one of them is chosen. */
  moved?: { name: string; address: string; movedTo: string };
  isResolving: boolean;
  tryAgain: () => void;
}

/** Who the recipient field stands for. */
export function useRecipient({ text, known }: RecipientField, networkId: NetworkId): Recipient {
  const typed = text.trim();
  const isAddress = isValidAddress(typed);
  const lookup = useAnswer(
    typed && !known && !isAddress ? `${networkId} ${typed}` : undefined,
    () => resolveName(typed, networkId),
    500,
  );
  const claim = known?.claim ?? '';
  const isName = known?.isName || isNameClaim(claim);
  const owner = useAnswer(isName ? claim : undefined, () => findOwner(claim));

  const common = { text: typed, isResolving: lookup.isAsking, tryAgain: lookup.askAgain };
  if (!known) return { ...common, ...(isAddress ? { address: typed } : lookup.answer) };
  const { address, name, label } = known;
  if (!isName) return { ...common, address, name, label, claim };
  if (!owner.answer) return { ...common, isResolving: true };
  const { address: movedTo } = owner.answer;
  if (!movedTo) return { ...common, address };
  if (movedTo !== address) return { ...common, moved: { name: claim, address, movedTo } };
  return { ...common, address, name: claim };
}
