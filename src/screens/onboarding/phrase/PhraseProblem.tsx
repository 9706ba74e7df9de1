import { Pressable } from 'react-native';
import { Note } from '@/components/ui/content/Note';
import { checksumAdvice } from './useMnemonicImport';

interface PhraseProblemProps {
  wrongSlots: number[];
  /** All words are in the word list, but the last one, the checksum, doesn't match the others. */
  hasWrongChecksum: boolean;
  onCorrect: (slot: number) => void;
}

/** Tells why a phrase can't be imported, as the words marked as wrong may be scrolled out of view. */
export function PhraseProblem({ wrongSlots, hasWrongChecksum, onCorrect }: PhraseProblemProps) {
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
