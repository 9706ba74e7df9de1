import { useEffect, useRef, useState, type ComponentRef } from 'react';
import { Keyboard, type TextInput } from 'react-native';
import { useStableCallback } from '@/components/hooks/useStableCallback';
import { RestartableTimer } from '@/utils/async/RestartableTimer';
import { BIP39Utils } from '@/utils/codecs/BIP39Utils';
import {
  type PhraseSlots,
  emptySlots,
  enterText,
  foreignLength,
  lastSlot,
  withText,
} from './phraseSlots';

/** The first field gets the focus after the screen's transition, which the keyboard would disturb. */
const FIRST_FOCUS_DELAY_MS = 500;
/** Suggestions stay after a blur, because in a browser a tap on a suggestion takes the focus from the field first. */
const HIDE_SUGGESTIONS_DELAY_MS = 200;

/** A keyboard that completes words may enter two of them at once, but not as many as the shortest phrases have. */
const isWholePhrase = (text: string) => text.trim().split(/\s+/).length >= 12;

/** The state of the 25 fields of a recovery phrase: their texts, the focus and the suggested words. */
export function usePhraseEntry() {
  const [slots, setSlots] = useState(emptySlots);
  const [active, setActive] = useState<number>();
  const [isPasted, setIsPasted] = useState(false);
  /** As they were when the user last stopped typing. */
  const [finishedSlots, setFinishedSlots] = useState(emptySlots);
  // A ref, because several changes can come before the next render
  const latest = useRef(slots);
  const fields = useRef<(ComponentRef<typeof TextInput> | null)[]>([]);
  const [focusTimer] = useState(() => new RestartableTimer());
  const [blurTimer] = useState(() => new RestartableTimer());

  const updateSlots = (next: PhraseSlots) => {
    latest.current = next;
    setSlots(next);
  };
  const focus = (slot: number) => fields.current[slot]?.focus();
  const stopTyping = useStableCallback(() => {
    setActive(undefined);
    setFinishedSlots(latest.current);
  });

  useEffect(() => {
    focusTimer.start(() => fields.current[0]?.focus(), FIRST_FOCUS_DELAY_MS);
    // Android's back button closes the keyboard, but the field keeps the focus
    const keyboard = Keyboard.addListener('keyboardDidHide', stopTyping);
    return () => {
      focusTimer.stop();
      blurTimer.stop();
      keyboard.remove();
    };
  }, [focusTimer, blurTimer, stopTyping]);

  const suggestions =
    active === undefined ? [] : BIP39Utils.getWordSuggestions(slots[active] ?? '');
  const isWrong = (text: string, slot: number) => {
    const canBeCompleted = slot === active && suggestions.length > 0;
    return text.trim() !== '' && !canBeCompleted && !BIP39Utils.isValidWord(text);
  };

  return {
    slots,
    /** A phrase came at once, as it does from a message. */
    isPasted,
    /** Undefined while more words are being typed. */
    foreignLength: slots === finishedSlots ? foreignLength(slots) : undefined,
    isComplete: BIP39Utils.validateMnemonicWords(slots),
    /** Slots whose text is not in the word list, except for a word that is still being typed. */
    wrongSlots: slots.flatMap((text, slot) => (isWrong(text, slot) ? slot : [])),
    /** The slot that suggestions are shown for. */
    active,
    suggestions,
    focus,

    attach: useStableCallback((slot: number, field: ComponentRef<typeof TextInput> | null) => {
      fields.current[slot] = field;
    }),
    handleChange: useStableCallback((slot: number, text: string) => {
      const { slots: entered, next, hasManyWords } = enterText(latest.current, slot, text);
      updateSlots(entered);
      setActive(hasManyWords ? undefined : slot);
      if (isWholePhrase(text)) {
        setIsPasted(true);
        stopTyping();
      }
      if (next?.delay) focusTimer.start(() => focus(next.slot), next.delay);
      else if (next) focus(next.slot); // without a timer, because the user may already be typing the next letter
    }),
    handleFocus: useStableCallback((slot: number) => {
      focusTimer.stop();
      blurTimer.stop();
      setActive(slot);
    }),
    handleBlur: useStableCallback(() => blurTimer.start(stopTyping, HIDE_SUGGESTIONS_DELAY_MS)),
    handleSubmit: useStableCallback((slot: number) => {
      if (slot < lastSlot) focus(slot + 1);
      else Keyboard.dismiss();
    }),

    /** To be called when a suggestion is touched, so that it stays until the finger is lifted. */
    keepSuggestions: () => blurTimer.stop(),
    chooseSuggestion(word: string) {
      if (active === undefined) return;
      updateSlots(withText(latest.current, active, word));
      setActive(undefined);
      focusTimer.start(() => focus(Math.min(active + 1, lastSlot)), 0);
    },
    clear: useStableCallback(() => {
      focusTimer.stop();
      updateSlots(emptySlots);
      setActive(undefined);
      setIsPasted(false);
    }),
  };
}
