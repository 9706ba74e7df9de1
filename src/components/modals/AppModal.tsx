import { useState } from 'react';
import { Modal, type ModalProps } from 'react-native';
import { useFirstMoment } from '@/platform/input/useFirstMoment';
import { useIsLocked } from '@/stores/auth/lockState';
import { useUndisturbed } from '@/stores/undisturbed';

/**
 * The toolkit's modal. Phones would draw one that opens while the app is locked above the lock screen, so it
 * waits until then; one that was open before stays as it is, underneath.
 */
export function AppModal({ visible = true, ...props }: ModalProps) {
  const isLocked = useIsLocked();
  const [wasOpen, setWasOpen] = useState(false);
  const isOpen = visible && (wasOpen || !isLocked);
  if (isOpen !== wasOpen) setWasOpen(isOpen);
  useFirstMoment(isOpen ? 'modal' : undefined);
  useUndisturbed(visible);
  // The default of iOS takes the screens beneath out of their window, and the lock finds its own through them
  return <Modal visible={isOpen} presentationStyle="overFullScreen" {...props} />;
}
