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

import { person } from '~/devnet/people';
import { genesisHashes } from '@/services/network/genesisHashes';
import { costsOf } from './cost';
import { reviewTransactions } from './reviewTransactions';

const [alice, bob, carol] = ['alice', 'bob', 'carol'].map((name) => person(name).address) as [
  string,
  string,
  string,
];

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
const rest = { takesTheRest: true };
const moves = 'arc200_transfer(address,uint256)bool';
const movesFrom = 'arc200_transferFrom(address,address,uint256)bool';
const allows = 'arc200_approve(address,uint256)bool';
const movesNft = 'arc72_transferFrom(address,address,uint256)void';
const allowsNfts = 'arc72_setApprovalForAll(address,bool)void';

test.each<[string, Transaction[], object]>([
  [
    'coins, summed up',
    [pay({ amount: 5 }), pay({ amount: 6 })],
    { sent: [{ token: coin, amount: 11n }] },
  ],
  ['a closed account', [pay({ closeRemainderTo: bob })], { sent: [{ token: coin, ...rest }] }],
  ['an asset', [transfer({ amount: 5 })], { sent: [{ token: asset, amount: 5n }] }],
  ['a closed asset', [transfer({ closeRemainderTo: bob })], { sent: [{ token: asset, ...rest }] }],
  ['an asset taken from another', [transfer({ amount: 5, assetSender: bob })], {}],
  ['tokens', [call(moves, [bob, 5])], { sent: [{ token, amount: 5n }] }],
  [
    'own tokens, named as such',
    [call(movesFrom, [alice, bob, 5])],
    { sent: [{ token, amount: 5n }] },
  ],
  ['tokens taken from another', [call(movesFrom, [bob, alice, 5])], {}],
  [
    'tokens that it may take, given to somebody else',
    [call(movesFrom, [bob, carol, 5])],
    { sent: [{ token, amount: 5n }] },
  ],
  ['an NFT', [call(movesNft, [alice, bob, 3])], { nfts: [{ contractId: 9, tokenId: 3n }] }],
  [
    'an allowance',
    [call(allows, [bob, 5])],
    { allowed: [{ spender: bob, what: { token, amount: 5n } }] },
  ],
  ['an ended allowance', [call(allows, [bob, 0])], {}],
  [
    'all NFTs',
    [call(allowsNfts, [bob, true])],
    { allowed: [{ spender: bob, what: { contractId: 9 } }] },
  ],
  [
    'control',
    [build({ paymentParams: { receiver: alice, amount: 0 }, rekeyTo: bob })],
    { controller: bob },
  ],
  ['what a contract keeps', [call(), call()], { called: [9] }],
  ['a token call that can’t be read', [call(moves, [bob])], { called: [9], hidesTokens: true }],
  ['what is sent to oneself', [pay({ receiver: alice, amount: 5 }), call(moves, [alice, 5])], {}],
])('%s', (_, transactions, expected) => {
  const none = { sent: [], nfts: [], allowed: [], called: [], hidesTokens: false };
  const fee = BigInt(transactions.length) * 1000n;
  expect(costsOf(transactions)).toMatchObject([
    { networkId: 'zun-mainnet', fee, ...none, ...expected },
  ]);
});

describe('a group that is signed in two requests', () => {
  const members = assignGroupID([pay({ amount: 100 }), pay({ amount: 50 })]);
  const entries = [...members, pay({ amount: 9 })].map((txn) => bytesToBase64(txn.toByte()));

  test.each([[[0, 2]], [[1, 2]]])('costs all of it in both, with %s left unsigned', (doNotSign) => {
    const { costs, items } = reviewTransactions(entries, alice, { doNotSign });
    expect(costs).toMatchObject([{ sent: [{ amount: 150n }], fee: 2000n }]);
    // What stands beside the group goes through, or doesn't, without it
    expect(items.map((item) => item.isSignedApart)).toEqual(
      [0, 1, 2].map((i) => i === doNotSign[0]),
    );
  });
});
