import { endow, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { walletOnDevnet } from '~/tests/support/walletOnDevnet';

const { running, account, trouble } = walletOnDevnet('key', 'pension', 'rent', 'free');
const at = (name: string) => person(name).address;

/** None of the records knows of a rekey: the account list was never opened. */
async function lossOf(name: string): Promise<string> {
  const { describeKeyLoss } = await import('./keyLoss');
  const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
  return describeKeyLoss(account(name), AVAILABLE_NETWORKS);
}

beforeAll(async () => {
  const { updateAccountLabel } = await import('@/services/accounts/accountList');
  await updateAccountLabel(account('pension').id, 'Pension');
  await updateAccountLabel(account('rent').id, 'Rent');
  const { zun, algorand } = running.devnet.world.chains;
  for (const chain of [zun, algorand])
    for (const name of ['pension', 'rent']) endow(chain, at(name), 5_000_000n);
  rekey(algorand, at('pension'), at('key'));
  for (const chain of [zun, algorand]) rekey(chain, at('rent'), at('key'));
});

test('a network that does not answer may hide what depends on a key, and is named', async () => {
  await trouble({ kind: 'status', status: 400, path: '/algorand/*' });
  const loss = await lossOf('key');
  expect(loss).toContain('rekeyed to it (Rent on Zun Network), any more');
  expect(loss).toContain('Algorand did not answer');
});

test('a phrase that opens nothing on a network names the one that does', async () => {
  const { describePhraseUse } = await import('./phraseUse');
  const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
  expect(await describePhraseUse(at('pension'), AVAILABLE_NETWORKS)).toEqual({
    isMasterKey: false,
    notes: [
      expect.stringMatching(
        /^On Algorand .* rekeyed to Imported Account 1.* the recovery phrase of/,
      ),
    ],
  });
  const ofKey = { isMasterKey: true, notes: [] };
  expect(await describePhraseUse(at('key'), AVAILABLE_NETWORKS)).toEqual(ofKey);
});

test('what depends on a key is named, with its network where it is only one', async () => {
  expect(await lossOf('key')).toContain('rekeyed to it (Pension on Algorand, Rent), any more');
  expect(await lossOf('free')).toMatch(/nobody can sign for it any more\.$/);
});

test('a wallet with more accounts than a network takes questions about in a second is still told the truth', async () => {
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  for (let i = 0; i < 80; i++) await addWatchAccount({ address: at(`watched ${i}`) });
  const { zun } = running.devnet.world.chains;
  endow(zun, at('watched 79'), 5_000_000n);
  rekey(zun, at('watched 79'), at('free'));
  for (const path of ['/zun/algod/*', '/algorand/algod/*'])
    await trouble({ kind: 'status', status: 429, path, sparing: 50 });
  const loss = await lossOf('free');
  expect(loss).toContain('rekeyed to it (Watch Account 80 on Zun Network), any more');
  expect(loss).not.toContain('did not answer');
});
