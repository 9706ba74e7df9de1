import { useState } from 'react';
import { Modal, type ModalProps, Platform } from 'react-native';
import { useExclusiveOverlay } from '@/components/ui/overlays/useExclusiveOverlay';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import { useIsLocked } from '@/stores/auth/lockState';
import { useDoNotDisturb } from '@/components/hooks/useDoNotDisturb';

/** Milliseconds that an iPhone takes to dismiss a modal. One that opens meanwhile would never be seen. */
const DISMISS_TIME = Platform.OS === 'ios' ? 600 : 0;

/**
 * The toolkit's modal. It waits for what is closing. Phones would draw one that opens while the app is locked above the
 * lock screen, so it waits until then, too; one that was open before stays as it is, underneath.
 */
export function AppModal({ visible = true, ...props }: ModalProps) {
  const isLocked = useIsLocked();
  const [wasOpen, setWasOpen] = useState(false);
  const isOpen = useExclusiveOverlay(visible && (wasOpen || !isLocked), DISMISS_TIME);
  if (isOpen !== wasOpen) setWasOpen(isOpen);
  useIgnoreFirstTouches(isOpen ? 'modal' : undefined);
  useDoNotDisturb(visible);
  // The default of iOS takes the screens beneath out of their window, and the lock finds its own through them
  return <Modal visible={isOpen} presentationStyle="overFullScreen" {...props} />;
}
