import { useEffect, useId } from 'react';
import { create } from 'zustand';

import { lazyComponent } from '@/components/ui/lazyComponent';
import { useWaitingCard } from './whileWaiting';

const WaitingForConfirmationModal = lazyComponent(
  'WaitingForConfirmationModal',
  () => import('./WaitingForConfirmationModal'),
);

/** The places where the card can be shown. The last one is on top. */
const usePlaces = create<readonly string[]>(() => []);

/**
 * Rendered above all screens, and also in those that are presented as sheets and wait for transactions: iOS opens no modal
 * from below a sheet. To show it, call `whileWaiting`.
 */
export function WaitingCard() {
  const id = useId();
  const isOnTop = usePlaces((places) => places.at(-1) === id);
  const { card } = useWaitingCard();
  useEffect(() => {
    usePlaces.setState((places) => [...places, id], true);
    return () => usePlaces.setState((places) => places.filter((place) => place !== id), true);
  }, [id]);
  return card && isOnTop ? (
    <WaitingForConfirmationModal {...card.texts} visible onStopWaiting={card.stop} />
  ) : null;
}
