import { people } from '~/devnet/seed/inhabitants';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

const { running } = networkOnDevnet();

test('the account list asks each network once for an account, however many assets that has', async () => {
  const { useWalletStore } = await import('@/stores/walletStore');
  const wallet = useWalletStore.getState;
  const { address } = people.alice;
  const { id } = await wallet().addWatchAccount({ address });
  const { fetch } = globalThis;
  const asked: string[] = [];
  jest.spyOn(globalThis, 'fetch').mockImplementation((url, options) => {
    asked.push(String(url).replace(running.devnet.url, ''));
    return fetch(url, options);
  });

  await wallet().loadAccountBalance(id);
  while (!wallet().accountStates[id]!.control['zun-mainnet'])
    await new Promise((resolve) => setTimeout(resolve, 10));

  const { zun } = running.devnet.world.chains;
  expect(wallet().accountStates[id]!.balance!.amount).toBe(zun.ledger.balance(address));
  const withoutAssets = `accounts/${address}?exclude=all`;
  expect(asked).toEqual(['zun', 'algorand'].map((key) => `/${key}/algod/v2/${withoutAssets}`));
});
