import { Pressable, View } from 'react-native';
import { Note } from '@/components/ui/content/Note';
import { refusalAdvice } from './useMnemonicImport';

interface PhraseProblemProps {
  wrongSlots: number[];
  /** All words are in the list, but they aren't a phrase. */
  isRefused: boolean;
  onCorrect: (slot: number) => void;
}

/** Says what keeps a phrase from being imported: the marked words may be out of sight. */
export function PhraseProblem({ wrongSlots, isRefused, onCorrect }: PhraseProblemProps) {
  const [first] = wrongSlots;
  if (first !== undefined) {
    return (
      <Pressable accessibilityRole="button" onPress={() => onCorrect(first)}>
        <Note icon="close-circle" color="error">
          {`${named(wrongSlots)} not in the word list. Tap to correct.`}
        </Note>
      </Pressable>
    );
  }
  if (!isRefused) return null;
  return (
    <View accessibilityRole="alert">
      <Note icon="close-circle" color="error">
        {refusalAdvice}
      </Note>
    </View>
  );
}

function named(slots: number[]): string {
  const numbers = slots.map((slot) => slot + 1);
  const last = numbers.pop();
  return numbers.length === 0 ? `Word ${last} is` : `Words ${numbers.join(', ')} and ${last} are`;
}
