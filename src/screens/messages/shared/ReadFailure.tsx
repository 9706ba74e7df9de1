import { View } from 'react-native';

import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { useMessagesStore } from '@/stores/messagesStore';
import { spacing } from '@/theme/tokens';

/** After a read that failed, or whose PIN was not given: what is shown may not be all. */
export function ReadFailure({ onRetry }: { onRetry: () => void }) {
  const lastError = useMessagesStore((state) => state.lastError);
  if (!lastError) return null;
  return (
    <View style={{ paddingHorizontal: spacing.md, paddingBottom: spacing.sm }}>
      <RetryNotice text={explain(lastError)} onRetry={onRetry} />
    </View>
  );
}

function explain(failure: string): string {
  if (/PIN|Biometric/.test(failure)) return 'Authenticate to read new messages.';
  return failure.includes('stored on this phone') ? failure : 'New messages could not be loaded.';
}
