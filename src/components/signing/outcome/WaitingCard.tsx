import { lazyComponent } from '@/components/ui/lazyComponent';
import { useWaitingCard } from './whileWaiting';

const WaitingForConfirmationModal = lazyComponent(
  'WaitingForConfirmationModal',
  () => import('./WaitingForConfirmationModal'),
);

/** Rendered once, above all screens. To show it, call `whileWaiting`. */
export function WaitingCard() {
  const { card } = useWaitingCard();
  return card ? (
    <WaitingForConfirmationModal {...card.texts} visible onStopWaiting={card.stop} />
  ) : null;
}
