import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';

import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { LoadNotice, type LoadState } from '@/components/assets/LoadNotice';
import { useAccountValue } from './useAccountValue';
import { ValueFigures, ValueSkeleton } from './ValueFigures';

interface ValueCardProps {
  accountId: string;
  loadState: LoadState;
  onRetry: () => void;
}

/** What the account is worth on both networks together, and on each. */
export function ValueCard({ accountId, loadState, onRetry }: ValueCardProps) {
  const value = useAccountValue(accountId);
  const isLoading = loadState === 'running';
  if (!value && isLoading) return <LoadingValueCard text="Loading balance..." />;
  return (
    <Frame isUpdating={isLoading}>
      {value && <ValueFigures {...value} />}
      <LoadNotice accountId={accountId} loadState={loadState} onRetry={onRetry} />
    </Frame>
  );
}

export const LoadingValueCard = ({ text }: { text: string }) => (
  <Frame>
    <ValueSkeleton text={text} />
  </Frame>
);

function Frame({ isUpdating, children }: { isUpdating?: boolean; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { textMuted } = useThemeColors();
  return (
    <GlassCard padding="lg">
      <View style={styles.heading}>
        <Text style={styles.label}>Account Value</Text>
        {isUpdating && (
          <ActivityIndicator size="small" color={textMuted} accessibilityLabel="Updating" />
        )}
      </View>
      {children}
    </GlassCard>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    heading: { flexDirection: 'row', alignItems: 'center', gap: spacing.sm, height: 20 },
    label: { ...typography.caption, textTransform: 'uppercase', color: colors.textMuted },
  });
