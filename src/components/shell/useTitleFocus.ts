import { type ComponentRef, use, useEffect, useEffectEvent, useRef } from 'react';
import { AccessibilityInfo, Platform, type Text, TextInput } from 'react-native';

import { IsCovered } from '@/components/hooks/IsCovered';
import { useScreenFocus } from '@/components/hooks/useScreenFocus';
import { isOverlayOpen } from '@/components/ui/overlays/useExclusiveOverlay';

/** Until a page has slid in. `useLiveRegion` waits a little longer, so that its text is said after the title. */
const OPENING_MS = 400;

/** Within this time, a page opens after its tab was pressed. */
const TAB_OPENING_MS = 1000;

let tabPressedAt = -Infinity;

/** Call this when a tab is pressed: it is still there, and keeps the focus. */
export const keepFocusOnTab = (): void => void (tabPressedAt = performance.now());

/**
 * Android's screen reader notices only new windows. Of a new page it would say nothing, while the button that had its
 * focus is gone. So the title gets the focus when the page opens, and when the user returns to it. Set the result as the
 * title's `ref`.
 */
export function useTitleFocus() {
  const title = useRef<ComponentRef<typeof Text>>(null);
  const isOpen = useScreenFocus();
  const isCovered = use(IsCovered);

  const focusTitle = useEffectEvent((earlierField: unknown) => {
    const field = TextInput.State.currentlyFocusedInput();
    const hasFocusedField = field && field !== earlierField; // a field of this page, which the screen reader says
    if (!title.current || isCovered || isOverlayOpen() || hasFocusedField) return;
    AccessibilityInfo.sendAccessibilityEvent(title.current, 'focus');
  });

  useEffect(() => {
    const isOtherTab = performance.now() - tabPressedAt < TAB_OPENING_MS;
    if (Platform.OS !== 'android' || !isOpen || isOtherTab) return;
    const timer = setTimeout(focusTitle, OPENING_MS, TextInput.State.currentlyFocusedInput());
    return () => clearTimeout(timer);
  }, [isOpen]);

  return title;
}
