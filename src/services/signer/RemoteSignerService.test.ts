/*
 * Pins the exact JSON text that `RemoteSignerService` exchanges between phones, and the errors for
 * payloads it can't accept. Most expectations compare whole strings, so the order of the keys
 * counts as much as their values. That works only because the clock and the random id are fixed
 * before each test.
 */
import { Transaction, TransactionType } from 'algosdk';

import { person } from '~/devnet/people';
import { crypto } from '@/platform/adapters';
import { genesisHashes } from '@/services/network/genesisHashes';
import { RemoteSignerService as service } from './RemoteSignerService';

const [alice, bob] = [person('alice').address, person('bob').address];

/**
 * The fields end up in the base64 text "b" of the first test, so changing a default here breaks
 * that expectation. `more` is spread last and replaces whole fields.
 */
const payment = (more: object = {}) =>
  new Transaction({
    type: TransactionType.pay,
    sender: alice,
    paymentParams: { receiver: bob, amount: 2_500_000 },
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: 1000,
      lastValid: 2000,
      genesisID: 'mainnet-v1.0',
      genesisHash: Buffer.from(genesisHashes['algorand-mainnet'], 'base64'),
    },
    ...more,
  });

beforeEach(() => {
  // Appears as "ts":1718000000000 in the expected texts. Responses take their id from the caller,
  // here "r", so the fixed UUID shows up in requests only.
  jest.spyOn(Date, 'now').mockReturnValue(1_718_000_000_000);
  jest.spyOn(crypto, 'randomUUID').mockReturnValue('0a1b2c3d-0000-4000-8000-000000000001');
});
afterEach(() => jest.restoreAllMocks());

/** These formats must not change, as phones with other versions of the app use them. */
describe('the format of', () => {
  test('a request', async () => {
    const request = await service.createSigningRequest([payment()], [], {
      description: 'ZUN Transfer',
    });
    expect(service.encodePayload(request)).toBe(
      '{"v":1,"t":"req","id":"0a1b2c3d-0000-4000-8000-000000000001","ts":1718000000000,' +
        '"net":"algorand-mainnet","gh":"wGHE2Pwdvd7S12BL5FaOP20EGYesN73ktiC1qzkkit8=","txns":[{"i":0,' +
        '"b":"iaNhbXTOACYloKNmZWXNA+iiZnbNA+ijZ2VurG1haW5uZXQtdjEuMKJnaMQgwGHE2Pwdvd7S12BL5FaOP20EGYes' +
        'N73ktiC1qzkkit+ibHbNB9CjcmN2xCBQv4QTzS7kovSRbLsOchQhCnv8z57FM7egREeAFsaKdaNzbmTEIJGkOnQT9K26' +
        'xblg98K70gY+5wn4AvVeAEJDHc4lMV4YpHR5cGWjcGF5",' +
        '"s":"SGSDU5AT6SW3VRNZMD34FO6SAY7OOCPYAL2V4ACCIMO44JJRLYMM25V6QQ"}],"meta":{"desc":"ZUN Transfer"}}',
    );
  });

  test('a request for a rekeyed account', async () => {
    const request = await service.createSingleTxnRequest(payment(), alice, bob);
    // The sender stays in "s" and the key that signs goes into "a", which the request above lacks.
    // Without a description, "meta" is left out too, hence the closing brackets.
    expect(service.encodePayload(request)).toContain(`"s":"${alice}","a":"${bob}"}]}`);
  });

  test('a response and an error response', () => {
    // "AQ==" is the single byte 1 in base64, and "i" counts signatures from 0.
    expect(service.encodePayload(service.createSuccessResponse('r', [new Uint8Array([1])]))).toBe(
      '{"v":1,"t":"res","id":"r","ts":1718000000000,"ok":true,"sigs":[{"i":0,"b":"AQ=="}]}',
    );
    expect(service.encodePayload(service.createErrorResponse('r', 'FAILED', 'No key'))).toBe(
      '{"v":1,"t":"res","id":"r","ts":1718000000000,"ok":false,"err":{"c":"FAILED","m":"No key"}}',
    );
  });

  test('a pairing', () => {
    const accounts = [
      { address: alice, publicKey: '0a', label: 'Savings' },
      { address: bob, publicKey: '0b' },
    ];
    // Bob has no label, so his entry has no "label" key at all, rather than an empty or null one.
    expect(service.encodePayload(service.createPairingPayload('dev', 'Phone', accounts))).toBe(
      `{"v":1,"t":"pair","dev":"dev","name":"Phone","accts":[{"addr":"${alice}","pk":"0a","label":"Savings"},{"addr":"${bob}","pk":"0b"}],"ts":1718000000000}`,
    );
  });
});

// Only the first text fails to parse. The others are valid JSON: `null` must give the same message
// instead of a TypeError, and a version of 0 or an empty type counts as missing.
test.each([
  ['{', 'Invalid QR code: not valid JSON'],
  ['[1,2]', 'Invalid payload: missing version or type'],
  ['null', 'Invalid payload: missing version or type'],
  ['{"v":0,"t":"req"}', 'Invalid payload: missing version or type'],
  ['{"v":1,"t":""}', 'Invalid payload: missing version or type'],
])('rejects the invalid payload %s', (text, message) => {
  expect(() => service.decodePayload(text)).toThrow(message);
});
