import { createNavigationContainerRef, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { BackHandler, Linking } from 'react-native';
import { Commands } from 'react-native-webview/lib/RNCWebViewNativeComponent';
import { InertView } from '@/components/ui/overlays/InertView';
import { authStore } from '@/stores/auth/lockState';
import { ThemedWebView } from './ThemedWebView';

const mockAnswer = jest.fn();
jest.mock('react-native-webview/lib/NativeRNCWebViewModule', () => ({
  __esModule: true,
  default: { shouldStartLoadWithLockIdentifier: (start: boolean) => mockAnswer(start) },
}));

beforeEach(() => jest.clearAllMocks());

test.each(['wc:7f6e@2?relay-protocol=irn', 'zun://settings', 'algorand://GD64', 'https://a.test/'])(
  "the page's link %s leaves the web view, whatever the phone says about its scheme",
  async (url) => {
    // On iOS this is false for all schemes that are not declared by the app, including its own
    jest.spyOn(Linking, 'canOpenURL').mockResolvedValue(false);
    const open = jest.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
    const page = 'https://discover.example/';
    await render(<ThemedWebView testID="page" source={{ uri: page }} />);
    const requestLoad = (address: string) =>
      fireEvent(screen.getByTestId('page'), 'shouldStartLoadWithRequest', {
        nativeEvent: { url: address, isTopFrame: true, mainDocumentURL: address },
      });
    await fireEvent(screen.getByTestId('page'), 'loadingStart', { nativeEvent: { url: page } });
    await fireEvent(screen.getByTestId('page'), 'loadingFinish', { nativeEvent: { url: page } });
    await requestLoad(`${page}apps`);
    expect(mockAnswer).toHaveBeenLastCalledWith(true);
    await requestLoad(url);
    expect(mockAnswer).toHaveBeenLastCalledWith(false);
    expect(open.mock.calls).toEqual([[url]]);
  },
);

// If the app is busy, Android doesn't wait for its answer, and it never asks about forms (`RNCWebViewClient.java`)
test.each([
  ['another site', 'loadingStart', 'https://imitation.example/'],
  ["another app's link", 'loadingError', 'wc:7f6e@2'],
])(
  '%s that was loaded without asking gives way to the page that was opened',
  async (_, event, url) => {
    const page = 'https://discover.example/';
    const onError = jest.fn();
    const options = { showLoadingOnlyOnce: true, onError };
    await render(<ThemedWebView testID="page" source={{ uri: page }} {...options} />);
    const send = (name: string, address: string) =>
      fireEvent(screen.getByTestId('page'), name, {
        nativeEvent: { url: address },
        persist() {},
        isDefaultPrevented: () => false,
      });
    const load = async (address: string) => {
      await send('loadingStart', address);
      await send('loadingFinish', address);
    };
    await load(page);
    await load(`${page}apps`);
    expect(screen.queryByText('Loading...')).toBeNull();
    await send(event, url);
    expect(screen.getByText('Loading...')).toBeTruthy(); // a new web view, with the page that was opened
    await load(page);
    expect(screen.queryByText('Loading...')).toBeNull();
    expect(onError).not.toHaveBeenCalled();
  },
);

/** Shows a page on a screen that another one can cover. */
async function openPage() {
  const container = createNavigationContainerRef<{ Page: undefined; Form: undefined }>();
  const Stack = createNativeStackNavigator<{ Page: undefined; Form: undefined }>();
  const app = (isCovered: boolean) => (
    <InertView isCovered={isCovered}>
      <NavigationContainer ref={container}>
        <Stack.Navigator>
          <Stack.Screen name="Page">
            {() => <ThemedWebView testID="page" source={{ uri: 'https://discover.example/' }} />}
          </Stack.Screen>
          <Stack.Screen name="Form">{() => null}</Stack.Screen>
        </Stack.Navigator>
      </NavigationContainer>
    </InertView>
  );
  const { rerender } = await render(app(false));
  return { container, cover: (isCovered: boolean) => rerender(app(isCovered)) };
}

test('a page that is covered by another screen cannot open links', async () => {
  const open = jest.spyOn(Linking, 'openURL').mockResolvedValue(undefined);
  const { container } = await openPage();
  const page = () => screen.getByTestId('page', { includeHiddenElements: true });
  const url = 'zun://GD64?amount=5000000';
  const requestLoad = () =>
    fireEvent(page(), 'shouldStartLoadWithRequest', {
      nativeEvent: { url, isTopFrame: true, mainDocumentURL: url },
    });
  await fireEvent(page(), 'loadingStart', { nativeEvent: { url: 'https://discover.example/' } });
  await act(async () => container.navigate('Form'));
  await requestLoad();
  expect(open).not.toHaveBeenCalled();
  await act(async () => container.goBack());
  await requestLoad();
  expect(open).toHaveBeenCalledTimes(1);
});

test.each(['contentProcessDidTerminate', 'renderProcessGone'])(
  'after %s the page loads again, but not without end if it crashes every time',
  async (event) => {
    const { container } = await openPage();
    const hidden = { includeHiddenElements: true };
    const page = () => screen.queryByTestId('page', hidden);
    const endProcess = () => fireEvent(page()!, event, { nativeEvent: {} });
    const expectToLoad = async () => {
      expect(screen.getByText('Loading...')).toBeTruthy();
      await fireEvent(page()!, 'loadingFinish', { nativeEvent: { url: 'https://a.example/' } });
      expect(screen.queryByText('Loading...')).toBeNull();
    };
    await expectToLoad();
    await endProcess(); // reported late: it ended in the background
    await expectToLoad();

    await act(async () => container.navigate('Form'));
    await endProcess();
    expect(page()).toBeNull(); // the system needs the memory
    await act(async () => container.goBack());
    await expectToLoad();

    await endProcess();
    expect(page()).toBeNull();
    await fireEvent.press(screen.getByRole('button', { name: 'Try Again' }));
    await expectToLoad();
    await endProcess();
    expect(page()).toBeNull();

    await act(async () => container.navigate('Form'));
    await act(async () => container.goBack());
    await expectToLoad();
  },
);

test("Android's back button goes back in the page, but not while something covers it", async () => {
  const handlers: (() => boolean | null | undefined)[] = [];
  jest.spyOn(BackHandler, 'addEventListener').mockImplementation((_, handler) => {
    handlers.push(handler as never);
    return { remove: () => void handlers.splice(handlers.indexOf(handler as never), 1) };
  });
  const goBack = jest.spyOn(Commands, 'goBack').mockReturnValue();
  /** Resolves to whether the page went back. */
  const pressBack = async () => {
    goBack.mockClear();
    await act(async () => void handlers.findLast((handle) => handle()));
    return goBack.mock.calls.length === 1;
  };
  const { container, cover } = await openPage();
  const load = (canGoBack: boolean) =>
    fireEvent(screen.getByTestId('page'), 'loadingStart', {
      nativeEvent: { url: 'https://discover.example/apps', canGoBack },
    });
  expect(await pressBack()).toBe(false);
  await load(true);
  expect(await pressBack()).toBe(true);

  await act(async () => container.navigate('Form'));
  expect(await pressBack()).toBe(false);
  expect(container.getCurrentRoute()!.name).toBe('Page');
  expect(await pressBack()).toBe(true);

  await cover(true); // as the menu and sheets do
  expect(await pressBack()).toBe(false);
  await cover(false);
  await act(async () => authStore.setState({ isLocked: true }));
  expect(await pressBack()).toBe(false);
  await act(async () => authStore.setState({ isLocked: false }));
  expect(await pressBack()).toBe(true);
  await load(false);
  expect(await pressBack()).toBe(false);
});
