import { person } from '~/devnet/people';
import { messagingKeys } from '~/tests/support/referenceMessenger';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';

jest.mock('@/utils/async/wait', () => ({ wait: async () => {} }));

const { running, account, injectFault } = walletOnDevnet('alice');

test('a messaging key is registered once while the indexer lags, and again after another one has replaced it', async () => {
  const { registerMessagingKey } = await import('./keyRegistry');
  const chain = running.devnet.world.chains.zun;
  const { address } = account('alice');
  const register = (name: string) =>
    registerMessagingKey(messagingKeys(person(name)).publicKey, { address }, PIN);
  const before = chain.history.of(address).length;
  const registrations = () => chain.history.of(address).length - before;

  chain.indexerLag = 1000;
  await injectFault({ path: '*/v2/transactions', method: 'POST', kind: 'responseLost', times: 1 });
  await injectFault({ path: '*/pending/*', kind: 'status', status: 404, times: 30 });
  await expect(register('alice')).rejects.toThrow('it cannot be sent twice');
  await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
  await register('alice');
  expect(registrations()).toBe(1);

  chain.indexerLag = 0;
  for (const name of ['bob', 'alice', 'bob', 'alice', 'alice']) await register(name);
  expect(registrations()).toBe(5);

  // Without an answer nobody knows which key is registered
  await injectFault({ path: '/backend/*', kind: 'status', status: 500 });
  await injectFault({ path: '/zun/indexer/*', kind: 'status', status: 400 });
  await expect(register('bob')).rejects.toThrow();
  expect(registrations()).toBe(5);
});
