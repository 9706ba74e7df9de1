import { Pressable } from 'react-native';
import { Note } from '@/components/ui/content/Note';
import type { PhraseSlots } from './phraseSlots';
import { checksumAdvice } from './useMnemonicImport';

interface PhraseProblemProps {
  slots: PhraseSlots;
  /** More words may follow. */
  isStillTyped: boolean;
  wrongSlots: number[];
  /** All words are in the word list, but the last one, the checksum, doesn't match the others. */
  hasWrongChecksum: boolean;
  onCorrect: (slot: number) => void;
}

/** Of the phrases of Ledgers and most other wallets. */
const FOREIGN_LENGTHS = [12, 24];

/** Tells why a phrase can't be imported, as the words marked as wrong may be scrolled out of view. */
export function PhraseProblem(props: PhraseProblemProps) {
  const { slots, isStillTyped, wrongSlots, hasWrongChecksum, onCorrect } = props;
  const [first] = wrongSlots;
  if (first !== undefined) {
    return (
      <Pressable accessibilityRole="button" onPress={() => onCorrect(first)}>
        <Note isLive icon="close-circle" color="error">
          {`${listWords(wrongSlots)} not in the word list. Tap to correct.`}
        </Note>
      </Pressable>
    );
  }
  const count = slots.findIndex((text) => text.trim() === '');
  const isWhole = !isStillTyped && slots.slice(count).every((text) => text.trim() === '');
  if (FOREIGN_LENGTHS.includes(count) && isWhole)
    return (
      <Note icon="information-circle" color="warning">
        {`A phrase of ${count} words is from a Ledger or another app, and only opens its accounts there. Phrases for this page have 25 words.`}
      </Note>
    );
  if (!hasWrongChecksum) return null;
  return (
    <Note isLive icon="close-circle" color="error">
      {checksumAdvice}
    </Note>
  );
}

function listWords(slots: number[]): string {
  const numbers = slots.map((slot) => slot + 1);
  const last = numbers.pop();
  return numbers.length === 0 ? `Word ${last} is` : `Words ${numbers.join(', ')} and ${last} are`;
}
