/*
 * Runs the rekey lookups of the network service against a local chain on which one account has
 * been rekeyed to another. The tests share that chain and a clock of their own: they move the
 * clock to let answers grow old, and call trouble to make certain paths fail. An answer that still
 * arrives then must come from memory.
 */
import { fund, transaction } from '../../../devnet/actions';
import { person } from '../../../devnet/people';
import { TransactionType } from 'algosdk';
import { networkOnDevnet } from '../../../tests/networkOnDevnet';

const { running, trouble } = networkOnDevnet();
const network = () => running.NetworkService.getInstance('zun-mainnet');
const me = person('a rekeyed person').address;
const signer = person('bob').address;
const signs = { isRekeyed: true, authAddress: signer };

/**
 * Shared by all tests and only ever moved forward.
 */
let now = Date.now();
let rekeyedAt: number;

beforeAll(() => {
  const chain = running.devnet.world.chains.zun;
  fund(chain, me, 5_000_000n);
  const rekeying = transaction(chain, {
    type: TransactionType.pay,
    sender: me,
    rekeyTo: signer,
    paymentParams: { receiver: me, amount: 0 },
  });
  // The chain counts in seconds, the service in milliseconds.
  rekeyedAt = chain.apply([rekeying])[0]!.timestamp * 1000;
});
beforeEach(() => {
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  now += 60_000; // whatever an earlier test has read is old
});

test('an answer is good for ten seconds', async () => {
  const outage = { path: `/zun/algod/v2/accounts/${me}`, kind: 'status', status: 500 } as const;
  const read = () => network().getAccountRekeyInfo(me, true);
  await expect(read()).resolves.toEqual(signs);
  await trouble(outage);
  // 9 seconds after the first reading its answer still hides the outage. 2 more make it 11, past
  // the limit of ten, so the failure comes through.
  now += 9_000;
  await expect(read()).resolves.toEqual(signs);
  now += 2_000;
  await expect(read()).rejects.toThrow(/^Failed to check rekey status: .*500/);
});

test('the time of the rekeying is looked up, and kept when signing does not ask for it', async () => {
  const info = { ...signs, rekeyedAt };
  await expect(network().getAccountRekeyInfo(me)).resolves.toEqual(info);
  now += 60_000;
  await expect(network().getAccountRekeyInfo(me, true)).resolves.toEqual(info);
});

test('a balance knows who signs without a reading of its own', async () => {
  // With the whole indexer failing, the signer has to come from the balance's own reading.
  await trouble({ path: '/zun/indexer/*', kind: 'status', status: 500 });
  const { rekeyInfo } = await network().getAccountBalance(me);
  expect(rekeyInfo).toMatchObject(signs);
});

test('an unreadable account keeps what was known, and is never "not rekeyed"', async () => {
  await network().getAccountRekeyInfo(me);
  now += 60_000;
  await trouble({ path: `/zun/algod/v2/accounts/*`, kind: 'dropped' });
  // Only the first account has an earlier answer. The other is left out of the result instead of
  // being reported as not rekeyed.
  await expect(network().getMultipleAccountRekeyInfo([me, signer])).resolves.toEqual({
    [me]: { ...signs, rekeyedAt },
  });
});
