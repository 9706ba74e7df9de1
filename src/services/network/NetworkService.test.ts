import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from './networks';

const ZUN = 'zun-mainnet';
const ALGORAND = 'algorand-mainnet';

const { running, injectFault } = networkOnDevnet();
const instance = (networkId?: NetworkId) => running.NetworkService.getInstance(networkId);
const areNamesEnabled = async () =>
  (await import('./names/ilumo')).IlumoService.getInstance().isServiceEnabled();

beforeEach(() => instance().switchNetwork(ZUN));

test('without an id the instance follows the active network', async () => {
  const service = instance();
  expect(instance(ZUN)).toBe(service);
  expect(service.getCurrentNetworkId()).toBe(ZUN);

  await service.switchNetwork(ALGORAND);
  expect(instance()).toBe(service);
  expect(instance(ALGORAND)).toBe(service);
  expect(instance(ZUN)).not.toBe(service);
  expect(instance(ZUN).getCurrentNetworkId()).toBe(ZUN);
  expect(service.isFeatureAvailable('lodan')).toBe(false);
  expect(service.isFeatureAvailable('toString' as 'lodan')).toBe(false);
});

test('the name service depends on the active network, not on the last created instance', async () => {
  instance(ALGORAND);
  expect(await areNamesEnabled()).toBe(true);
  await instance().switchNetwork(ALGORAND);
  expect(await areNamesEnabled()).toBe(false);
  instance(ZUN);
  expect(await areNamesEnabled()).toBe(false);
  await instance().switchNetwork(ZUN);
  expect(await areNamesEnabled()).toBe(true);
});

test('switching to an unknown network fails and changes nothing', async () => {
  const testnet = 'testnet' as NetworkId;
  expect(() => instance(testnet)).toThrow('Network configuration not found for testnet');
  await expect(instance().switchNetwork(testnet)).rejects.toMatchObject({
    name: 'NetworkError',
    message: 'Failed to switch to testnet',
    networkId: testnet,
  });
  expect(instance().getCurrentNetworkId()).toBe(ZUN);
  expect(await areNamesEnabled()).toBe(true);
});

test('the health check reports the node and the indexer separately', async () => {
  const { lastRound } = running.devnet.world.chains.zun;
  const healthy = await instance().checkNetworkHealth();
  expect(healthy).toMatchObject({ isConnected: true, indexerHealth: true });
  expect(healthy.algodHeight).toBeGreaterThanOrEqual(lastRound); // a round may end meanwhile
  await injectFault({ path: '/zun/algod/*', kind: 'dropped' });
  await expect(instance().checkNetworkHealth()).resolves.toMatchObject({
    isConnected: false,
    indexerHealth: true,
    algodHeight: 0,
  });
});
