import { type ReactNode } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import type { Person } from '@/services/friends/people';

interface SearchResultsProps {
  search: { found?: Person[]; isSearching: boolean; hasFailed: boolean; searchNow: () => void };
  /** Shown before the first search. */
  initialNotice: { title: string; text: string };
  notFoundText: string;
  renderPerson: (person: Person) => ReactNode;
}

export function SearchResults({
  search,
  initialNotice,
  notFoundText,
  renderPerson,
}: SearchResultsProps) {
  const styles = useThemedStyles(createStyles);
  const { primary } = useThemeColors();
  const paddingBottom = useBottomPadding();
  if (search.isSearching) {
    return (
      <View style={styles.searching}>
        <ActivityIndicator size="large" color={primary} />
        <Text style={styles.text}>Searching...</Text>
      </View>
    );
  }
  if (search.hasFailed) {
    return (
      <PageNotice
        icon="cloud-offline-outline"
        text="The search could not be made. Check your connection."
        onRetry={search.searchNow}
      />
    );
  }
  return (
    <FlatList
      data={search.found}
      keyExtractor={({ name, address }) => name ?? address}
      keyboardShouldPersistTaps="handled"
      contentContainerStyle={[styles.list, { paddingBottom }]}
      ListEmptyComponent={
        search.found ? (
          <PageNotice icon="alert-circle-outline" title="No Results Found" text={notFoundText} />
        ) : (
          <PageNotice icon="search" {...initialNotice} />
        )
      }
      renderItem={({ item }) => (
        <GlassCard padding="sm" noHighlight>
          {renderPerson(item)}
        </GlassCard>
      )}
    />
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    searching: { alignItems: 'center', gap: spacing.md, padding: spacing.xxl },
    text: { ...typography.body, color: colors.textSecondary },
    list: { gap: spacing.sm, padding: spacing.md, paddingTop: spacing.sm },
  });
