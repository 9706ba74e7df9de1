import { View } from 'react-native';

import { PageNotice } from '@/components/ui/content/PageNotice';
import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { spacing } from '@/theme/tokens';

interface ReadFailureProps {
  text?: string;
  /** Where there are no messages to show beside it. */
  isPage?: boolean;
  onRetry: () => void;
}

/** What is shown may not be all. */
export function ReadFailure({ text, isPage, onRetry }: ReadFailureProps) {
  if (text === undefined) return null;
  if (isPage) return <PageNotice icon="chatbubbles-outline" text={text} onRetry={onRetry} />;
  return (
    <View style={{ paddingHorizontal: spacing.md, paddingBottom: spacing.sm }}>
      <RetryNotice text={text} onRetry={onRetry} />
    </View>
  );
}
