import { type NavigationProp, useNavigation, usePreventRemove } from '@react-navigation/native';
import { act } from '@testing-library/react-native';
import { useEffect } from 'react';

import { renderTabs } from '~/tests/support/renderTabs';
import { openOnTabRoot } from './openOnTabRoot';

type Params = Record<string, object | undefined>;
let navigation: NavigationProp<Params>;

const Empty = () => null;
function Friends() {
  const current = useNavigation<NavigationProp<Params>>();
  useEffect(() => void (navigation = current));
  return null;
}
function AtRisk() {
  usePreventRemove(true, () => {});
  return null;
}

test('after opening several screens in a row, only the last is open above the first one', async () => {
  const { navigation: container, openScreens } = await renderTabs({
    Friends: { FriendsList: Friends },
    Home: { HomeMain: Empty, Send: Empty, Receive: Empty, Backup: AtRisk },
  });
  const choose = (screen: string) => act(async () => openOnTabRoot(navigation, 'Home', screen));
  for (const screen of ['Send', 'Receive', 'Send', 'Send', 'Receive']) {
    await choose(screen);
    expect(openScreens('Home')).toEqual(['HomeMain', screen]);
  }

  await act(async () => container.navigate('Backup'));
  await act(async () => container.navigate('Friends'));
  await choose('Send');
  expect(container.getCurrentRoute()!.name).toBe('Backup');
});
