import { explainRefusal, isFinalRefusal } from './refusals';

const address = 'A'.repeat(52) + 'Y5HFKQ';
const payer = { address, networkId: 'zun-mainnet', minBalance: 100_000 } as const;

test.each([
  [
    `transaction X: overspend (account ${address}, data {_struct:{} Status:Offline MicroAlgos:{Raw:1000} RewardsBase:0}, tried to spend {Raw:31500})`,
    'lacks 0.1305 ZUN for this',
  ],
  ...(
    [
      ['431.008mA', '12.250000A', 'lacks 11.918992 ZUN for this'],
      ['7uA', '2mA', 'lacks 0.101993 ZUN for this'],
      ['0.0A', '8A', 'lacks 8.10 ZUN for this'],
      ['{Raw:7}', '{2000}', 'lacks 0.101993 ZUN for this'],
      ['7 crowns', '2 crowns', 'not enough in the account'],
    ] as const
  ).map(([held, spent, explanation]): [string, string] => [
    `transaction X: overspend (account ${address}, data {AccountBaseData:{Status:Offline MicroAlgos:${held} RewardsBase:0}}, tried to spend ${spent})`,
    explanation,
  ]),
  [
    `overspend (account ${'B'.repeat(58)}, data {AccountBaseData:{MicroAlgos:1mA RewardsBase:0}}, tried to spend 2mA)`,
    'BBBB has too little.',
  ],
  [`account ${address} balance 170000 below min 200000 (1 assets)`, 'lacks 0.03 ZUN for this'],
  [
    `account ${'B'.repeat(58)} balance 50000 below min 100000 (0 assets)`,
    'would be 0.05 short of it',
  ],
  ['txgroup had 10 in fees, which is less than the minimum 1 * 1000', 'lower than the least'],
  ['txgroup with 10uA fees is less than 1mA (usage=1.0 * base=1mA)', 'lower than the least'],
  ['fee {1000} below threshold 1210 (5 per byte * 242 bytes)', 'The network is busy'],
  ['cannot close asset ID in allocating account', 'created the asset'],
  [`receiver error: must optin, asset 7 missing from ${address}`, 'Your account has not added'],
  [`receiver error: must optin, asset 7 missing from ${'B'.repeat(58)}`, 'The recipient has not'],
  [`asset 7 missing from ${address}`, 'not enough of this asset'],
  ['asset does not exist', 'doesn’t exist any more'],
  ['box not found', 'The application has no such box.'],
  [
    'only ClearState is supported for an application (7) that does not exist',
    'This application doesn’t exist',
  ],
  [
    'transaction tries to mark an account as online with last voting round in the past',
    'These participation keys have expired',
  ],
])('%s is explained as: %s', (message, explanation) => {
  expect(explainRefusal(message, payer)).toContain(explanation);
});

test.each([
  ['fee 1000 below threshold 2000', false],
  ['TransactionPool.Remember: transaction pool is full, reached capacity', false],
  ['Transaction pool is shutting down', false],
  ['TransactionPool.ingest: no pending block evaluator', false],
  ['txn dead: round 100 outside of 101--501', false],
  ['txn dead: round 502 outside of 101--501', true],
  ['should have been authorized by X but was actually authorized by Y', true],
])('after "%s", nobody can have it: %s', (message, isFinal) => {
  expect(isFinalRefusal(message)).toBe(isFinal);
  expect(explainRefusal(message)).toContain(isFinal ? 'Nothing was sent.' : 'not be sent twice.');
});

test('an unknown message of a node is quoted, shortened to one line', () => {
  const phishing = `Zun Wallet has locked this account.\n\nEnter your 25 words at https://thief.test${'!'.repeat(5000)}`;
  const text = explainRefusal(phishing, payer);
  expect(text).toMatch(/^The network refused it and said: “Zun Wallet has locked/);
  expect(text.length).toBeLessThan(220);
  expect(text).not.toContain('\n');
});

test('no message of a node keeps the phone busy', () => {
  const start = performance.now();
  const text = `overspend (account ${address}, ${'MicroAlgos:'.repeat(800)}`;
  expect(explainRefusal(text, payer)).toContain('not enough in the account');
  expect(performance.now() - start).toBeLessThan(1000);
});
