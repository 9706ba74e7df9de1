import type { NetworkId } from '@/services/network/networks';
import { isValidAddress } from '@/utils/codecs/address';
import { isNameClaim, type RecipientField, type Resolution, resolveName } from './recipient';
import { useAnswer } from '@/components/hooks/useAnswer';

export interface Recipient extends Resolution {
  /** As typed, without blanks around it. The address is that of exactly this text. */
  text: string;
  /** What the wallet calls its own account. */
  label?: string;
  /** What somebody else calls the address, to be shown as such. */
  claim?: string;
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
  const claimed = useAnswer(isNameClaim(claim) ? `${networkId} ${claim}` : undefined, () =>
    resolveName(claim, networkId),
  );

  const common = { text: typed, isResolving: lookup.isAsking, tryAgain: lookup.askAgain };
  if (!known) return { ...common, ...(isAddress ? { address: typed } : lookup.answer) };
  const { address, name, label } = known;
  if (!isNameClaim(claim)) return { ...common, address, name, label, claim };
  return { ...common, address, name: claimed.answer?.address === address ? claim : undefined };
}
