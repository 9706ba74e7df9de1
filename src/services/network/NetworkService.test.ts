import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { NetworkId } from './networks';

const ZUN = 'zun-mainnet';
const ALGORAND = 'algorand-mainnet';

const { running, injectFault } = networkOnDevnet();
const instance = (networkId?: NetworkId) => running.NetworkService.getInstance(networkId);
const names = async () =>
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

test('names follow the active network, not the service made last', async () => {
  instance(ALGORAND);
  expect(await names()).toBe(true);
  await instance().switchNetwork(ALGORAND);
  expect(await names()).toBe(false);
  instance(ZUN);
  expect(await names()).toBe(false);
  await instance().switchNetwork(ZUN);
  expect(await names()).toBe(true);
});

test('an unknown network changes nothing', async () => {
  const testnet = 'testnet' as NetworkId;
  expect(() => instance(testnet)).toThrow('Network configuration not found for testnet');
  await expect(instance().switchNetwork(testnet)).rejects.toMatchObject({
    name: 'NetworkError',
    message: 'Failed to switch to testnet',
    networkId: testnet,
  });
  expect(instance().getCurrentNetworkId()).toBe(ZUN);
  expect(await names()).toBe(true);
});

test('health tells the node from the indexer', async () => {
  await expect(instance().checkNetworkHealth()).resolves.toMatchObject({
    isConnected: true,
    indexerHealth: true,
    algodHeight: running.devnet.world.chains.zun.lastRound,
  });
  await injectFault({ path: '/zun/algod/*', kind: 'dropped' });
  await expect(instance().checkNetworkHealth()).resolves.toMatchObject({
    isConnected: false,
    indexerHealth: true,
    algodHeight: 0,
  });
});
