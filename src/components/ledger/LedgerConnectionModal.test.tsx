import Transport from '@ledgerhq/hw-transport';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { PropsWithChildren } from 'react';
import { AppState, Linking } from 'react-native';
import { SafeAreaProvider } from 'react-native-safe-area-context';

import type { LedgerLink, LedgerDiscoveryObserver } from '@/platform/ledger/link';
import { ledgerTransportService } from '@/services/ledger/transport/transportService';
import { defaultThemeContext, ThemeContext } from '@/theme/ThemeContext';
import { LedgerConnectionModal } from './LedgerConnectionModal';

jest.mock('@gorhom/bottom-sheet', () => jest.requireActual('@gorhom/bottom-sheet/mock'));
jest.mock('@/platform/ledger/ledgerTransports', () => ({ ledgerLinks: { ble: {}, usb: {} } }));

const { ledgerLinks } = jest.requireMock('@/platform/ledger/ledgerTransports');
const onConnected = jest.fn();
const onDisconnected = jest.fn();
let observer: LedgerDiscoveryObserver | undefined;
let open: jest.Mock;

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  open = jest.fn(async () => new Transport());
  const link: LedgerLink = {
    isSupported: async () => true,
    watch(given) {
      observer = given;
      return () => (observer = undefined);
    },
    openKnown: open,
  };
  Object.assign(ledgerLinks.usb, link);
  Object.assign(ledgerLinks.ble, { ...link, authorise: async () => true, watch: () => () => {} });
});
afterEach(async () => {
  await ledgerTransportService.disconnect();
  jest.restoreAllMocks();
  jest.clearAllMocks();
});

afterAll(() => ledgerTransportService.dispose());

const phone = {
  frame: { x: 0, y: 0, width: 390, height: 844 },
  insets: { top: 47, left: 0, right: 0, bottom: 34 },
};
const wrapper = ({ children }: PropsWithChildren) => (
  <ThemeContext.Provider value={defaultThemeContext}>
    <SafeAreaProvider initialMetrics={phone}>{children}</SafeAreaProvider>
  </ThemeContext.Provider>
);
const show = () =>
  render(
    <LedgerConnectionModal
      visible
      onClose={jest.fn()}
      onConnected={onConnected}
      onDisconnected={onDisconnected}
    />,
    { wrapper },
  );
const plugIn = () =>
  act(async () =>
    observer?.next({ type: 'add', device: { id: '1:2', name: 'Nano S', open: () => open() } }),
  );
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));

test('a device is selected, connected and disconnected, and each is reported once', async () => {
  await show();
  await plugIn();
  expect(screen.getByRole('button', { name: 'Connect' })).toBeDisabled();
  await press(/^Nano S/);
  await press('Connect');
  expect(await screen.findByText('Ledger device connected')).toBeOnTheScreen();
  expect(onConnected.mock.calls).toEqual([[expect.objectContaining({ id: '1:2' })]]);
  await press('Disconnect');
  expect(await screen.findByText('Device disconnected')).toBeOnTheScreen();
  expect(onDisconnected).toHaveBeenCalledTimes(1);
});

test('a device that is already connected can be disconnected, until it is unplugged', async () => {
  const { unmount } = await show();
  await plugIn();
  await unmount();
  await ledgerTransportService.connect('1:2', { transportType: 'usb' });
  await show();
  expect(screen.getByRole('button', { name: 'Disconnect' })).toBeOnTheScreen();
  await act(async () => observer?.next({ type: 'remove', id: '1:2' }));
  expect(screen.getByText('Ledger device disconnected')).toBeOnTheScreen();
  expect(onDisconnected).toHaveBeenCalledTimes(1);
});

test('missing permissions are explained, and a refused connection can be tried again', async () => {
  ledgerLinks.ble.authorise = async () => false;
  const { unmount } = await show();
  await waitFor(() =>
    expect(screen.getAllByText(/^Bluetooth permissions are required to discover/)).toHaveLength(2),
  );
  await plugIn();
  expect(screen.getByText(/enable Bluetooth for Zun Wallet/)).toBeOnTheScreen();
  const openSettings = jest.spyOn(Linking, 'openSettings').mockResolvedValue();
  await press('Open Settings');
  expect(openSettings).toHaveBeenCalledTimes(1);

  ledgerLinks.ble.authorise = ledgerLinks.ble.isAuthorised = async () => true;
  await act(async () => {
    for (const [event, listener] of jest.mocked(AppState.addEventListener).mock.calls)
      if (event === 'change') listener('active');
  });
  await waitFor(() => expect(screen.queryByText(/^Bluetooth permissions/)).toBeNull());

  open.mockRejectedValue(new Error('Permission denied by user for device'));
  await press(/^Nano S/);
  await press('Connect');
  expect(await screen.findByText(/^Permission denied\. To use your Ledger/)).toBeOnTheScreen();
  expect(screen.getByRole('button', { name: 'Connect' })).toBeEnabled();
  await unmount();
  expect(observer).toBeUndefined();
});

test('while a missing Ledger is being connected, another one can be used', async () => {
  await show();
  await plugIn();
  open.mockRejectedValue(new Error('Device not found'));
  await press(/^Nano S,/);
  await press('Connect');
  const other = new Transport();
  const device = { id: '1:3', name: 'Nano X', open: async () => other };
  await act(async () => observer?.next({ type: 'add', device }));
  await press(/^Nano X/);
  expect(screen.getByRole('button', { name: 'Connect' })).toBeEnabled();
  await press('Connect');
  expect(await screen.findByText('Ledger device connected')).toBeOnTheScreen();
  expect(onConnected.mock.calls).toEqual([[expect.objectContaining({ id: '1:3' })]]);
});

test('closing the sheet cancels the connection attempt', async () => {
  const cancel = jest.spyOn(ledgerTransportService, 'cancelConnect');
  const { unmount } = await show();
  await plugIn();
  open.mockRejectedValue(new Error('Device not found'));
  await press(/^Nano S/);
  await press('Connect');
  await unmount();
  expect(cancel).toHaveBeenCalled();
});
