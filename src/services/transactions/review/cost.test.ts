import {
  ABIMethod,
  type ABIType,
  assignGroupID,
  bytesToBase64,
  OnApplicationComplete,
  Transaction,
  type TransactionParams,
  TransactionType,
} from 'algosdk';

import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { genesisHashes } from '@/services/network/genesisHashes';
import { costsOf } from './cost';
import { claimedGain, guaranteedGain } from './gain';
import { reviewTransactions } from './reviewTransactions';

const build = (fields: Partial<TransactionParams>) =>
  new Transaction({
    type: TransactionType.pay,
    sender: alice,
    suggestedParams: {
      fee: 1000,
      flatFee: true,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisHash: Buffer.from(genesisHashes['zun-mainnet'], 'base64'),
    },
    ...fields,
  });
const pay = (more: object) => build({ paymentParams: { receiver: bob, amount: 0, ...more } });
const transfer = (more: object) =>
  build({
    type: TransactionType.axfer,
    assetTransferParams: { assetIndex: 7, receiver: bob, amount: 0, ...more },
  });
function call(signature?: string, args: unknown[] = []) {
  const method = signature && ABIMethod.fromSignature(signature);
  const encoded = method
    ? args.map((value, i) => (method.args[i]!.type as ABIType).encode(value as never))
    : [];
  const appArgs = method ? [method.getSelector(), ...encoded] : [new Uint8Array(4)];
  const appCallParams = { appIndex: 9, onComplete: OnApplicationComplete.NoOpOC, appArgs };
  return build({ type: TransactionType.appl, appCallParams });
}

const coin = { kind: 'native', id: 0 };
const asset = { kind: 'asa', id: 7 };
const token = { kind: 'arc200', id: 9 };
const remainder = { includesRemainder: true };
const tokenTransfer = 'arc200_transfer(address,uint256)bool';
const tokenTransferFrom = 'arc200_transferFrom(address,address,uint256)bool';
const tokenApprove = 'arc200_approve(address,uint256)bool';
const nftTransferFrom = 'arc72_transferFrom(address,address,uint256)void';
const nftApproveAll = 'arc72_setApprovalForAll(address,bool)void';

test.each<[string, Transaction[], object]>([
  [
    'the sum of all coins',
    [pay({ amount: 5 }), pay({ amount: 6 })],
    { sent: [{ token: coin, amount: 11n }] },
  ],
  ['a closed account', [pay({ closeRemainderTo: bob })], { sent: [{ token: coin, ...remainder }] }],
  ['an asset', [transfer({ amount: 5 })], { sent: [{ token: asset, amount: 5n }] }],
  [
    'a closed asset',
    [transfer({ closeRemainderTo: bob })],
    { sent: [{ token: asset, ...remainder }] },
  ],
  ['an asset clawed back from another account', [transfer({ amount: 5, assetSender: bob })], {}],
  ['tokens', [call(tokenTransfer, [bob, 5])], { sent: [{ token, amount: 5n }] }],
  [
    'own tokens, sent with transferFrom',
    [call(tokenTransferFrom, [alice, bob, 5])],
    { sent: [{ token, amount: 5n }] },
  ],
  ['no tokens taken from another account', [call(tokenTransferFrom, [bob, alice, 5])], {}],
  [
    'tokens of another account, sent to a third one',
    [call(tokenTransferFrom, [bob, carol, 5])],
    { sent: [{ token, amount: 5n }] },
  ],
  ['an NFT', [call(nftTransferFrom, [alice, bob, 3])], { nfts: [{ contractId: 9, tokenId: 3n }] }],
  [
    'an allowance',
    [call(tokenApprove, [bob, 5])],
    { allowed: [{ spender: bob, what: { token, amount: 5n } }] },
  ],
  ['no withdrawn allowance', [call(tokenApprove, [bob, 0])], {}],
  [
    'all NFTs',
    [call(nftApproveAll, [bob, true])],
    { allowed: [{ spender: bob, what: { contractId: 9 } }] },
  ],
  [
    'the control of a rekeyed account',
    [build({ paymentParams: { receiver: alice, amount: 0 }, rekeyTo: bob })],
    { controllers: [bob] },
  ],
  ['calls that can’t be interpreted', [call(), call()], { called: [9] }],
  [
    'a token call with invalid arguments',
    [call(tokenTransfer, [bob])],
    { called: [9], hidesTokens: true },
  ],
  [
    'no transfers to oneself',
    [pay({ receiver: alice, amount: 5 }), call(tokenTransfer, [alice, 5])],
    {},
  ],
])('the cost includes %s', (_, transactions, expected) => {
  const none = { sent: [], nfts: [], allowed: [], controllers: [], called: [], hidesTokens: false };
  const fee = BigInt(transactions.length) * 1000n;
  expect(costsOf(transactions)).toMatchObject([
    { networkId: 'zun-mainnet', fee, ...none, ...expected },
  ]);
});

test('what the account claims for itself is added up by token', () => {
  const claims = [
    [bob, alice, 5],
    [carol, alice, 6],
    [bob, carol, 9],
  ].map((args) => bytesToBase64(call(tokenTransferFrom, args).toByte()));
  const { items } = reviewTransactions(claims, alice);
  expect(claimedGain(items)).toEqual({ amounts: [{ token, amount: 11n }], isMinimum: false });
});

test('a swap’s provider can’t make its promise look larger by a transfer of borrowed tokens', () => {
  const swap = assignGroupID(
    [1_000_000, 15].map((amount) => call(tokenTransfer, [alice, amount])),
  ).map((txn) => bytesToBase64(txn.toByte()));
  const review = reviewTransactions(swap, alice, { isGuarded: true });
  const gain = guaranteedGain(review, { tokenId: token.id, amount: 5n });
  expect(gain).toEqual({ amounts: [{ token, amount: 10n }], isMinimum: true });
});

describe('a group that is signed in two requests', () => {
  const members = assignGroupID([pay({ amount: 100 }), pay({ amount: 50 })]);
  const entries = [...members, pay({ amount: 9 })].map((txn) => bytesToBase64(txn.toByte()));

  test.each([[[0, 2]], [[1, 2]]])(
    'has its total cost in both requests, with %s not signed',
    (doNotSign) => {
      const { costs, items } = reviewTransactions(entries, alice, { doNotSign });
      expect(costs).toMatchObject([{ sent: [{ amount: 150n }], fee: 2000n }]);
      // The last transaction isn't part of the group
      expect(items.map((item) => item.isSignedSeparately)).toEqual(
        [0, 1, 2].map((i) => i === doNotSign[0]),
      );
    },
  );
});
