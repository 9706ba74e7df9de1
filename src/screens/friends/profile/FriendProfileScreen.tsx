/*
 * Shows the profile of the friend named in the route, with actions to pay, message, mark or remove
 * them. The friend is taken from the live store on each render, so a change made through the store
 * shows up without being passed around. Actions that change the friend go to the store, and if one
 * fails, the error is logged and a dialog tells the user. The name check on opening runs in the
 * background and merely logs a warning.
 */
import {
  type NavigationProp,
  type RouteProp,
  useNavigation,
  useRoute,
} from '@react-navigation/native';
import { useEffect } from 'react';

import { IlumoProfileCard } from '@/components/names/IlumoProfileCard';
import { MovedName } from '@/components/names/MovedName';
import { UniversalHeader } from '@/components/shell/UniversalHeader';
import { Icon } from '@/components/ui/Icon';
import { RoundButton } from '@/components/ui/buttons/RoundButton';
import { CopyBox } from '@/components/ui/content/CopyBox';
import { PageNotice } from '@/components/ui/content/PageNotice';
import { Screen } from '@/components/ui/layout/Screen';
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import type { RouteParamList } from '@/navigation/routes';
import { showDialog } from '@/platform/dialogs/dialogs';
import { type Friend, findFriendByName } from '@/services/friends/friend';
import { useIsMessagingEnabled } from '@/stores/experimentalStore';
import { useFriendsStore, useSortedFriends } from '@/stores/friendsStore';
import { useThemeColors } from '@/theme/useTheme';
import { FAVOURITE_COLOR } from '@/screens/friends/FriendListItem';
import { PrivateNotes } from './PrivateNotes';
import { ProfilePage } from './ProfilePage';
import { type QuickAction, QuickActions, useExplorerAction } from './QuickActions';

const store = useFriendsStore.getState;

/** Returns an error handler that logs the error and shows the message. */
const reportError = (logText: string, message: string) => (error: unknown) => {
  console.error(logText, error);
  showDialog('Error', message);
};

export function FriendProfileScreen() {
  const { goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const { ilumoName } = useRoute<RouteProp<RouteParamList, 'FriendProfile'>>().params;
  // After a removal this finds nobody: the star leaves the header and the notice replaces the
  // profile.
  const friend = findFriendByName(useSortedFriends(), ilumoName);
  // The key gives another friend a fresh Profile, so that state held below it does not carry over
  // from one person to the next.
  return (
    <Screen>
      <UniversalHeader
        title={friend?.ilumoName ?? 'Friend Profile'}
        showBackButton
        onBackPress={goBack}
        showAccountSelector={false}
        rightAction={friend && <FavoriteButton friend={friend} />}
      />
      {friend ? (
        <Profile key={friend.id} friend={friend} />
      ) : (
        <PageNotice
          icon="alert-circle-outline"
          title="Friend not found"
          text="This friend may have been removed or is unavailable."
        />
      )}
    </Screen>
  );
}

function FavoriteButton({ friend: { ilumoName, isFavorite } }: { friend: Friend }) {
  const { text } = useThemeColors();
  // Calling reportError here only builds the handler. The dialog appears if the promise rejects.
  const toggle = () =>
    store()
      .toggleFavorite(ilumoName)
      .catch(
        reportError('Failed to toggle favorite:', 'Unable to update favorite status right now.'),
      );
  return (
    <RoundButton label="Favorite" isOn={isFavorite} onPress={toggle}>
      <Icon
        name={isFavorite ? 'star' : 'star-outline'}
        size={24}
        color={isFavorite ? FAVOURITE_COLOR : text}
      />
    </RoundButton>
  );
}

function Profile({ friend }: { friend: Friend }) {
  const { ilumoName, address, nameMovedTo, addedAt } = friend;
  // A failure is not shown, because the stored data on the page remains usable. The effect depends
  // on the name alone, so an updated friend object does not start another check.
  useEffect(() => {
    store()
      .refreshFriendProfile(ilumoName)
      .catch((error) => console.warn('Failed to check a friend:', error));
  }, [ilumoName]);
  // The moved-name card has three cases: undefined leaves it out, null shows it without an address
  // to choose, and an address offers that one under "Use". The friend keeps the old address until
  // the user chooses.
  return (
    <ProfilePage onRefresh={() => store().refreshFriendProfile(ilumoName)}>
      <IlumoProfileCard
        title="Friend Profile"
        address={address}
        ilumoProfile={{ ...friend, name: ilumoName }}
      />
      {nameMovedTo !== undefined && (
        <MovedName
          name={ilumoName}
          address={address}
          movedTo={nameMovedTo ?? undefined}
          action="Use"
          choices={nameMovedTo ? [nameMovedTo] : []}
          onChoose={() =>
            store()
              .followName(ilumoName)
              .catch(reportError('Failed to follow a name:', 'Unable to change the address.'))
          }
        />
      )}
      <QuickActions actions={useActions(friend)} />
      <DetailCard title="Account Details">
        <DetailRow label="Ilumo Name" value={ilumoName} />
        <CopyBox label="Primary Address" address={address} />
      </DetailCard>
      <DetailCard title="Activity">
        <DetailRow label="Added" value={addedAt ? new Date(addedAt).toLocaleString() : 'Unknown'} />
      </DetailCard>
      <PrivateNotes friend={friend} />
    </ProfilePage>
  );
}

/**
 * This calls hooks, two of them inside the returned array, so it must run on every render of
 * Profile and not behind a condition. The message action is left out when messaging is disabled.
 */
function useActions({ ilumoName, address }: Friend): QuickAction[] {
  const { navigate, goBack } = useNavigation<NavigationProp<RouteParamList>>();
  const openChat = () => navigate('Chat', { friendAddress: address, friendIlumoName: ilumoName });
  // With initial set to false, Send opens above the first screen of the Home stack, so going back
  // leads there even if that tab was not opened before.
  const send = () =>
    navigate('Home', {
      screen: 'Send',
      params: { recipient: address, label: ilumoName, isFriend: true },
      initial: false,
    });
  // The screen is left only once the removal has succeeded. As the second argument of then, the
  // handler covers the removal but not goBack.
  const remove = () =>
    store()
      .removeFriend(ilumoName)
      .then(goBack, reportError('Failed to remove friend:', 'Unable to remove friend.'));
  // Nothing is removed before the second button is pressed. A test picks that button by its
  // position, so the order counts.
  const askToRemove = () =>
    showDialog('Remove Friend', `Remove ${ilumoName} from your friends list?`, [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Remove', style: 'destructive', onPress: remove },
    ]);
  const message: QuickAction = { label: 'Message', icon: 'chatbubble-outline', onPress: openChat };
  return [
    ...(useIsMessagingEnabled() ? [message] : []),
    { label: 'Send', icon: 'paper-plane-outline', onPress: send },
    useExplorerAction(address),
    { label: 'Remove', icon: 'trash-outline', isDestructive: true, onPress: askToRemove },
  ];
}
