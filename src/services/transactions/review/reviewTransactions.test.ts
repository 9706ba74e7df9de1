import {
  ABIMethod,
  Address,
  type ABIType,
  ALGORAND_ZERO_ADDRESS_STRING,
  assignGroupID,
  bytesToBase64,
  getApplicationAddress,
  OnApplicationComplete,
  Transaction,
  type TransactionParams,
  TransactionType,
} from 'algosdk';

import { person } from '~/devnet/people';
import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { genesisHashes } from '@/services/network/genesisHashes';
import { reviewTransactions } from './reviewTransactions';

const build = (fields: Partial<TransactionParams>, fee = 1000) =>
  new Transaction({
    type: TransactionType.pay,
    sender: alice,
    suggestedParams: {
      fee,
      flatFee: true,
      minFee: 1000,
      firstValid: 1,
      lastValid: 1000,
      genesisHash: Buffer.from(genesisHashes['algorand-mainnet'], 'base64'),
    },
    ...fields,
  });
const encode = (transaction: Transaction) => bytesToBase64(transaction.toByte());
const review = (...transactions: Transaction[]) =>
  reviewTransactions(transactions.map(encode), alice).items;

const payment = (more: object = {}) => ({
  type: TransactionType.pay,
  paymentParams: { receiver: bob, amount: 0, ...more },
});
const assetTransfer = (more: object) => ({
  type: TransactionType.axfer,
  assetTransferParams: { assetIndex: 7, receiver: bob, amount: 0, ...more },
});
const call = <T extends object>(more: T) => ({
  type: TransactionType.appl,
  appCallParams: { appIndex: 9, onComplete: OnApplicationComplete.NoOpOC, ...more },
});
function contractCall(signature: string, ...args: unknown[]) {
  const method = ABIMethod.fromSignature(signature);
  const encoded = method.args.map(({ type }, i) => (type as ABIType).encode(args[i] as never));
  return call({ appArgs: [method.getSelector(), ...encoded] });
}

const itsContract = getApplicationAddress(9).toString();

/** In each of these, the account loses something that the amount doesn't show. */
test.each([
  ['a rekeying', { ...payment(), rekeyTo: carol }, 'Hands the whole account over', carol],
  [
    'a rekeying hidden in a call',
    { ...call({}), rekeyTo: carol },
    'Hands the whole account over',
    carol,
  ],
  ['a reversed rekeying', { ...payment(), rekeyTo: alice }, 'Changes who controls', alice],
  ['a closed account', payment({ closeRemainderTo: carol }), 'Empties and closes', carol],
  ['a closed asset', assetTransfer({ closeRemainderTo: carol }), 'Gives away all of', carol],
  ['a clawback', assetTransfer({ amount: 5, assetSender: carol }), 'Takes the asset from', carol],
  [
    'an NFT for its own contract',
    contractCall('arc72_transferFrom(address,address,uint256)void', alice, itsContract, 5),
    'Goes to nobody',
    undefined,
  ],
  [
    'tokens for their own contract',
    contractCall('arc200_transfer(address,uint256)bool', itsContract, 5),
    'Goes to nobody',
    undefined,
  ],
  [
    'going offline',
    { type: TransactionType.keyreg, keyregParams: {} },
    'Takes the account offline',
    undefined,
  ],
  [
    'going offline for good',
    { type: TransactionType.keyreg, keyregParams: { nonParticipation: true } },
    'Ends participation for good',
    undefined,
  ],
  [
    'a token allowance',
    contractCall('arc200_approve(address,uint256)bool', carol, 2n ** 255n),
    'Lets somebody take your tokens',
    carol,
  ],
  [
    'an allowance for an NFT',
    contractCall('arc72_approve(address,uint256)void', carol, 5),
    'Lets somebody take your NFT',
    carol,
  ],
  [
    'an allowance for NFTs',
    contractCall('arc72_setApprovalForAll(address,bool)void', carol, true),
    'Lets somebody take all your NFTs',
    carol,
  ],
  [
    'a forced exit from an application',
    call({ onComplete: OnApplicationComplete.ClearStateOC }),
    'Leaves the application at once',
    undefined,
  ],
  [
    'a destroyed asset',
    { type: TransactionType.acfg, assetConfigParams: { assetIndex: 7 } },
    'Destroys the asset',
    undefined,
  ],
] as [string, Partial<TransactionParams>, string, string | undefined][])(
  '%s is shown as a risk',
  (_, fields, title, address) => {
    const [item] = review(build(fields));
    expect(item!.risks).toHaveLength(1);
    expect(item!.risks[0]!.title).toContain(title);
    expect(item!.risks[0]!.address).toBe(address);
  },
);

test.each([
  ['a key on this phone', { type: AccountType.STANDARD }, 'Changes who controls the account', []],
  ['a Ledger', { type: AccountType.LEDGER }, 'Changes who controls the account', []],
  ['a watch account', { type: AccountType.WATCH }, 'Hands the whole account over', [carol]],
  [
    'an account whose key is said to be on a signer phone',
    { type: AccountType.REMOTE_SIGNER },
    'Hands the whole account over',
    [carol],
  ],
])('a rekeying to %s', (_, kind, title, controllers) => {
  const accounts = [{ ...kind, address: carol } as AccountRecord];
  const rekeying = encode(build({ ...payment(), rekeyTo: carol }));
  const { items, costs } = reviewTransactions([rekeying], alice, { accounts });
  expect(items[0]!.risks).toMatchObject([{ title, address: carol }]);
  expect(costs[0]!.controllers).toEqual(controllers);
});

test.each([
  ['only watched', { type: AccountType.WATCH }, 'Hands the whole account over', [alice]],
  [
    'watched, and controlled by a key of this wallet',
    { type: AccountType.REKEYED, authAddress: carol, ownKind: { type: AccountType.WATCH } },
    'Hands the whole account over',
    [alice],
  ],
  [
    'on a signer phone',
    { type: AccountType.REMOTE_SIGNER },
    'Changes who controls the account',
    [],
  ],
  ['unknown to this signer phone', undefined, 'Changes who controls the account', [alice]],
])('a rekeying back to the own key of an account that is %s', (_, kind, title, controllers) => {
  const accounts = kind ? [{ ...kind, address: alice } as AccountRecord] : [];
  const rekeying = encode(build({ ...payment(), rekeyTo: alice }));
  const { items, costs } = reviewTransactions([rekeying], alice, { accounts });
  expect(items[0]!.risks).toMatchObject([{ title, address: alice }]);
  expect(costs[0]!.controllers).toEqual(controllers);
});

test('a rekeying to a stranger is not hidden by a later one to an own key', () => {
  const accounts = [{ type: AccountType.STANDARD, address: carol } as AccountRecord];
  const both = [bob, carol].map((rekeyTo) => encode(build({ ...payment(), rekeyTo })));
  const { costs } = reviewTransactions(both, alice, { accounts });
  expect(costs[0]!.controllers).toEqual([bob]);
});

test.each([
  ['a messaging key', 'zun-msg-key:v1:AAAA', 'Hands over your private messages'],
  ['a message', 'zun-msg:v2:AAAA', 'Writes a message in your name'],
  ['an old message', 'zun-msg:v1:AAAA', 'Writes a message in your name'],
  ['a key after a byte order mark', '\ufeffzun-msg-key:v1:AAAA', 'Hands over'],
  ['a key in capitals', ' ZUN-MSG-KEY:v1:AAAA', 'Hands over'],
  ['a key in Base64', btoa(`zun-msg-key:v1:${'A'.repeat(44)}`), 'Hands over'],
  ['a message in Base64', btoa(`zun-msg:v2:${'A'.repeat(900)}`), 'Writes a message'],
  ['other words', 'Thanks for the zun-msg-key:v1:AAAA', undefined],
  ['nothing', '', undefined],
])('a note with %s has the right risk, also in a group', (_, note, title) => {
  const [hidden, plain] = [payment({ receiver: alice }), payment({ amount: 1 })].map((fields) =>
    build(fields),
  );
  const noted = build({ ...payment({ receiver: alice }), note: new TextEncoder().encode(note) });
  const items = review(...assignGroupID([hidden!, noted, plain!]));
  expect(items.map(({ risks }) => risks.map((risk) => risk.title))).toEqual([
    [],
    title ? [expect.stringContaining(title)] : [],
    [],
  ]);
});

test('what another account risks is no risk for this one', () => {
  const theirs = build({ ...payment(), sender: bob, rekeyTo: carol });
  const [own, other] = review(...assignGroupID([build(payment({ amount: 5 })), theirs]));
  expect([own!.risks, other!.risks]).toEqual([[], []]);
  expect(other!.details).toContainEqual({ label: 'Rekey To', value: { address: carol } });
});

test('transactions that do no more than they show have no risks', () => {
  const harmless = [
    payment({ amount: 5 }),
    assetTransfer({ receiver: alice }),
    assetTransfer({ amount: 5 }),
    contractCall('arc200_approve(address,uint256)bool', carol, 0n),
    contractCall('arc72_approve(address,uint256)void', ALGORAND_ZERO_ADDRESS_STRING, 5),
    contractCall('arc72_approve(address,uint256)void', alice, 5),
    contractCall('arc72_setApprovalForAll(address,bool)void', carol, false),
    call({ onComplete: OnApplicationComplete.OptInOC }),
  ].map((fields) => build(fields));
  expect(review(...harmless).flatMap(({ risks }) => risks)).toEqual([]);
});

test('amounts contain their token, and transactions their network', () => {
  const [coins, assets, tokens] = review(
    build(payment({ amount: 5 })),
    build(assetTransfer({ amount: 6 })),
    build(contractCall('arc200_transfer(address,uint256)bool', carol, 2n ** 200n)),
  );
  expect(coins).toMatchObject({
    from: alice,
    to: bob,
    amount: { amount: 5n, token: { kind: 'native' } },
    networkId: 'algorand-mainnet',
    isOwn: true,
  });
  expect(assets!.amount).toEqual({ amount: 6n, token: { kind: 'asa', id: 7 } });
  expect(tokens).toMatchObject({
    to: carol,
    amount: { amount: 2n ** 200n, token: { kind: 'arc200', id: 9 } },
  });
});

describe('a token call in an unusual form', () => {
  const usual = contractCall('arc200_transfer(address,uint256)bool', carol, 7n).appCallParams;

  test.each([
    ['with additional arguments', { appArgs: [...usual.appArgs, new Uint8Array(1)] }],
    ['with an application opt-in', { onComplete: OnApplicationComplete.OptInOC }],
    ['with the highest application id', { appIndex: 2n ** 64n - 1n }],
  ])('is recognised %s', (_, more) => {
    const [item] = review(build(call({ ...usual, ...more })));
    expect(item).toMatchObject({ title: 'Token transfer', to: carol, amount: { amount: 7n } });
  });

  test('is a risk if its arguments are invalid, and shows them', () => {
    const [selector, to] = usual.appArgs;
    const [item] = review(build(call({ appArgs: [selector!, to!, new Uint8Array([7])] })));
    expect(item!.risks.map(({ title }) => title)).toEqual(['Hides what it does with your tokens']);
    expect(item!.details.map(({ label }) => label)).toContain('Argument 3');
  });
});

test('in a batch for several networks, each own transaction shows its network', () => {
  const onOtherNetwork = build(payment({ amount: 5 })).toEncodingData();
  onOtherNetwork.set('gh', Buffer.from(genesisHashes['zun-mainnet'], 'base64'));
  const items = review(build(payment({ amount: 5 })), Transaction.fromEncodingData(onOtherNetwork));
  expect(items.map(({ risks }) => risks.map(({ explanation }) => explanation))).toEqual([
    [expect.stringContaining('is for Algorand.')],
    [expect.stringContaining('is for Zun Network.')],
  ]);
});

test('an unknown call shows its whole content', () => {
  const appArgs = [Buffer.from('deposit'), new Uint8Array([0, 255])];
  const carried = { appArgs, accounts: [carol], foreignApps: [11], foreignAssets: [12, 13] };
  const [item] = review(build(call(carried)));
  expect(item).toMatchObject({ title: 'Application call', calledContract: 9 });
  expect(item!.details.map(({ value }) => value)).toEqual(
    expect.arrayContaining(['9', '“deposit”', '0x00ff', { address: carol }, '11', '12, 13']),
  );
});

test('a call that names thousands of accounts is cut short, and reviewed at once', () => {
  const accounts = Array.from({ length: 1400 }, (_, i) => new Address(new Uint8Array(32).fill(i)));
  const calls = Array.from({ length: 16 }, (_, i) => build(call({ accounts, foreignApps: [i] })));
  const entries = assignGroupID(calls).map(encode);
  const hash = jest.spyOn(Transaction.prototype, 'rawTxID');
  const { items } = reviewTransactions(entries, alice, { isComplete: true });
  expect(hash).toHaveBeenCalledTimes(calls.length); // and not for each of them again, which would take long
  const listed = items[15]!.details.filter(({ label }) => label === 'Account');
  expect(listed).toHaveLength(17);
  expect(listed.at(-1)!.value).toBe('and 1384 more');
});

describe('a fee', () => {
  const isCostly = ({ risks }: { risks: { title: string }[] }) =>
    risks.some(({ title }) => title === 'Unusually high fee');
  const pay = (fee: number, sender = alice) => build({ ...payment(), sender }, fee);

  const goOnline = (fee: number, voteKey?: Uint8Array) => {
    const keys = voteKey && { voteKey, selectionKey: voteKey, stateProofKey: new Uint8Array(64) };
    const keyregParams = keys ? { ...keys, voteFirst: 1, voteLast: 9, voteKeyDilution: 3 } : {};
    return build({ type: TransactionType.keyreg, keyregParams }, fee);
  };
  const voteKey = new Uint8Array(32).fill(1);
  const unknownCall = (fee: number) => build(call({}), fee);
  const tokenCall = (fee: number) =>
    build(contractCall('arc200_transfer(address,uint256)bool', carol, 7n), fee);

  test.each([
    ['far above the minimum is unusual', [pay(50_000)], [true]],
    [
      'for rewards is usual for an account that goes online',
      [goOnline(2_000_000, voteKey)],
      [false],
    ],
    ['above that is unusual', [goOnline(2_050_000, voteKey)], [true]],
    [
      'for rewards is paid only once',
      [goOnline(2_000_000, voteKey), goOnline(2_000_000, voteKey)],
      [true, false],
    ],
    ['for rewards is unusual for an account that goes offline', [goOnline(2_000_000)], [true]],
    [
      'for rewards doesn’t hide that of another transaction',
      [goOnline(1000, voteKey), pay(1_900_000)],
      [false, true],
    ],
    ['may cover what a contract sends', [unknownCall(60_000)], [false]],
    ['far above that is unusual', [unknownCall(400_000)], [true]],
    [
      'is not split up among many calls',
      Array.from({ length: 3 }, () => unknownCall(200_000)),
      [true, true, true],
    ],
    ['far above the minimum is unusual for a token', [tokenCall(60_000)], [true]],
    ['may cover a whole group', [pay(20_000), pay(0), pay(0)], [false, false, false]],
    [
      'is not hidden by other own transactions',
      [pay(1000), pay(1000), pay(900_000)],
      [false, false, true],
    ],
    ['of another account is ignored', [pay(900_000, bob), pay(1000)], [false, false]],
  ])('%s', (_, transactions, expected) => {
    expect(review(...transactions).map(isCostly)).toEqual(expected);
  });
});

test('a high fee is not hidden by many transactions of other accounts', () => {
  const others = Array.from({ length: 500 }, () => build({ ...payment(), sender: bob }));
  const [item] = review(build(payment(), 5_000_000), ...others);
  expect(item!.risks.map(({ title }) => title)).toEqual(['Unusually high fee']);
});

describe('a payment in exchange for another one', () => {
  const mine = (amount = 5) => build(payment({ amount }));
  const theirs = (amount = 9) => build({ ...payment({ receiver: alice, amount }), sender: bob });
  const group = (...transactions: Transaction[]) => assignGroupID(transactions);
  const claimingGroup = (member: Transaction) => Object.assign(theirs(), { group: member.group });
  const [ofAnotherGroup] = group(mine(), theirs(0)) as [Transaction];
  const optIn = build(assetTransfer({ receiver: alice }));
  const myNft = build(
    contractCall('arc72_transferFrom(address,address,uint256)void', alice, bob, 1),
  );
  const [notGrouped, incomplete] = ['Can go through alone', 'Not the group that is shown'];
  const partlyGrouped = 'Can go through without the rest';

  test.each([
    ['in one group is safe', group(mine(), theirs()), []],
    ['after an opt-in is safe', [optIn, ...group(mine(), theirs())], []],
    ['without a group', [mine(), theirs()], [notGrouped]],
    ['for an NFT, without a group', [myNft, theirs()], [notGrouped]],
    ['in two valid groups', [...group(mine()), ...group(mine(0), theirs())], [notGrouped]],
    [
      'for next to nothing, while what was promised is in another group',
      [...group(mine(100), theirs(1)), ...group(mine(0), theirs())],
      [partlyGrouped],
    ],
    ['with the id of another group', [ofAnotherGroup, claimingGroup(ofAnotherGroup)], [incomplete]],
    ['in another order', group(mine(), theirs()).reverse(), [incomplete]],
    ['with a missing transaction', group(mine(), theirs(), theirs(1)).slice(0, 2), [incomplete]],
  ])('%s', (_, transactions, titles) => {
    const { items } = reviewTransactions(transactions.map(encode), alice, { isComplete: true });
    expect(items.flatMap(({ risks }) => risks.map(({ title }) => title))).toEqual(titles);
  });

  test('has no such risk on a signer phone, which only gets its own transactions', () => {
    expect(review(ofAnotherGroup)[0]!.risks).toEqual([]);
  });
});

describe('only transfers to oneself at the end of a complete group are balance guards', () => {
  const guard = (more: object = {}) =>
    build(assetTransfer({ receiver: alice, amount: 9, ...more }));
  const sale = () => build(assetTransfer({ amount: 9 }));
  const ofBob = build({ ...assetTransfer({ receiver: bob, amount: 9 }), sender: bob });

  test.each([
    ['at the end of a group', assignGroupID([sale(), guard(), guard()]), [1, 2]],
    ['before more is sent', assignGroupID([guard(), sale()]), []],
    ['without a group', [sale(), guard()], []],
    ['that closes the balance', assignGroupID([sale(), guard({ closeRemainderTo: bob })]), []],
    ['of another account', assignGroupID([sale(), ofBob]), []],
  ])('%s', (_, transactions, guards) => {
    const indexes = review(...transactions).flatMap(({ isBalanceGuard }, i) =>
      isBalanceGuard ? i : [],
    );
    expect(indexes).toEqual(guards);
  });
});

describe('a group that gives an allowance, withdraws it, and ends with tokens sent to oneself', () => {
  const approve = (amount: number) =>
    build(contractCall('arc200_approve(address,uint256)bool', carol, amount));
  const keep = build(contractCall('arc200_transfer(address,uint256)bool', alice, 7));
  const group = assignGroupID([approve(5), approve(0), keep]).map(encode);

  test('is a risk if a dApp made it: the contract may accept the transfer without the tokens', () => {
    const { items, costs } = reviewTransactions(group, alice, { isComplete: true });
    expect(items.map(({ risks }) => risks.length)).toEqual([1, 0, 0]);
    expect(items.map(({ isBalanceGuard }) => isBalanceGuard)).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
    expect(costs[0]!.allowed).toHaveLength(1);
  });

  test('is none if the wallet has ended it with guards', () => {
    const { items, costs } = reviewTransactions(group, alice, { isGuarded: true });
    expect(items.flatMap(({ risks }) => risks)).toEqual([]);
    expect(items[2]!.isBalanceGuard).toBe(true);
    expect(costs[0]!.allowed).toEqual([]);
  });

  test('stays one if the allowance is given again', () => {
    const again = assignGroupID([approve(5), approve(0), approve(6)]).map(encode);
    const { items, costs } = reviewTransactions(again, alice, { isGuarded: true });
    expect(items.map(({ risks }) => risks.length)).toEqual([1, 0, 1]);
    expect(costs[0]!.allowed).toHaveLength(2);
  });
});

test('tokens that the account takes from itself are its own, whatever the method is called', () => {
  const method = 'arc200_transferFrom(address,address,uint256)bool';
  const [own, others] = review(
    build(contractCall(method, alice, carol, 5)),
    build(contractCall(method, bob, carol, 5)),
  );
  expect(own).toMatchObject({ title: 'Token transfer', takenFrom: undefined });
  expect(others).toMatchObject({ title: 'Token transfer from another account', takenFrom: bob });
});

test('a key registration shows its keys, and that they are valid from round 0 on', () => {
  const [voteKey, selectionKey] = [1, 2].map((byte) => new Uint8Array(32).fill(byte));
  const keys = { voteKey, selectionKey, stateProofKey: new Uint8Array(64).fill(3) };
  const keyregParams = { ...keys, voteFirst: 0, voteLast: 9, voteKeyDilution: 3 };
  const [item] = review(build({ type: TransactionType.keyreg, keyregParams }));
  expect(item!.details.map(({ value }) => value)).toEqual(
    expect.arrayContaining(Object.values(keys).map((key) => bytesToBase64(key!))),
  );
  expect(item!.details).toContainEqual({ label: 'First Round', value: '0' });
});

test('signed and unreadable entries stay in their order', () => {
  const unsigned = build(payment({ amount: 1 }));
  const signed = build(payment({ amount: 2 })).signTxn(person('alice').secretKey);
  const { items, unsigned: toSign } = reviewTransactions(
    [bytesToBase64(signed), 'no transaction', encode(unsigned)],
    alice,
  );
  expect(items.map(({ type }) => type)).toEqual(['pay (pre-signed)', 'logic_sig', 'pay']);
  expect(toSign.map((transaction) => transaction.txID())).toEqual([unsigned.txID()]);
});

test('zeros in an access list stand for the sender and the called application', () => {
  const zeros = ALGORAND_ZERO_ADDRESS_STRING;
  const access = [
    { holding: { assetIndex: 7, address: zeros } },
    { locals: { appIndex: 0, address: bob } },
  ];
  const [item] = review(build(call({ access })));
  const values = item!.details.map(({ value }) => value);
  expect(values).toContain(`Asset 7 of ${alice}`);
  expect(values).toContain(`This application of ${bob}`);
});
