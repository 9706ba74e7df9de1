import { Platform } from 'react-native';
import { pushService } from './pushService';

const mockPhone = { badge: 2, listed: ['Ann: Lunch?', 'You received 5 ZUN'] };
jest.mock('expo-notifications', () => ({
  async setBadgeCountAsync(count: number) {
    const { OS }: typeof Platform = jest.requireActual('react-native').Platform;
    if (OS === 'ios') mockPhone.badge = count;
    else if (count === 0) mockPhone.listed = []; // `BadgeHelper.kt`
  },
}));

test('whoever opens the app by one notification still finds the others in the list of Android', async () => {
  jest.replaceProperty(Platform, 'OS', 'android');
  await pushService.clearBadge();
  expect(mockPhone.listed).toHaveLength(2);
});

test('the badge of an iPhone is cleared', async () => {
  jest.replaceProperty(Platform, 'OS', 'ios');
  await pushService.clearBadge();
  expect(mockPhone.badge).toBe(0);
});
