import { useEffect, useRef, useState, type ComponentRef } from 'react';
import { Keyboard, type TextInput } from 'react-native';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import { type PhraseSlots, emptySlots, enterText, lastSlot, withText } from './phraseSlots';

/** The screen has slid in by then, and the keyboard doesn't disturb it. */
const FIRST_FOCUS = 500;
/** Long enough to tap a suggestion, which takes the focus from the field in a browser. */
const SUGGESTIONS_STAY = 200;

/** The 25 fields of a recovery phrase: what they hold, where the focus goes, and what is suggested. */
export function usePhraseEntry() {
  const [slots, setSlots] = useState(emptySlots);
  const [active, setActive] = useState<number>();
  // The latest slots, in a ref: state changes only with the next render
  const latest = useRef(slots);
  const fields = useRef<(ComponentRef<typeof TextInput> | null)[]>([]);
  const [moving] = useState(() => new RestartableTimer());
  const [leaving] = useState(() => new RestartableTimer());

  const change = (next: PhraseSlots) => {
    latest.current = next;
    setSlots(next);
  };
  const focus = (slot: number) => fields.current[slot]?.focus();

  useEffect(() => {
    moving.start(() => fields.current[0]?.focus(), FIRST_FOCUS);
    return () => {
      moving.stop();
      leaving.stop();
    };
  }, [moving, leaving]);

  const suggestions =
    active === undefined ? [] : BIP39Utils.getWordSuggestions(slots[active] ?? '');
  const isWrong = (text: string, slot: number) => {
    const canStillGrow = slot === active && suggestions.length > 0;
    return text.trim() !== '' && !canStillGrow && !BIP39Utils.isValidWord(text);
  };

  return {
    slots,
    isComplete: BIP39Utils.validateMnemonicWords(slots),
    /** Those whose text is no word of the list, nor the beginning of one that is being typed. */
    wrongSlots: slots.flatMap((text, slot) => (isWrong(text, slot) ? slot : [])),
    /** The slot that is typed in and whose word can be completed. */
    active,
    suggestions,
    focus,

    attach: useStableCallback((slot: number, field: ComponentRef<typeof TextInput> | null) => {
      fields.current[slot] = field;
    }),
    enter: useStableCallback((slot: number, text: string) => {
      const { slots: entered, next, isSpread } = enterText(latest.current, slot, text);
      change(entered);
      setActive(isSpread ? undefined : slot);
      if (next?.delay) moving.start(() => focus(next.slot), next.delay);
      else if (next) focus(next.slot); // at once: the next letter may be on its way
    }),
    focused: useStableCallback((slot: number) => {
      moving.stop();
      leaving.stop();
      setActive(slot);
    }),
    blurred: useStableCallback(() => leaving.start(() => setActive(undefined), SUGGESTIONS_STAY)),
    submitted: useStableCallback((slot: number) => {
      if (slot < lastSlot) focus(slot + 1);
      else Keyboard.dismiss();
    }),

    /** A finger is on a suggestion: it stays until the finger lifts. */
    holdSuggestions: () => leaving.stop(),
    choose(word: string) {
      if (active === undefined) return;
      change(withText(latest.current, active, word));
      setActive(undefined);
      moving.start(() => focus(Math.min(active + 1, lastSlot)), 0);
    },
    clear: useStableCallback(() => {
      moving.stop();
      change(emptySlots);
      setActive(undefined);
    }),
  };
}
