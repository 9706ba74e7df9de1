import { useKeysOnPhone } from '@/components/accounts/useKeysOnPhone';
import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { Note } from '@/components/ui/content/Note';
import { AVAILABLE_NETWORKS } from '@/services/network/networks';
import { describePhraseUse } from '@/services/keyLoss/phraseUse';
import { useIsSignerMode } from '@/stores/remoteSignerStore';
import { useAccounts } from '@/stores/walletStore';

/**
 * Warns of sharing the phrase, and says what it doesn't open: accounts with other keys, and this one on networks where it is
 * rekeyed.
 */
export function PhraseWarning({ address }: { address: string }) {
  const isSigner = useIsSignerMode(); // offline, so no network can be asked
  const { data } = useDebouncedQuery(address, () =>
    describePhraseUse(address, isSigner ? [] : AVAILABLE_NETWORKS),
  );
  const { otherKeys = [], unansweredWarnings = [] } = data ?? {};
  const opensAll = useAccounts().length === 1 && otherKeys.length === 0;
  const keyCount = useKeysOnPhone()?.length ?? 0;
  const others =
    keyCount > 1
      ? ` This phone has ${keyCount} accounts with their own phrases. Write them all down.`
      : '';
  return (
    <>
      <Note icon="warning" color="warning">
        {opensAll
          ? 'Your recovery phrase is the master key to your wallet. Never share it with anyone.'
          : `Never share your recovery phrase with anyone.${others}`}
      </Note>
      {[...otherKeys, ...unansweredWarnings].map((note) => (
        <Note key={note} icon="key-outline" color="warning">
          {note}
        </Note>
      ))}
    </>
  );
}
