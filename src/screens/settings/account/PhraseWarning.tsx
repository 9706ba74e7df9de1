import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { Note } from '@/components/ui/content/Note';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { describePhraseUse } from '@/services/keyLoss/phraseUse';
import { useIsSignerMode } from '@/stores/remoteSignerStore';

/** Warns of sharing the phrase, and names the networks where it can't sign because the account is rekeyed. */
export function PhraseWarning({ address }: { address?: string }) {
  const isSigner = useIsSignerMode(); // offline, so no network can be asked
  const { data } = useDebouncedQuery(address, () =>
    describePhraseUse(address!, isSigner ? [] : AVAILABLE_NETWORKS),
  );
  return (
    <>
      <Note icon="warning" color="warning">
        {data && data.otherKeys.length > 0
          ? 'Never share your recovery phrase with anyone.'
          : 'Your recovery phrase is the master key to your wallet. Never share it with anyone.'}
      </Note>
      {[...(data?.otherKeys ?? []), ...(data?.unansweredWarnings ?? [])].map((note) => (
        <Note key={note} icon="key-outline" color="warning">
          {note}
        </Note>
      ))}
    </>
  );
}
