import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentType } from 'react';
import { AppRegistry, Platform, Text } from 'react-native';
import { startApp } from '@/app/start/startApp';
import { useUpdateStore } from '@/stores/updateStore';

jest.mock('expo-updates', () => ({ __esModule: true, isEnabled: true }));

const App = () => <Text>Balances</Text>;

/** The installed code or an update, with the numbers of its successful and failed starts. */
interface Bundle {
  id: string;
  isBroken: boolean;
  successes: number;
  failures: number;
}

/**
 * Simulates how `expo-updates` and React Native's host handle errors at the start, according to their source code.
 * `open` starts a new process, `reload` doesn't. Both return what the user sees in the end.
 */
function simulatePhone(bundles: Bundle[]) {
  let running!: Bundle;
  let hasRendered = false;

  const findLaunchable = () =>
    bundles.filter(({ successes, failures }) => successes > 0 || failures === 0).at(-1);

  async function load(): Promise<string> {
    running = findLaunchable()!;
    const { id, isBroken } = running;
    const isEmbeddedLaunch = id === 'installed';
    Object.assign(jest.requireMock('expo-updates'), { updateId: id, isEmbeddedLaunch });
    let hasFailed = false;
    ErrorUtils.setGlobalHandler((_error, isFatal) => (hasFailed ||= Boolean(isFatal)));
    const register = jest.spyOn(AppRegistry, 'registerComponent');
    try {
      startApp(() => {
        if (isBroken) throw new Error(`${id} can't be loaded`);
        return App;
      });
    } catch (error) {
      ErrorUtils.getGlobalHandler()(error, true); // as Metro's runtime does with an error of the first module
    }
    // The host renders the root component before it handles the error
    const Root = register.mock.lastCall![1]() as ComponentType;
    const { toJSON, unmount } = await render(<Root />);
    if (toJSON()) {
      // Android reports only the first content of a process, iOS that of each bundle
      if (!hasRendered || Platform.OS === 'ios') running.successes += 1;
      hasRendered = true;
    }
    if (!hasFailed) return screen.queryByText('Balances') ? id : 'failure page';
    await unmount();
    if (running.successes === 0 && !(hasRendered && Platform.OS === 'android'))
      running.failures += 1;
    const isClosed = hasRendered || running.successes > 0 || !findLaunchable();
    return isClosed ? 'closed' : load();
  }

  return {
    open() {
      hasRendered = false;
      return load();
    },
    reload: load,
  };
}

const bundle = (id: string, changes?: Partial<Bundle>): Bundle => ({
  id,
  isBroken: false,
  successes: 0,
  failures: 0,
  ...changes,
});

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  Object.assign(globalThis, { __DEV__: false });
});

test('an update that fails to load is rolled back, at once or when the app is opened again', async () => {
  const bundles = [bundle('installed'), bundle('good')];
  const phone = simulatePhone(bundles);
  expect(await phone.open()).toBe('good');
  bundles.push(bundle('bad', { isBroken: true }));
  expect(await phone.reload()).toBe('closed');
  expect(await phone.open()).toBe('good');

  bundles.push(bundle('worse', { isBroken: true }));
  expect(await phone.open()).toBe('good');
});

test.each([
  bundle('installed', { isBroken: true }),
  bundle('used before', { isBroken: true, successes: 1 }),
])(
  'if broken code can not be rolled back, the failure page offers an update: %o',
  async (broken) => {
    const install = jest.fn(async () => {});
    useUpdateStore.setState({ checkForUpdate: async () => true, downloadAndInstall: install });
    const phone = simulatePhone([broken]);
    let shown = await phone.open();
    for (let opened = 1; shown === 'closed' && opened < 3; opened += 1) shown = await phone.open();
    expect(shown).toBe('failure page');
    await fireEvent.press(await screen.findByRole('button', { name: 'Install the Update' }));
    expect(install).toHaveBeenCalledTimes(1);
  },
);
