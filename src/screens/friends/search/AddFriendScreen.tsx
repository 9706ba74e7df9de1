/*
 * Finds people by name and adds them as friends, optionally starting from a query given by the
 * route. The outer component only reads that query and restarts the inner one when it changes. The
 * inner one connects the search state to the field and the list, and draws a row whose right side
 * depends on the person's standing. Adding goes through useFriendship, which blocks further adds
 * until the current one ends and reports errors.
 */
import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';

import { useScaledWidth } from '@/components/hooks/useScaledWidth';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { Icon } from '@/components/ui/Icon';
import { Screen } from '@/components/ui/layout/Screen';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { useFriendsStore } from '@/stores/friendsStore';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { SearchField } from '@/screens/friends/SearchField';
import { ContactPicture } from '@/components/names/ContactPicture';
import { isNoAddress, usePeopleSearch } from '@/components/names/usePeopleSearch';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { ListRow } from '@/components/ui/rows/ListRow';
import { NOT_THEIR_NAME } from '@/services/friends/friend';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { findPeople, type Person } from '@/services/friends/people';
import { SearchResults } from './SearchResults';
import { useFriendship } from './useFriendship';

export function AddFriendScreen() {
  // The route can be opened without parameters, in which case the search starts without a query.
  const initialQuery = useRoute<RouteProp<RouteParamList, 'AddFriend'>>().params?.initialQuery;
  // The key remounts the component when the route brings another query. Without it, a screen that
  // is already open would keep the state it began with, including the old text.
  return <AddFriend key={initialQuery} initialQuery={initialQuery} />;
}

function AddFriend({ initialQuery }: { initialQuery?: string }) {
  const { navigate, goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const search = usePeopleSearch(findPeople, initialQuery, isNoAddress);
  const { isFriend, changingName, change } = useFriendship();
  // The width is the scaled one. At 340 the Add button has its icon, at 339 only its text.
  const hasRoom = useScaledWidth() >= 340; // for an icon beside a whole address

  async function add(name: string) {
    // The profile is opened with the name as the store returned it, not with the one from the
    // search result, so that the route refers to the saved record. If addFriend rejects, the
    // dialog is skipped and change shows the error.
    const { ilumoName } = await useFriendsStore.getState().addFriend(name);
    showDialog('Friend Added', `${name} has been added to your friends!`, [
      { text: 'View Profile', onPress: () => navigate('FriendProfile', { ilumoName }) },
      { text: 'OK' },
    ]);
  }

  // There are three kinds of row. A person whose name was lost shows a warning, has nothing on the
  // right and opens the friend's profile when pressed. An existing friend has a badge, and anyone
  // else has an Add button. The lost name is tested first, so such a person is not offered for
  // adding even when isFriend is false. The button's accessibility label includes the name, since
  // "Add" alone would sound the same in every row.
  const row = ({ name = '', address, avatar, hasLostName }: Person) => (
    <ListRow
      picture={<ContactPicture address={address} avatar={avatar} size={48} />}
      title={name}
      subtitle={formatAddress(address)}
      caption={hasLostName && NOT_THEIR_NAME}
      isCode
      onPress={hasLostName && (() => navigate('FriendProfile', { ilumoName: name }))}
      right={
        hasLostName ? undefined : isFriend(name) ? (
          <FriendBadge />
        ) : (
          <GlassButton
            size="sm"
            label="Add"
            icon={hasRoom ? 'person-add' : undefined}
            accessibilityLabel={`Add ${name}`}
            loading={changingName === name}
            disabled={changingName !== undefined}
            onPress={() => change(name, () => add(name), 'Failed to add friend')}
          />
        )
      }
    />
  );

  // The busy sign of the field is limited to searches that already have results to show, because
  // an empty page gets the loading view of SearchResults instead.
  return (
    <Screen>
      <UniversalHeader
        title="Add Friend"
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
      />
      <SearchField
        placeholder="Enter Ilumo name"
        autoFocus
        text={search.text}
        onChange={search.setText}
        isBusy={search.isLoading && !!search.found?.length}
      />
      <SearchResults
        search={search}
        initialNotice={{
          title: 'Search for Friends',
          text: 'Enter an Ilumo name to find users and add them as friends',
        }}
        notFoundText="No Ilumo names match your search. Make sure the name is spelled correctly."
        renderPerson={row}
      />
    </Screen>
  );
}

/**
 * Takes the place of the Add button, so a friend cannot be added a second time from the list.
 */
function FriendBadge() {
  const styles = useThemedStyles(createStyles);
  return (
    <View style={styles.badge}>
      <Icon name="checkmark-circle" size={18} color={useThemeColors().success} />
      <Text style={styles.badgeText}>Friend</Text>
    </View>
  );
}

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    badge: { flexDirection: 'row', alignItems: 'center', gap: spacing.xs, padding: spacing.sm },
    badgeText: { ...typography.bodySmall, fontWeight: '600', color: colors.textSecondary },
  });
