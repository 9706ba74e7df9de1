import { storage } from '@/platform/adapters';
import { journal } from './journal';

const HOUR_MS = 3_600_000;

/** As stored by versions that didn't note what the user had been told. */
const stored = (key: string, hours: number, fields = {}) => ({
  key,
  address: 'A',
  transactionId: `${key} ID`,
  signed: ['signed'],
  sentAt: Date.now() - hours * HOUR_MS,
  state: 'confirmed',
  turn: 0,
  ...fields,
});

test('what earlier versions have stored holds back nothing that the user knows or that was changed back', async () => {
  const entries = [
    stored('recent payment', 1),
    stored('old payment', 30),
    stored('old unclear payment', 30, { isUnclear: true }),
    stored('open payment', 1, { state: 'submitted' }),
    stored('expired payment', 1, { state: 'expired' }),
    stored('held:A:7:zun-mainnet', 1),
    stored('given up swap', 1, { state: 'taken', isStateChange: false, isGivenUp: true }),
  ];
  await storage.setItem('zun_send_journal', JSON.stringify(entries));
  const found = await Promise.all(entries.map(({ key }) => journal.findEarlier({ key })));
  expect(found.flat().map(({ key }) => key)).toEqual([
    'recent payment',
    'old unclear payment',
    'open payment',
  ]);
});
