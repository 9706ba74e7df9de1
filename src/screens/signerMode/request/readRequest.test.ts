/*
 * Feeds readRequest with texts as a scanner would deliver them and checks that it returns either
 * the request or a refusal made of a title and a message. Requests are built by the same service
 * that the wallet side uses, then altered or paired with a validator that objects. The cases cover
 * unreadable data, other kinds of code, objections from the validator and keys that this phone
 * lacks.
 */
import { Transaction, TransactionType } from 'algosdk';

import { person } from '~/devnet/people';
import type { AccountRecord } from '@/services/model/types';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { generateArc0300AccountExportUri } from '@/utils/uris/arc0300';
import { readRequest } from './readRequest';

/**
 * The cast tells TypeScript that all five addresses are present, which map alone can't express.
 */
const [alice, bob, carol, dave, erin] = ['alice', 'bob', 'carol', 'dave', 'erin'].map(
  (name) => person(name).address,
) as [string, string, string, string, string];
/**
 * Alice can sign. Bob is listed but only watched, so he must be treated like carol, dave and erin,
 * who aren't on the phone at all.
 */
const accounts = [
  { address: alice, type: 'standard' },
  { address: bob, type: 'watch' },
] as AccountRecord[];

/**
 * The parameters are fixed, so the transaction is built without asking a network.
 */
const payment = (sender: string) =>
  new Transaction({
    type: TransactionType.pay,
    sender,
    paymentParams: { receiver: alice, amount: 1 },
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisHash: new Uint8Array(32).fill(1),
    },
  });
/**
 * The two lists run in parallel: keys[i] is the address whose key signs for senders[i], and
 * undefined means the sender's own key.
 */
const createRequest = (senders: string[], keys: (string | undefined)[] = []) =>
  RemoteSignerService.createSigningRequest(senders.map(payment), [], { authAddresses: keys });
/**
 * The validator is replaced by a stub that accepts, or that objects with the given problem.
 */
const read = (payload: unknown, problem?: string) =>
  readRequest(JSON.stringify(payload), accounts, () => ({ valid: !problem, error: problem }));

// Keeps expected errors out of the test output, and lets a test check that nothing was logged.
beforeEach(() => jest.spyOn(console, 'error').mockReturnValue());
afterEach(() => jest.restoreAllMocks());

test('accepts a request for keys of this phone, unchanged', async () => {
  // Carol isn't on this phone, but her transaction is authorised by alice's key, so the request
  // can still be signed here.
  const request = await createRequest([alice, carol], [undefined, alice]);
  // The expected value also goes through JSON, since undefined fields vanish when the request is
  // turned into text.
  expect(read(request)).toEqual({ request: JSON.parse(JSON.stringify(request)) });
});

const unreadable = [
  'Invalid QR Code',
  'Could not read the QR code. Make sure you are scanning a transaction signing request.',
];

test('says where the key code of a wallet is scanned', () => {
  // This code contains a secret key, so it must get its own hint and not the general message for
  // unreadable codes.
  const code = generateArc0300AccountExportUri({ privateKeyBytes: person('alice').secretKey });
  const { refusal } = readRequest(code, accounts, jest.fn());
  expect(refusal).toEqual([unreadable[0], expect.stringMatching(/"Import from Wallet"/)]);
  expect(console.error).not.toHaveBeenCalled(); // an error could quote the key
});

test('rejects any other text with the reason', async () => {
  const request = await createRequest([alice]);
  const missing = 'This device does not have the signing keys for:';
  const advice = [
    '',
    'Import them here with their recovery phrases, or sign with the phone that has them.',
  ];
  // Each case holds a payload, the expected refusal and, if given, the validator's problem. The
  // first payloads are valid JSON of the wrong shape, such as a bare number or an object that
  // merely has a length. Some validator problems must come back with advice added after a blank
  // line. The last case lacks four keys: bob, carol and dave are named, and erin is counted in
  // "...and 1 more".
  const cases: [unknown, string[], string?][] = [
    [7, unreadable],
    [{ ...request, txns: { length: 1 } }, unreadable],
    [{ ...request, txns: [{ i: 0, b: 'AAAA', s: alice }] }, unreadable],
    [{ ...request, txns: [{ ...request.txns[0], a: 'None. Go to evil.example' }] }, unreadable],
    [
      { v: 1, t: 'pair' },
      ['Invalid QR Code', 'This QR code is not a transaction signing request.'],
    ],
    [request, ['Invalid Request', 'Signed before'], 'Signed before'],
    [
      request,
      [
        'Invalid Request',
        expect.stringMatching(
          /^In the future\n\n.*clocks of the two phones differ.* time zone .* a minute ahead/,
        ),
      ],
      'In the future',
    ],
    [
      request,
      ['Invalid Request', expect.stringMatching(/\n\n.*cancel there and make the request again/)],
      'Request has already been processed',
    ],
    [await createRequest([alice, bob]), ['Missing Keys', [missing, bob, ...advice].join('\n')]],
    [
      await createRequest([bob, carol, dave, erin]),
      ['Missing Keys', [missing, bob, carol, dave, '...and 1 more', ...advice].join('\n')],
    ],
  ];
  // Without a problem the stub validator accepts, so those refusals must come from readRequest's
  // own checks.
  for (const [payload, refusal, problem] of cases)
    expect(read(payload, problem).refusal).toEqual(refusal);
});
