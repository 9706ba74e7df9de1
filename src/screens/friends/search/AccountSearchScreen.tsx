/*
 * Lets the user search for accounts and either open one or change whether it is a friend. The
 * search state feeds both the field and the result list, and the list calls back here to draw each
 * person. Friend changes pass through useFriendship, which runs the work, marks the name being
 * changed and shows a dialog if it fails. The success dialogs are shown here, after the store has
 * finished.
 */
import { type NavigationProp, useNavigation } from '@react-navigation/native';

import { ContactPicture } from '@/components/names/ContactPicture';
import { usePeopleSearch } from '@/components/names/usePeopleSearch';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { GlassButton } from '@/components/ui/buttons/GlassButton';
import { Screen } from '@/components/ui/layout/Screen';
import { ListRow } from '@/components/ui/rows/ListRow';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { NOT_THEIR_NAME } from '@/services/friends/friend';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { useFriendsStore } from '@/stores/friendsStore';
import { useThemeColors } from '@/theme/useTheme';
import { quoteText } from '@/utils/sanitizeText';
import { SearchField } from '@/screens/friends/SearchField';
import { findAccounts, type Person } from '@/services/friends/people';
import { SearchResults } from './SearchResults';
import { useFriendship } from './useFriendship';

async function toggleFriend(name: string) {
  const { getFriend, addFriend, removeFriend } = useFriendsStore.getState();
  // The store is asked at the time of the tap rather than trusting the label on the button, so the
  // action fits the current list of friends.
  if (getFriend(name)) {
    // Awaiting before the dialog matters: if the store rejects, the success message is skipped and
    // the error travels to change, which reports it.
    await removeFriend(name);
    showDialog('Friend Removed', `${name} has been removed from your friends.`);
  } else {
    await addFriend(name);
    showDialog('Friend Added', `${name} has been added to your friends!`);
  }
}

export function AccountSearchScreen() {
  const { navigate, goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const { error } = useThemeColors();
  const search = usePeopleSearch(findAccounts);
  const { isFriend, changingName, change } = useFriendship();

  // A person without a name gets the formatted address as title, no subtitle and no friend button,
  // since friends are kept by name. When the name has been lost, that warning takes the place of
  // the bio. While one change runs, the friend buttons of the other cards are disabled too, but
  // only the card whose name matches changingName shows the loading state.
  const card = ({ name, address, avatar, bio, hasLostName }: Person) => (
    <>
      <ListRow
        picture={<ContactPicture address={address} avatar={avatar} size={48} />}
        title={name ?? formatAddress(address)}
        subtitle={name && formatAddress(address)}
        caption={hasLostName ? NOT_THEIR_NAME : quoteText(bio)}
        isCode
        onPress={() => navigate('AccountInfo', { address })}
      />
      {name !== undefined && (
        <GlassButton
          {...(isFriend(name)
            ? { label: 'Remove Friend', icon: 'person-remove', variant: 'secondary', tint: error }
            : { label: 'Add to Friends', icon: 'person-add' })}
          fullWidth
          loading={changingName === name}
          disabled={changingName !== undefined}
          onPress={() => change(name, () => toggleFriend(name), 'Operation failed')}
        />
      )}
    </>
  );

  // The field shows its busy sign only when results are already on screen. With none,
  // SearchResults fills the page with its own loading view, so the two do not appear together. The
  // Search button rejects a text of spaces only, because the text is trimmed before the test.
  return (
    <Screen>
      <UniversalHeader
        title="Search Accounts"
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
      />
      <SearchField
        placeholder="Address or Ilumo name"
        autoFocus
        text={search.text}
        onChange={search.setText}
        isBusy={search.isLoading && !!search.found?.length}
        onSubmit={search.searchNow}
      >
        <GlassButton
          size="sm"
          label="Search"
          disabled={search.isSearching || !search.text.trim()}
          onPress={search.searchNow}
        />
      </SearchField>
      <SearchResults
        search={search}
        initialNotice={{
          title: 'Search for Accounts',
          text: 'Enter an Algorand address or Ilumo name to find users and view their profiles',
        }}
        notFoundText="We couldn't find any accounts matching your search"
        renderPerson={card}
      />
    </Screen>
  );
}
