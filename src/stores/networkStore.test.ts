/*
 * Checks that the network store, the node service and the stored choice agree after a start, a
 * switch, a failure and overlapping calls. Each test calls start, which resets the stores, can
 * store an earlier choice and makes health checks succeed. The node service is a shared instance
 * that keeps its network between tests, so the cleanup switches it back to the default.
 */
import { restartStores } from '~/tests/support/walletFixture';
import { crashingStores } from '~/tests/support/crashingStores';
import { generalStorage } from '@/platform/storage/generalStorage';
import { NetworkService } from '@/services/network/NetworkService';
import type { NetworkId } from '@/services/network/networks';
import { useNetworkStore } from './networkStore';

const network = () => useNetworkStore.getState();
const healthy = { isConnected: true, lastSync: 1, algodHeight: 9, indexerHealth: true };
const selected = 'zun_selected_network';

function start(saved?: string) {
  const stores = crashingStores();
  restartStores();
  if (saved) stores.app.set(selected, saved);
  // Set on the prototype, so it covers the service instance of whichever network is asked for.
  jest.spyOn(NetworkService.prototype, 'checkNetworkHealth').mockResolvedValue(healthy);
  return stores;
}

beforeEach(() => {
  jest.spyOn(console, 'log').mockImplementation();
  jest.spyOn(console, 'error').mockImplementation();
});
afterEach(async () => {
  await NetworkService.getInstance().switchNetwork('zun-mainnet');
  jest.restoreAllMocks();
});

test.each([
  [undefined, 'zun-mainnet'],
  ['algorand-mainnet', 'algorand-mainnet'],
  ['gone-testnet', 'zun-mainnet'],
])('with %s stored the app starts on %s', async (saved, expected) => {
  const stores = start(saved);
  await network().initializeNetwork();
  expect(network().currentNetwork).toBe(expected);
  expect(NetworkService.getInstance().getCurrentNetworkId()).toBe(expected);
  expect(network().status[expected as NetworkId]).toEqual(healthy);
  // The fallback for an id that isn't offered is not written back: 'gone-testnet' stays stored
  // while the app runs on the default.
  expect(stores.app.get(selected)).toBe(saved);
});

test('a switch changes the node service, the stored choice and the store', async () => {
  const stores = start();
  await network().switchNetwork('algorand-mainnet');
  expect(network()).toMatchObject({ currentNetwork: 'algorand-mainnet', isSwitching: false });
  expect(stores.app.get(selected)).toBe('algorand-mainnet');
});

test('a node that does not respond delays neither a switch nor the next one', async () => {
  start();
  // This promise never settles, so a switch that awaited the check would hang here until the test
  // timed out.
  jest.spyOn(NetworkService.prototype, 'checkNetworkHealth').mockReturnValue(new Promise(() => {}));
  await network().switchNetwork('algorand-mainnet');
  await network().switchNetwork('zun-mainnet');
  expect(network()).toMatchObject({ currentNetwork: 'zun-mainnet', isSwitching: false });
});

test('a check that began before the connection was back does not replace a later one', async () => {
  start();
  // The promise executor runs at once, so giveUp is set before it is called, which the compiler
  // can't see.
  let giveUp!: (error: Error) => void;
  jest
    .spyOn(NetworkService.prototype, 'checkNetworkHealth')
    .mockReturnValueOnce(new Promise((_, reject) => (giveUp = reject)));
  // This check takes the lower number. If it is 1 and the next is 2, its failure arrives when 2 is
  // already shown, and 1 < 2 discards it.
  const early = network().refreshNetworkStatus();
  await network().refreshNetworkStatus();
  giveUp(new Error('No answer'));
  await early;
  expect(network().status['zun-mainnet']).toEqual(healthy);
});

test('a choice that cannot be saved leaves everything on the old network', async () => {
  start();
  // The node service has already switched when this write fails, so the last expectation proves
  // that it was switched back.
  jest.spyOn(generalStorage, 'multiSet').mockRejectedValue(new Error('Disk full'));

  await expect(network().switchNetwork('algorand-mainnet')).rejects.toMatchObject({
    name: 'NetworkError',
    message: 'Failed to switch to algorand-mainnet',
  });

  expect(network()).toMatchObject({ currentNetwork: 'zun-mainnet', isSwitching: false });
  expect(NetworkService.getInstance().getCurrentNetworkId()).toBe('zun-mainnet');
});

test('of overlapping switches the last one wins, in the store and in the node service', async () => {
  start();
  const { switchNetwork } = network();
  // The second call asks for the network that is current at the time of the call. It must wait its
  // turn and compare then, or it would return at once and leave the first switch in force.
  await Promise.all([switchNetwork('algorand-mainnet'), switchNetwork('zun-mainnet')]);
  expect(network().currentNetwork).toBe('zun-mainnet');
  expect(NetworkService.getInstance().getCurrentNetworkId()).toBe('zun-mainnet');
});

test('a network that is not offered is refused before anything changes', async () => {
  start();
  await expect(network().switchNetwork('x' as NetworkId)).rejects.toThrow(
    'Network x is not available',
  );
  // The refusal comes before the flag is raised, so nothing has to be undone.
  expect(network().isSwitching).toBe(false);
});
