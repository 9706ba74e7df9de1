import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import type { RouteParamList } from '@/navigation/routes';
import { ScreenStack } from './ScreenStack';

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const broken = new Set<string>();
const page = (text: string) =>
  function Page() {
    if (broken.has(text)) throw new Error(`No ${text}`);
    return <Text>{text}</Text>;
  };

const container = createNavigationContainerRef<RouteParamList>();

beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) jest.spyOn(console, level).mockReturnValue();
  broken.clear();
});

const open = () =>
  render(
    <NavigationContainer ref={container}>
      <ScreenStack
        name="settings"
        first="SettingsMain"
        screens={{
          SettingsMain: [['settings'], page('Settings')],
          AboutScreen: [['settings'], page('About')],
        }}
      />
    </NavigationContainer>,
  );

test('a screen that fails to render offers to go back and to retry, and the others still work', async () => {
  broken.add('About');
  await open();
  await act(async () => container.navigate('AboutScreen' as never));
  await screen.findByText('No About');
  await press('Go Back');
  await screen.findByText('Settings');
  expect(screen.queryByText('No About')).toBeNull();

  await act(async () => container.navigate('AboutScreen' as never));
  await press('Try Again');
  await screen.findByText('No About');
  broken.clear();
  await press('Try Again');
  await screen.findByText('About');
});

test('a first screen that fails to render has no back button, and is retried with new parameters', async () => {
  broken.add('Settings');
  await open();
  await screen.findByText('No Settings');
  expect(screen.queryByRole('button', { name: 'Go Back' })).toBeNull();

  broken.clear();
  await act(async () => container.setParams({ address: 'another' } as never));
  await screen.findByText('Settings');
});
