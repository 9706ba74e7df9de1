/*
 * Provides the scrolling frame of a profile page and the small secondary text used in its cards. A
 * pull runs the caller's refresh through useRefresh, which supplies the state of the spinner. Both
 * components take their styles from the one theme-based sheet at the end.
 */
import type { ReactNode } from 'react';
import { RefreshControl, StyleSheet, Text } from 'react-native';

import { useRefresh } from '@/components/hooks/useRefresh';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { KeyboardAwareScrollView } from '@/components/ui/layout/KeyboardAwareScrollView';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';

/** The layout of a profile, with pull-to-refresh. */
export function ProfilePage({
  onRefresh,
  children,
}: {
  /**
   * The promise should settle when the work the user waits for is done. A rejection is logged
   * below and goes no further.
   */
  onRefresh: () => Promise<unknown>;
  children: ReactNode;
}) {
  const styles = useThemedStyles(createStyles);
  // The catch turns a failure into a normal end, so useRefresh is handed a promise that does not
  // reject when the refresh fails.
  const { isRefreshing, refresh } = useRefresh(() =>
    onRefresh().catch((error) => console.error('Failed to refresh friend profile:', error)),
  );
  // The bottom padding comes second in the style array, so it replaces the bottom part of the
  // page's general padding and leaves the other sides alone.
  return (
    <KeyboardAwareScrollView
      contentContainerStyle={[styles.page, { paddingBottom: useBottomPadding() }]}
      refreshControl={<RefreshControl refreshing={isRefreshing} onRefresh={refresh} />}
    >
      {children}
    </KeyboardAwareScrollView>
  );
}

export function Remark({ children }: { children: string }) {
  return <Text style={useThemedStyles(createStyles).remark}>{children}</Text>;
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    page: { gap: spacing.md, padding: spacing.md },
    remark: { ...typography.bodySmall, color: colors.textSecondary },
  });
