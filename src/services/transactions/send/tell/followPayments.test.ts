import { person } from '~/devnet/people';
import { PIN, walletOnDevnet } from '~/tests/support/walletOnDevnet';

jest.mock('@/utils/async/wait', () => ({ wait: () => new Promise((go) => setTimeout(go, 10)) }));

const { running, account, injectFault } = walletOnDevnet('alice');
const alice = person('alice').address;

const DAY_MS = 24 * 3_600_000;
const zun = () => running.devnet.world.chains.zun;
const dropPending = () => {
  zun().pool.groups = [];
  zun().isCongested = false;
};

/** Resolves once the app has noted that the user has read how it ended, and does nothing any more. */
async function noted(transactionId: string, told: 'sent' | 'failed'): Promise<void> {
  const { journal } = await import('@/services/transactions/send/journal/journal');
  while ((await journal.findById(transactionId))?.told !== told)
    await new Promise((resolve) => setTimeout(resolve, 10));
}

/**
 * The app doesn't see the confirmation of anything that this service sends. Modules of an earlier test would follow it, and
 * report it there.
 */
async function loadService() {
  jest.resetModules();
  const { TransactionService } = await import('@/services/transactions/TransactionService');
  const { NetworkService } = await import('@/services/network/NetworkService');
  jest
    .spyOn(NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Not confirmed'));
  return TransactionService;
}

/** Returns what the app corrects after its next start. */
async function startApp(isRead: boolean) {
  jest.resetModules();
  const { transactionHooks } = await import('@/services/transactions/transactionHooks');
  const { followPayments } = await import('./followPayments');
  const corrected: string[] = [];
  transactionHooks.reportCorrection = ({ entry }) => {
    corrected.push(entry.transactionId);
    return isRead ? Promise.resolve() : new Promise(() => {});
  };
  await followPayments();
  return corrected;
}

test('what was called sent and is dropped by the network is reported until the user has read it, even a month later', async () => {
  const service = await loadService();
  jest.spyOn(console, 'warn').mockReturnValue();
  const pay = (amount: bigint) =>
    service.sendTransaction(
      { from: alice, to: person('bob').address, amount },
      account('alice'),
      PIN,
    );
  const confirmed = await pay(2000n);
  zun().isCongested = true;
  const dropped = await pay(3000n);
  expect([confirmed, dropped]).toMatchObject([{ status: 'pending' }, { status: 'pending' }]);
  dropPending();
  zun().advance(1001);

  expect(await startApp(false)).toEqual([dropped.transactionId]);
  const { findOpenPayments } = await import('@/services/transactions/send/lookUp/openPayments');
  expect(await findOpenPayments(alice, 'zun-mainnet')).toMatchObject([
    { transactionId: dropped.transactionId, status: 'expired' },
  ]);
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 30 * DAY_MS);
  expect(await startApp(true)).toEqual([dropped.transactionId]);
  expect(await startApp(true)).toEqual([]);
});

test('a payment that was called sent is followed from then on', async () => {
  const service = await loadService();
  const { transactionHooks } = await import('@/services/transactions/transactionHooks');
  const corrected = new Promise<string>((resolve) => {
    transactionHooks.reportCorrection = async ({ entry }) => resolve(entry.transactionId);
  });
  zun().isCongested = true;
  const payment = { from: alice, to: person('bob').address, amount: 4000n };
  const { status, transactionId } = await service.sendTransaction(payment, account('alice'), PIN);
  expect(status).toBe('pending');
  dropPending();
  zun().advance(1001);
  expect(await corrected).toBe(transactionId);
  await noted(transactionId, 'failed');
});

test('a rekeying that was called sent is reported as not sent, although another one was refused since', async () => {
  const service = await loadService();
  const rekeyTo = (name: string) =>
    service.sendRekeyTransaction(
      { fromAddress: alice, rekeyToAddress: person(name).address },
      account('alice'),
      PIN,
    );
  zun().isCongested = true;
  const first = await rekeyTo('bob');
  expect(first.status).toBe('pending');
  dropPending();
  await injectFault({
    path: '*/algod/v2/transactions',
    method: 'POST',
    kind: 'status',
    status: 400,
  });
  expect(await rekeyTo('carol')).toMatchObject({ status: 'refused' });
  zun().advance(1001);
  expect(await startApp(true)).toEqual([first.transactionId]);
  expect(await startApp(true)).toEqual([]);
});

test.each([1, 2, 3])(
  'a refused payment is reported whenever it is confirmed, such as after the journal was read %i times, and although that failed at first',
  async (times) => {
    jest.resetModules();
    const { journal } = await import('@/services/transactions/send/journal/journal');
    const { noteStatus } = await import('@/services/transactions/send/journal/noteStatus');
    const { journalEntry } = await import('~/tests/support/journalEntry');
    const { findAll } = journal;
    const entry = journalEntry({ status: 'refused', told: 'failed', lastValid: 1e12 });
    await journal.clear();
    await journal.add(entry);
    let reads = 0;
    const reading = jest.spyOn(journal, 'findAll').mockImplementation(async () => {
      const all = await findAll();
      if (++reads === times) await noteStatus(entry, 'confirmed');
      return all;
    });
    reading.mockRejectedValueOnce(new Error('The storage does not answer'));
    const { transactionHooks } = await import('@/services/transactions/transactionHooks');
    const reportCorrection = jest.fn(async () => {});
    transactionHooks.reportCorrection = reportCorrection;
    await (await import('./followPayments')).followPayments();
    expect(reportCorrection).toHaveBeenCalledTimes(1);
    await noted(entry.transactionId, 'sent');
  },
);
