import { type ComponentRef, type RefObject, useEffect } from 'react';
import { AccessibilityInfo, type View } from 'react-native';

/** Screen readers can focus the heading only after the opening animation. */
const OPENING_ANIMATION_MS = 350;

/** Moves the screen reader's focus to the heading when the view opens. */
export function useFocusOnOpen(heading: RefObject<ComponentRef<typeof View> | null>): void {
  useEffect(() => {
    const timer = setTimeout(() => {
      if (heading.current) AccessibilityInfo.sendAccessibilityEvent(heading.current, 'focus');
    }, OPENING_ANIMATION_MS);
    return () => clearTimeout(timer);
  }, [heading]);
}
