import { NavigationContainer } from '@react-navigation/native';
import { act, render, screen } from '@testing-library/react-native';

import type { RouteParamList } from '@/navigation/routes';
import { authStore } from '@/stores/auth/lockState';
import { darkTheme, lightTheme, type Theme } from '@/theme/theme';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { AppStack } from './AppStack';
import { navigationRef } from './navigationRef';

jest.mock('./start/startRoute', () => ({ readStartRoute: async () => 'Main' }));
jest.mock('./start/prepareStart', () => ({ MainTabNavigator: () => null }));
jest.mock('./rootScreens', () => ({
  rootScreens: {
    QRScanner: [['rootSheet'], () => null],
    AccountImportPreview: [['root'], () => null],
    WebView: [['root'], jest.requireActual('@/components/shell/DarkTop').DarkTop],
  },
}));

const openApp = (theme: Theme) =>
  render(
    <ThemeContext value={{ ...defaultThemeContext, theme }}>
      <NavigationContainer ref={navigationRef}>
        <AppStack />
      </NavigationContainer>
    </ThemeContext>,
  );
/** An iPhone asks the last screen that is no sheet. */
const style = () =>
  screen.container
    .queryAll(({ type, props }) => type === 'RNSScreen' && props.stackPresentation === 'push')
    .at(-1)!.props.statusBarStyle;
const open = (name: keyof RouteParamList) => act(async () => navigationRef.navigate(name as never));
const goBack = () => act(async () => navigationRef.goBack());
const setLocked = (isLocked: boolean) => act(async () => authStore.setState({ isLocked }));

test("the clock follows the app's theme, and not the phone's", async () => {
  await openApp(darkTheme);
  expect(style()).toBe('light');
  await openApp(lightTheme);
  expect(style()).toBe('dark');
});

test('the clock is light as long as there is black behind it', async () => {
  await openApp(lightTheme);
  await open('QRScanner');
  expect(style()).toBe('light');
  await open('AccountImportPreview'); // is a sheet, too
  expect(style()).toBe('light');
  await setLocked(true); // above everything
  expect(style()).toBe('dark');
  await setLocked(false);
  await goBack();
  await goBack();
  expect(style()).toBe('dark');

  await open('WebView');
  expect(style()).toBe('light');
  await open('AccountImportPreview');
  expect(style()).toBe('dark');
  await goBack();
  expect(style()).toBe('light');
  await goBack();
  expect(style()).toBe('dark');
});
