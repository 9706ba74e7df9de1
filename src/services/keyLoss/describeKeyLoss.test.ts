import { mintCoins, rekey } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';
import { rekeyedAccount, watchKind, withOwnKind } from '@/services/model/ownAccount';
import type { OwnKind } from '@/services/model/types';

const { running, account, injectFault } = walletOnDevnet(
  'key',
  'pension',
  'rent',
  'free',
  'late',
  'undecided',
  'hasty',
  'remembered',
);
const at = (name: string) => person(name).address;

const named = (label: string, name: string) =>
  `${label} (${at(name).slice(0, 6)}...${at(name).slice(-4)})`;

/** The account records don't contain the rekeys, as no balances have been loaded. */
async function lossOf(name: string): Promise<string> {
  const { describeKeyLoss } = await import('./describeKeyLoss');
  const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
  return describeKeyLoss(account(name), AVAILABLE_NETWORKS, {});
}

beforeAll(async () => {
  const { updateAccountLabel } = await import('@/services/accounts/accountList');
  await updateAccountLabel(account('pension').id, 'Pension');
  await updateAccountLabel(account('rent').id, 'Rent');
  const { zun, algorand } = running.devnet.world.chains;
  for (const chain of [zun, algorand])
    for (const name of ['pension', 'rent', 'elsewhere']) mintCoins(chain, at(name), 5_000_000n);
  for (const name of ['pension', 'elsewhere']) rekey(algorand, at(name), at('key'));
  for (const chain of [zun, algorand]) rekey(chain, at('rent'), at('key'));
});

test('names a network that does not respond, as more accounts may depend on the key there', async () => {
  await injectFault({ kind: 'status', status: 400, path: '/algorand/*' });
  const loss = await lossOf('key');
  expect(loss).toContain(`rekeyed to it any more: ${named('Rent', 'rent')} on Zun Network.`);
  expect(loss).toContain('Algorand did not answer');
});

test.each([
  [
    'pension',
    ['zun-mainnet'],
    /^On Algorand .* rekeyed to Imported Account 1.* the recovery phrase of/,
  ],
  ['key', ['zun-mainnet', 'algorand-mainnet'], undefined],
])(
  'the recovery phrase of %s can be used on %j, and the other key is named',
  async (name, opensOn, other) => {
    const { describePhraseUse } = await import('./phraseUse');
    const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
    expect(await describePhraseUse(at(name), AVAILABLE_NETWORKS)).toEqual({
      opensOn,
      mayBeRekeyed: false,
      otherKeys: other ? [expect.stringMatching(other)] : [],
      unansweredWarnings: [],
    });
  },
);

test('names dependent accounts with their addresses, and with the network if it is only one', async () => {
  expect(await lossOf('key')).toContain(
    `rekeyed to it any more: ${named('Pension', 'pension')} on Algorand, ${named('Rent', 'rent')}.`,
  );
  expect(await lossOf('free')).toMatch(/nobody can spend what is in it any more\.$/);
});

test('does not mention the recovery phrase of an account that is rekeyed on all networks', async () => {
  const rent = await lossOf('rent');
  expect(rent).toContain(
    `On Zun Network and Algorand this account is rekeyed to ${named('Imported Account 1', 'key')}. There it`,
  );
  expect(rent).not.toContain('Without its recovery phrase');
  expect(await lossOf('pension')).toContain(
    'nobody can spend what is in it on Zun Network any more',
  );
});

test.each<[string, OwnKind]>([
  ['not in the wallet', watchKind],
  ['on a Ledger', { type: 'ledger', deviceId: 'usb', derivationIndex: 0, derivationPath: '' }],
  ['on a signer phone', { type: 'remote_signer', signerDeviceId: 'cold', pairedAt: '' }],
])('says which key opens a rekeyed account whose own key is %s', async (_, kind) => {
  const { describeKeyLoss } = await import('./describeKeyLoss');
  const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
  const elsewhere = {
    ...withOwnKind(account('free'), kind),
    id: 'elsewhere',
    address: at('elsewhere'),
  };
  expect(
    await describeKeyLoss(elsewhere, AVAILABLE_NETWORKS, { 'algorand-mainnet': 'signs' }),
  ).toBe(
    `\n\nOn Algorand this account is rekeyed to ${named('Imported Account 1', 'key')}. There it opens with the recovery phrase of that account, not with its own.`,
  );
});

test('no network is asked about a watch account, unless this wallet has the key that signs for it', async () => {
  const { describeKeyLoss } = await import('./describeKeyLoss');
  const { AVAILABLE_NETWORKS } = await import('@/services/network/networks');
  const watched = {
    ...withOwnKind(account('free'), watchKind),
    id: 'watched',
    address: at('elsewhere'),
  };
  const rekeyedTo = (name: string) =>
    rekeyedAccount(watched, { authAddress: at(name), canSign: false }); // a Ledger isn't always connected
  const ask = jest.spyOn(running.NetworkService.prototype, 'getNodeAccount');
  for (const record of [watched, rekeyedTo('stranger')])
    expect(await describeKeyLoss(record, AVAILABLE_NETWORKS, { 'zun-mainnet': 'lost' })).toBe('');
  expect(ask).not.toHaveBeenCalled();
  expect(await describeKeyLoss(rekeyedTo('key'), AVAILABLE_NETWORKS, {})).toContain(
    `is rekeyed to ${named('Imported Account 1', 'key')}`,
  );
});

describe('an account that was rekeyed when a network last answered', () => {
  const remember = async (authAddress: string) => {
    const { updateAccountMetadata } = await import('@/services/accounts/accountList');
    await updateAccountMetadata(account('remembered').id, (record) =>
      rekeyedAccount(record, { authAddress, canSign: true }),
    );
  };
  const unanswered = (path: string) => injectFault({ kind: 'status', status: 400, path });

  test.each([
    ['no network answers', '*'],
    ['the other one answers', '/algorand/*'],
  ])('may still need that key if %s', async (_, path) => {
    await remember(at('pension'));
    await unanswered(path);
    const loss = await lossOf('remembered');
    expect(loss).toContain(
      `This account was last known to be rekeyed to ${named('Pension', 'pension')}. Where it still is, it opens with the recovery phrase of that account, not with its own.\n\nWithout its recovery phrase or a backup, nobody can spend what is in it elsewhere any more.`,
    );
    expect(await lossOf('pension')).toContain(named('Imported Account 8', 'remembered'));
  });

  test('needs its own key if all networks say so, or if it was known to sign', async () => {
    expect(await lossOf('remembered')).not.toContain('last known');
    await remember(at('remembered'));
    await unanswered('*');
    expect(await lossOf('remembered')).toContain('nobody can spend what is in it any more.');
  });
});

test('includes rekeyings that are not confirmed yet', async () => {
  const { zun } = running.devnet.world.chains;
  mintCoins(zun, at('free'), 5_000_000n);
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  zun.isCongested = true;
  const waiting = jest
    .spyOn(running.NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  const rekeying = {
    fromAddress: at('free'),
    rekeyToAddress: at('pension'),
    networkId: 'zun-mainnet',
  };
  await TransactionService.sendRekeyTransaction(rekeying as never, account('free'), PIN);
  waiting.mockRestore();
  const possible = `On Zun Network, ${named('Imported Account 4', 'free')} may still be rekeyed to ${named('Pension', 'pension')} until `;
  expect(await lossOf('pension')).toContain(possible);
  // Its key may go at any moment, and until then it is needed
  const ownLoss = await lossOf('free');
  expect(ownLoss).toMatch(
    /may still be rekeyed to Pension \(.*\) until .* If that happens, it opens with the recovery/,
  );
  expect(ownLoss).toContain('nobody can spend what is in it any more');
  zun.isCongested = false;
});

const loadSending = async () => ({
  ...(await import('@/services/transactions/TransactionService')),
  ...(await import('@/services/transactions/send/journal/journal')),
});
const refuse = (status: number, message?: string) =>
  injectFault({ path: '*/algod/v2/transactions', method: 'POST', kind: 'status', status, message });
const clearFaults = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });

test('whoever has chosen another key since may still need the first one', async () => {
  const { TransactionService } = await loadSending();
  mintCoins(running.devnet.world.chains.zun, at('undecided'), 5_000_000n);
  await refuse(503);
  for (const name of ['rent', 'late']) {
    const rekeying = { fromAddress: at('undecided'), rekeyToAddress: at(name) };
    await TransactionService.sendRekeyTransaction(rekeying, account('undecided'), PIN);
  }
  await clearFaults();
  for (const name of ['rent', 'late'])
    expect(await lossOf(name)).toMatch(/Imported Account 6 .* may still be rekeyed to/);
});

describe('an account whose rekey is reversed on one network', () => {
  const reverseRekey = async () => {
    const { TransactionService } = await loadSending();
    const reversal = { fromAddress: at('rent'), networkId: 'zun-mainnet' } as const;
    return TransactionService.sendRekeyReverseTransaction(reversal, account('rent'), PIN);
  };

  test('may need its own key again, as long as the reversal can arrive', async () => {
    await refuse(503);
    expect((await reverseRekey()).status).toBe('unknown');
    await clearFaults();
    const loss = await lossOf('rent');
    expect(loss).toMatch(
      /On Zun Network the rekey may still be removed until .* If that happens, only its own recovery/,
    );
    expect(loss).toContain('nobody can spend what is in it on Zun Network any more');
    // Nor does it end because a node names a false round
    const fields = { 'last-round': 10 ** 9 };
    await injectFault({ path: '/zun/algod/v2/status', kind: 'altered', fields });
    expect(await lossOf('rent')).toMatch(/On Zun Network the rekey may still be removed\. /);
  });

  test('is not said to need it if the ledger has refused the reversal', async () => {
    const { journal } = await loadSending();
    await journal.clear();
    await refuse(400, 'TransactionPool.Remember: transaction X: overspend');
    expect((await reverseRekey()).status).toBe('refused');
    await clearFaults();
    expect(await lossOf('rent')).not.toContain('may still');
  });
});

test('a rekeying that was confirmed a moment ago is known, although the signer was looked up before', async () => {
  const { findSigner } = await import('@/services/secure/signers');
  const { zun } = running.devnet.world.chains;
  mintCoins(zun, at('late'), 5_000_000n);
  expect((await findSigner(at('late'), 'zun-mainnet')).authAddress).toBeUndefined();
  rekey(zun, at('late'), at('free'));
  expect(await lossOf('free')).toContain(`${named('Imported Account 5', 'late')} on Zun Network`);
});

test('a key is needed as soon as the wallet knows that it signs, although a node that is behind names another', async () => {
  const { TransactionService } = await loadSending();
  mintCoins(running.devnet.world.chains.zun, at('hasty'), 5_000_000n);
  const rekeyTo = async (name: string) => {
    const rekeying = { fromAddress: at('hasty'), rekeyToAddress: at(name) };
    return TransactionService.sendRekeyTransaction(rekeying, account('hasty'), PIN);
  };
  await refuse(503);
  await rekeyTo('rent');
  await clearFaults();
  // The first one is noted as expired a moment after the second one is noted as confirmed
  let now = Date.now();
  jest.spyOn(Date, 'now').mockImplementation(() => now++);
  expect(await rekeyTo('late')).toMatchObject({ status: 'confirmed' });
  jest
    .spyOn(running.NetworkService.prototype, 'getNodeAccount')
    .mockResolvedValue({ amount: 0n, minBalance: 0n, holdings: [], round: 1 });
  expect(await lossOf('late')).toMatch(/Imported Account 7 .* may still be rekeyed to/);
  expect(await lossOf('rent')).not.toContain('Imported Account 7');
  const { describeSigner } = await import('./describeSigner');
  expect(await describeSigner(at('hasty'), 'zun-mainnet')).toContain(
    `the key of ${named('Imported Account 5', 'late')} signs for Imported Account 7 now`,
  );
});

test('says that an offline phone can’t find dependent accounts', async () => {
  const { describeKeyLoss } = await import('./describeKeyLoss');
  expect(await describeKeyLoss(account('key'), [], {})).toMatch(
    /offline phone can’t find that out\.$/,
  );
});

test('the deletion of an account whose key is missing here reminds of the phone that has it', async () => {
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { hasKey } = AccountSecureStorage;
  const reading = jest.spyOn(AccountSecureStorage, 'hasKey');
  const loss = async (answer: () => Promise<boolean>) => {
    reading.mockImplementation(answer);
    return lossOf('free');
  };
  expect(await loss(async () => false)).toContain('old phone: it may hold the only key');
  const unreadable = async () => Promise.reject(new Error('The phone is locked'));
  for (const answer of [unreadable, () => hasKey(account('free').id)])
    expect(await loss(answer)).toContain('Its key is deleted from this phone.');
  reading.mockRestore();
});

test('finds dependent accounts in a large wallet in spite of the rate limit of the nodes', async () => {
  const { addWatchAccount } = await import('@/services/accounts/kinds/watchAccounts');
  for (let i = 0; i < 80; i++) await addWatchAccount({ address: at(`watched ${i}`) });
  const { zun } = running.devnet.world.chains;
  mintCoins(zun, at('watched 79'), 5_000_000n);
  rekey(zun, at('watched 79'), at('free'));
  for (const path of ['/zun/algod/*', '/algorand/algod/*'])
    await injectFault({ kind: 'status', status: 429, path, allowedPerSecond: 50 });
  const loss = await lossOf('free');
  expect(loss).toContain(`${named('Watch Account 80', 'watched 79')} on Zun Network`);
  expect(loss).not.toContain('did not answer');
});
