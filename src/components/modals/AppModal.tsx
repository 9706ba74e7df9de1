import { useState } from 'react';
import { Modal, type ModalProps, Platform } from 'react-native';
import {
  delayNextOverlay,
  useExclusiveOverlay,
} from '@/components/ui/overlays/useExclusiveOverlay';
import { IsOnSurface } from '@/components/ui/surfaces/IsOnSurface';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import { useIsLocked } from '@/stores/auth/lockState';
import { useDoNotDisturb } from '@/components/hooks/useDoNotDisturb';

/** The ms that iOS needs to dismiss a modal. Another one that is opened during this time would never appear. */
const DISMISS_TIME = Platform.OS === 'ios' ? 600 : 0;

/** Call this when a sheet of the system, such as a file picker, has answered: iOS is still dismissing it. */
export const waitForSystemSheet = (): void => delayNextOverlay(DISMISS_TIME);

/**
 * React Native's `Modal`, but it waits until other overlays have closed. It also waits until the app is unlocked, as it
 * would appear above the lock screen. A modal that was open before stays open below the lock screen.
 *
 * What can close by itself must not have an `animationType`: iOS can't dismiss a modal that is still appearing, which
 * would then cover the app for ever.
 */
export function AppModal({ visible = true, ...props }: ModalProps) {
  const isLocked = useIsLocked();
  const [wasOpen, setWasOpen] = useState(false);
  const isOpen = useExclusiveOverlay(visible && (wasOpen || !isLocked), DISMISS_TIME);
  if (isOpen !== wasOpen) setWasOpen(isOpen);
  useIgnoreFirstTouches(isOpen ? 'modal' : undefined);
  useDoNotDisturb(visible);
  // With the default on iOS, the screens below are removed from their window, which the lock screen needs to find
  return (
    <IsOnSurface value>
      <Modal visible={isOpen} presentationStyle="overFullScreen" {...props} />
    </IsOnSurface>
  );
}
