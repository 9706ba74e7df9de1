import type { ReactNode } from 'react';
import {
  ActivityIndicator,
  RefreshControl,
  ScrollView,
  StyleSheet,
  Text,
  View,
} from 'react-native';

import { useRefresh } from '@/components/hooks/useRefresh';
import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

/** A page of cards with pull-to-refresh. */
export function InfoPage(props: { onRefresh: () => Promise<unknown>; children: ReactNode }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const { isRefreshing, refresh } = useRefresh(props.onRefresh);
  return (
    <ScrollView
      contentContainerStyle={[styles.content, { paddingBottom: useBottomPadding() }]}
      refreshControl={
        <RefreshControl refreshing={isRefreshing} onRefresh={refresh} tintColor={primary} />
      }
    >
      {props.children}
    </ScrollView>
  );
}

/** Below this `useScaledWidth()`, a value in USD doesn't fit into half a row. */
const MIN_WIDTH_OF_TWO = 240;

/** Cards with a label and a value, two in a row. A value that is undefined is still loading. */
export function Figures({ figures }: { figures: Record<string, string | undefined> }) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const isAlone = useScaledWidth() < MIN_WIDTH_OF_TWO;
  return (
    <View style={styles.figures}>
      {Object.entries(figures).map(([label, value]) => (
        <GlassCard key={label} style={[styles.figure, isAlone && styles.alone]}>
          <Text style={styles.label}>{label}</Text>
          {value === undefined ? (
            <ActivityIndicator
              color={primary}
              accessibilityLabel="Loading"
              style={styles.spinner}
            />
          ) : (
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.value}>
              {value}
            </Text>
          )}
        </GlassCard>
      ))}
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.md, padding: spacing.md },
    figures: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.md },
    figure: { flexGrow: 1, flexBasis: '40%' },
    alone: { flexBasis: '100%' },
    label: { ...typography.bodySmall, color: colors.textSecondary },
    value: { ...typography.body, fontWeight: '700', color: colors.text },
    spinner: { alignSelf: 'flex-start', height: typography.body.lineHeight },
  });
