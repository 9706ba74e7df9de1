import { type ComponentRef, type RefObject, useEffect } from 'react';
import { AccessibilityInfo, type View } from 'react-native';

/** By then what opened has come to rest, and screen readers find it. */
const OPENED = 350;

/** Screen readers go on from here when this opens. */
export function useOpeningFocus(heading: RefObject<ComponentRef<typeof View> | null>): void {
  useEffect(() => {
    const timer = setTimeout(() => {
      if (heading.current) AccessibilityInfo.sendAccessibilityEvent(heading.current, 'focus');
    }, OPENED);
    return () => clearTimeout(timer);
  }, [heading]);
}
