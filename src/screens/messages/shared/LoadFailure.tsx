import { View } from 'react-native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { spacing } from '@/theme/tokens';

interface LoadFailureProps {
  text?: string;
  /** Fills the page, for when there are no messages to show. */
  isPage?: boolean;
  onRetry: () => void;
}

/** Says that messages could not be loaded. */
export function LoadFailure({ text, isPage, onRetry }: LoadFailureProps) {
  if (text === undefined) return null;
  if (isPage) return <PageNotice icon="chatbubbles-outline" text={text} onRetry={onRetry} />;
  return (
    <View style={{ paddingHorizontal: spacing.md, paddingBottom: spacing.sm }}>
      <RetryNotice text={text} onRetry={onRetry} />
    </View>
  );
}
