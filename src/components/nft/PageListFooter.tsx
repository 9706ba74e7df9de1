import { ActivityIndicator, StyleSheet } from 'react-native';

import { RetryNotice } from '@/components/ui/content/RetryNotice';
import { spacing } from '@/theme/tokens';
import { useThemeColors } from '@/theme/useTheme';
import type { Pages } from './usePages';

/** The footer of a paginated list. It shows that the next page is loading or has failed. */
export function PageListFooter({
  isLoadingMore,
  retryMore,
}: Pick<Pages<unknown>, 'isLoadingMore' | 'retryMore'>) {
  const { primary } = useThemeColors();
  if (retryMore) return <RetryNotice text="The rest could not be loaded." onRetry={retryMore} />;
  return isLoadingMore ? (
    <ActivityIndicator color={primary} accessibilityLabel="Loading more" style={styles.more} />
  ) : null;
}

const styles = StyleSheet.create({ more: { paddingVertical: spacing.md } });
