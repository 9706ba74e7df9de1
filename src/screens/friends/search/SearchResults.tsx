/*
 * Chooses what stands below a search field: a loading view, a failure notice with a retry, the
 * list of people or one of two notices for an empty list. It keeps no state of its own and derives
 * the choice from the search object, while the caller decides how a person looks inside each card.
 */
import { type ReactNode } from 'react';
import { FlatList, StyleSheet } from 'react-native';

import { useBottomPadding } from '@/components/shell/useBottomPadding';
import { PageLoading } from '@/components/ui/content/PageLoading';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import type { Theme } from '@/theme/theme';
import { useThemedStyles } from '@/theme/useTheme';
import type { Person } from '@/services/friends/people';

interface SearchResultsProps {
  /**
   * An undefined found means nothing has been searched for yet, and an empty array means a search
   * without matches. The two lead to different notices.
   */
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
  // Hooks must run in the same order on every render, so this stands before the early returns.
  const paddingBottom = useBottomPadding();
  // Results already found stay visible during a new search; the loading view appears only when
  // there are none.
  if (search.isSearching && !search.found?.length) return <PageLoading text="Searching..." />;
  // A failure replaces the list even if found still holds people.
  if (search.hasFailed) {
    return (
      <PageNotice
        icon="cloud-offline-outline"
        text="The search could not be made. Check your connection."
        onRetry={search.searchNow}
      />
    );
  }
  // Rows are keyed by name, or by address for people without one, so a name must not occur twice
  // in found. With "handled", a button in a row reacts to the first tap while the keyboard is
  // open.
  return (
    <FlatList
      data={search.found}
      keyExtractor={({ name, address }) => name ?? address}
      keyboardShouldPersistTaps="handled"
      keyboardDismissMode="on-drag"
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

const createStyles = ({ spacing }: Theme) =>
  StyleSheet.create({
    list: { gap: spacing.sm, padding: spacing.md, paddingTop: spacing.sm },
  });
