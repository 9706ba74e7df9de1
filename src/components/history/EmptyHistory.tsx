import { PageNotice } from '@/components/ui/content/PageNotice';
import { ListSkeleton } from '@/components/ui/rows/ListSkeleton';

export interface EmptyHistoryProps {
  state: 'waiting' | 'failed' | 'empty';
  /** For the state "empty". */
  emptyTitle: string;
  emptyText: string;
  onRetry: () => void;
}

/** Shown in a history without rows: they are loading, failed to load, or there are none. */
export function EmptyHistory({ state, emptyTitle, emptyText, onRetry }: EmptyHistoryProps) {
  switch (state) {
    case 'waiting':
      return <ListSkeleton label="Loading transactions..." />;
    case 'failed':
      return (
        <PageNotice
          icon="cloud-offline-outline"
          title="Transactions could not be loaded"
          text="Check your connection, then try again."
          onRetry={onRetry}
        />
      );
    case 'empty':
      return <PageNotice icon="receipt-outline" title={emptyTitle} text={emptyText} />;
  }
}
