import { ABIMethod } from 'algosdk';

import type { AppCallRouteParams, KeyregRouteParams } from '@/services/deeplink/types';
import { applParamsOf, keyregParamsOf, parseMethodSignature, typeText } from './requests';

const bytes = (text: string) => Uint8Array.from(Buffer.from(text));
const key = (length: number) => Buffer.alloc(length, 0xfb).toString('base64url');

const call: AppCallRouteParams = {
  senderAddress: '',
  appId: 7,
  networkId: 'zun-mainnet',
  args: [],
  boxes: [],
  foreignApps: [8],
  foreignAssets: [],
  foreignAccounts: [],
};

test('the first argument of a call is the selector of the shown method', () => {
  const method = 'transfer(address,uint64)bool';
  const args = ['dGVzdA', 'hello', 'a b!'];
  const decoded = [bytes('test'), bytes('hello'), bytes('a b!')];
  expect(applParamsOf({ ...call, method, args, boxes: ['Zw'] }, 'A')).toMatchObject({
    appArgs: [ABIMethod.fromSignature(method).getSelector(), ...decoded],
    boxes: [{ appIndex: 7, name: bytes('g') }],
  });
  expect(applParamsOf({ ...call, args }, 'A')?.appArgs).toEqual(decoded);
  expect(applParamsOf({ ...call, boxes: ['hello'] }, 'A')).toBeUndefined();
});

test('participation keys must be valid and complete', () => {
  const link: KeyregRouteParams = {
    address: 'A',
    networkId: 'zun-mainnet',
    isOnline: true,
    votekey: key(32),
    selkey: key(32),
    sprfkey: key(64),
  };
  expect(keyregParamsOf(link)?.stateProofKey).toEqual(new Uint8Array(64).fill(0xfb));
  expect(keyregParamsOf({ ...link, selkey: key(31) })).toBeUndefined();
  // In a URL, the "+" of ordinary base64 is decoded as a space
  expect(keyregParamsOf({ ...link, votekey: key(32).replace('-', ' ') })).toBeUndefined();
});

test.each([
  ['optin()', { name: 'optin', types: [], returns: '' }],
  [
    'f((bool,byte)[],uint64)(bool,bool)',
    { name: 'f', types: ['(bool,byte)[]', 'uint64'], returns: '(bool,bool)' },
  ],
  ['f((bool)', undefined],
])('parses the method %s', (signature, expected) => {
  expect(parseMethodSignature(signature)).toEqual(expected);
});

test.each([
  ['uint64', 'uint64'],
  ['(bool,byte[32])[]', '(bool,byte[32])[]'],
  ['asset', 'asset'],
  ['axfer', 'axfer'],
  ['', ''],
  ['blocked', '“blocked”'],
  ['(bool,blocked)', '“(bool,blocked)”'],
  ['('.repeat(200_000), `“${'('.repeat(39)}…”`],
])('only the types that the wallet knows have no quotation marks (%#)', (type, expected) =>
  expect(typeText(type)).toBe(expected),
);
