/*
 * Lists the stored friends, favourites first, and narrows them down while the user types. The
 * typed text is local state that feeds both the filter and a link which carries the query to the
 * AddFriend screen. Friends and load status come from the friends store, whose functions also
 * serve pull-to-refresh and the retry after a failed load. Rows, buttons and the link lead on to
 * the other friend screens.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { Pressable, SectionList, StyleSheet, Text, View } from 'react-native';

import { useRefresh } from '@/components/hooks/useRefresh';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { Icon } from '@/components/ui/Icon';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import type { RouteParamList } from '@/navigation/routes';
import { type Friend, matchingFriends } from '@/services/friends/friend';
import { useFriendsStore, useSortedFriends } from '@/stores/friendsStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { FriendListItem } from './FriendListItem';
import { SearchField } from './SearchField';

export function FriendsScreen() {
  const { navigate } = useNavigation<NavigationProp<RouteParamList>>();
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  const [text, setText] = useState('');
  const sorted = useSortedFriends();
  const { friends, isInitialized, hasFailed, isLoading, initialize, refreshAllProfiles } =
    useFriendsStore();
  const { isRefreshing, refresh } = useRefresh(refreshAllProfiles);
  // Spaces alone count as no search: the full list stays and the link below is not shown.
  const query = text.trim();

  // The sorted order applies only without a query. Otherwise the order is the one matchingFriends
  // returns.
  const shown = query ? matchingFriends(friends, text) : sorted;
  // Filtering keeps the order within both groups. Three matches with one favourite give
  // "Favorites" with 1 and "Results" with 2. Empty groups are dropped because SectionList counts a
  // section's header as content, so with an empty section left in, the notice for an empty list
  // would not appear.
  const sections = [
    { title: 'Favorites', data: shown.filter(({ isFavorite }) => isFavorite) },
    {
      title: query ? 'Results' : 'All Friends',
      data: shown.filter(({ isFavorite }) => !isFavorite),
    },
  ].filter(({ data }) => data.length > 0);

  const addFriend = () => navigate('AddFriend');
  // Only the name is passed on. The profile screen looks the friend up in the store itself and so
  // follows later changes.
  const open = ({ ilumoName }: Friend) => navigate('FriendProfile', { ilumoName });

  // The order of the cases matters. After a failed load the list may be empty although friends are
  // stored, so the failure must win over "No friends found" and "No friends yet".
  const emptyNotice = hasFailed ? (
    <PageNotice
      icon="people-outline"
      text="Your friends could not be loaded."
      onRetry={initialize}
    />
  ) : query ? (
    <PageNotice icon="search" title="No friends found" text="Try a different search term" />
  ) : (
    <PageNotice
      icon="people-outline"
      title="No friends yet"
      text="Add friends by searching for their Ilumo name"
    >
      <GlassButton label="Add Friend" icon="person-add" onPress={addFriend} />
    </PageNotice>
  );

  // The notice waits until the store is initialized and idle, or "No friends yet" could flash up
  // during loading. The link appears for any query, even one that matches stored friends, since
  // the person sought may be someone else. With taps set to "handled", a row opens at the first
  // tap while the keyboard is up.
  return (
    <Screen>
      <UniversalHeader
        title="Friends"
        showAccountSelector={false}
        rightAction={
          <RoundButton label="My Profile" onPress={() => navigate('MyProfile')}>
            <Icon name="person-circle-outline" size={30} color={colors.text} />
          </RoundButton>
        }
      />
      <SearchField placeholder="Search friends" text={text} onChange={setText} />
      {query !== '' && (
        <Pressable
          accessibilityRole="button"
          style={styles.link}
          onPress={() => navigate('AddFriend', { initialQuery: query })}
        >
          <Icon name="person-add-outline" size={18} color={colors.primary} />
          <Text style={styles.linkText}>{`Search Ilumo for "${query}"`}</Text>
        </Pressable>
      )}
      <SectionList
        sections={sections}
        keyExtractor={({ id }) => id}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        stickySectionHeadersEnabled={false}
        contentContainerStyle={styles.list}
        refreshing={isRefreshing}
        onRefresh={refresh}
        ListEmptyComponent={isInitialized && !isLoading ? emptyNotice : undefined}
        renderSectionHeader={({ section: { title, data } }) => (
          <View style={styles.section}>
            <Text accessibilityRole="header" style={styles.sectionText}>
              {title}
            </Text>
            <Text style={styles.sectionText}>{data.length}</Text>
          </View>
        )}
        renderItem={({ item }) => <FriendListItem friend={item} onPress={open} />}
      />
      <View style={styles.floating}>
        <RoundButton
          label="Add a friend"
          backgroundColor={colors.buttonBackground}
          onPress={addFriend}
        >
          <Icon name="person-add" size={20} color={colors.buttonText} />
        </RoundButton>
      </View>
    </Screen>
  );
}

/**
 * The floating button lies outside the layout, over the end of the list, which is why the list
 * needs its bottom padding.
 */
const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    link: {
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      minHeight: 44,
      paddingHorizontal: spacing.lg,
    },
    linkText: { ...typography.bodySmall, flex: 1, fontWeight: '600', color: colors.primary },
    list: { paddingHorizontal: spacing.md, paddingBottom: 88 }, // the floating button must not cover the last row
    section: {
      flexDirection: 'row',
      justifyContent: 'space-between',
      paddingVertical: spacing.sm,
    },
    sectionText: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
    floating: { position: 'absolute', right: spacing.md, bottom: spacing.md },
  });
