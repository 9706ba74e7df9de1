import { ActivityIndicator, StyleSheet, View } from 'react-native';

import { GlassButton } from '@/components/ui/buttons/GlassButton';
import type { HistoryPaging } from '@/stores/wallet/types';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

interface HistoryFooterProps extends Pick<HistoryPaging, 'hasMore' | 'isLoadingMore'> {
  onLoadMore: () => void;
}

/** Older rows are loaded automatically while scrolling. The button is for when that has failed. */
export function HistoryFooter({ hasMore, isLoadingMore, onLoadMore }: HistoryFooterProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  if (!hasMore) return null;
  return (
    <View style={styles.end}>
      {isLoadingMore ? (
        <ActivityIndicator color={primary} accessibilityLabel="Loading older transactions" />
      ) : (
        <GlassButton variant="secondary" size="sm" label="Show Older" onPress={onLoadMore} />
      )}
    </View>
  );
}

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    end: { height: 64, alignItems: 'center', justifyContent: 'center', marginTop: spacing.sm },
  });
