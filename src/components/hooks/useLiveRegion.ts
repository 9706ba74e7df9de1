import { use, useEffect, useRef, useState } from 'react';
import { AccessibilityInfo, Platform } from 'react-native';

import { IsCovered } from './IsCovered';
import { useScreenFocus } from './useScreenFocus';

/**
 * Screen readers drop what comes together with a press, or before a new screen is open. The delay also leaves out texts
 * that are replaced at once, for example while the user is typing.
 */
const DELAY_MS = 500;

/**
 * Makes screen readers say the text when it appears or changes. Spread the result on the view that shows it. With
 * `undefined`, changes of the view are not said.
 */
export function useLiveRegion(text: string | undefined) {
  const [firstText, setFirstText] = useState(text);
  if (!text !== !firstText) setFirstText(text); // it has appeared or disappeared
  // iPhones have no live regions, and Android only says how a text changes in one, not always that it appears
  const isSaidByItself = Platform.OS === 'web' || (Platform.OS === 'android' && text !== firstText);

  const isCovered = use(IsCovered);
  const canBeHeard = useScreenFocus() && !isCovered;
  const lastSaid = useRef<string>(undefined);
  useEffect(() => {
    if (!text || isSaidByItself) lastSaid.current = undefined;
    else if (canBeHeard && text !== lastSaid.current) {
      const timer = setTimeout(() => {
        lastSaid.current = text;
        AccessibilityInfo.announceForAccessibilityWithOptions(text, { queue: true });
      }, DELAY_MS);
      return () => clearTimeout(timer);
    }
  }, [text, isSaidByItself, canBeHeard]);

  const isRegion = text !== undefined && isSaidByItself;
  return { accessibilityLiveRegion: isRegion ? 'polite' : 'none' } as const;
}
