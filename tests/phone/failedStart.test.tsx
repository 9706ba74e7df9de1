import { fireEvent, render, screen } from '@testing-library/react-native';
import type { ComponentType } from 'react';
import { AppRegistry, Platform, Text } from 'react-native';
import { startApp } from '@/app/start/startApp';
import { useUpdateStore } from '@/stores/updateStore';

jest.mock('expo-updates', () => ({ isEnabled: true }));

const App = () => <Text>Balances</Text>;

interface Code {
  id: string;
  isBroken: boolean;
  drawn: number;
  failed: number;
}

/**
 * What the sources of `expo-updates` and of React's host do with errors, on the system that the test is for. Each `open`
 * starts a new process, and gives what the person is left with.
 */
function installPhone(codes: Code[]) {
  let running!: Code;
  let hasDrawn = false;
  let isEnded = false;

  const launchable = () => codes.filter(({ drawn, failed }) => drawn > 0 || failed === 0).at(-1);

  async function load(): Promise<string> {
    running = launchable()!;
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
      ErrorUtils.getGlobalHandler()(error, true); // as the bundle does with what its first module throws
    }
    // The host has its surface started before it hears of the error
    const Root = register.mock.lastCall![1]() as ComponentType;
    const { toJSON, unmount } = await render(<Root />);
    if (toJSON()) {
      // Android tells of a view's first content only, an iPhone of each bundle's
      if (!hasDrawn || Platform.OS === 'ios') running.drawn += 1;
      hasDrawn = true;
    }
    if (!hasFailed) return screen.queryByText('Balances') ? id : 'failure page';
    await unmount();
    if (running.drawn === 0 && !(hasDrawn && Platform.OS === 'android')) running.failed += 1;
    isEnded = hasDrawn || running.drawn > 0 || !launchable();
    return isEnded ? 'nothing' : load();
  }

  return {
    open() {
      hasDrawn = false;
      return load();
    },
    reload: load,
  };
}

const code = (id: string, changes?: Partial<Code>): Code => ({
  id,
  isBroken: false,
  drawn: 0,
  failed: 0,
  ...changes,
});

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  Object.assign(globalThis, { __DEV__: false });
});

test('an update that can not be loaded gives way to the code before, at once or when the app is opened again', async () => {
  const codes = [code('installed'), code('good')];
  const phone = installPhone(codes);
  expect(await phone.open()).toBe('good');
  codes.push(code('bad', { isBroken: true }));
  expect(await phone.reload()).toBe('nothing');
  expect(await phone.open()).toBe('good');

  codes.push(code('worse', { isBroken: true }));
  expect(await phone.open()).toBe('good');
});

test.each([code('installed', { isBroken: true }), code('aged', { isBroken: true, drawn: 1 })])(
  'code that nothing can replace ends on a page that takes an update: %o',
  async (broken) => {
    const install = jest.fn(async () => {});
    useUpdateStore.setState({ checkForUpdate: async () => true, downloadAndInstall: install });
    const phone = installPhone([broken]);
    let seen = await phone.open();
    for (let opened = 1; seen === 'nothing' && opened < 3; opened += 1) seen = await phone.open();
    expect(seen).toBe('failure page');
    await fireEvent.press(await screen.findByRole('button', { name: 'Install the Update' }));
    expect(install).toHaveBeenCalledTimes(1);
  },
);
