import { NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import {
  ABIMethod,
  type ABIType,
  type ABIValue,
  ALGORAND_ZERO_ADDRESS_STRING,
  type ApplicationCallTransactionParams,
  type AssetConfigurationTransactionParams,
  type AssetFreezeTransactionParams,
  type AssetTransferTransactionParams,
  bytesToBase64,
  type KeyRegistrationTransactionParams,
  OnApplicationComplete,
  type PaymentTransactionParams,
  Transaction,
  type TransactionParams,
  TransactionType,
} from 'algosdk';
import type { ComponentType } from 'react';

import { alice, bob, carol } from '~/devnet/seed/inhabitants';
import type { RouteParamList } from '@/navigation/routes';
import { AppCallConfirmScreen } from '@/screens/links/confirm/AppCallConfirmScreen';
import { KeyregConfirmScreen } from '@/screens/links/confirm/KeyregConfirmScreen';
import { TransactionReviewScreen } from '@/screens/signerMode/review/TransactionReviewScreen';
import { UniversalTransactionSigningScreen } from '@/screens/signing/batch/UniversalTransactionSigningScreen';
import type { AppCallRouteParams, KeyregRouteParams } from '@/services/deeplink/types';
import type { AccountRecord } from '@/services/model/types';
import { genesisHashes } from '@/services/network/genesisHashes';
import * as simulation from '@/services/network/node/contractSimulation';
import { NetworkService } from '@/services/network/NetworkService';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import * as labels from '@/services/transactions/review/tokenLabels';

/**
 * Two transactions that differ must read differently on every screen that asks for a signature. Otherwise somebody could
 * show one and get the signature for the other.
 */

const bytes = (length: number, value = 1) => new Uint8Array(length).fill(value);
/** Longer than a screen shows, and different in the middle only. */
const long = (value: number) => Uint8Array.from([...bytes(500), value, ...bytes(500)]);

type Change<Fields> = { [Field in keyof Required<Fields>]: Required<Fields>[Field] };
/** A base and, for each of its fields, another value. */
type Kind<Fields> = [base: Fields, changes: Change<Fields>];

const payment: Kind<PaymentTransactionParams> = [
  { receiver: bob, amount: 5 },
  { receiver: carol, amount: 6, closeRemainderTo: carol },
];
const assetTransfer: Kind<AssetTransferTransactionParams> = [
  { assetIndex: 7, receiver: bob, amount: 5 },
  { assetIndex: 8, receiver: carol, amount: 6, assetSender: carol, closeRemainderTo: carol },
];
const keyreg: Kind<Omit<KeyRegistrationTransactionParams, 'nonParticipation'>> = [
  {
    voteKey: bytes(32),
    selectionKey: bytes(32),
    stateProofKey: bytes(64),
    voteFirst: 1,
    voteLast: 10,
    voteKeyDilution: 3,
  },
  {
    voteKey: bytes(32, 2),
    selectionKey: bytes(32, 2),
    stateProofKey: bytes(64, 2),
    voteFirst: 2,
    voteLast: 11,
    voteKeyDilution: 4,
  },
];
const roles = { manager: bob, reserve: bob, freeze: bob, clawback: bob };
const assetConfig: Kind<AssetConfigurationTransactionParams> = [
  { total: 5, decimals: 0, unitName: 'A', assetName: 'Apple', ...roles },
  {
    assetIndex: 7,
    total: 6,
    decimals: 1,
    defaultFrozen: true,
    manager: carol,
    reserve: carol,
    freeze: carol,
    clawback: carol,
    unitName: 'B',
    assetName: 'Pear',
    assetURL: 'x.org',
    assetMetadataHash: bytes(32),
  },
];
const assetFreeze: Kind<AssetFreezeTransactionParams> = [
  { assetIndex: 7, freezeTarget: bob, frozen: false },
  { assetIndex: 8, freezeTarget: carol, frozen: true },
];
const create = { appIndex: 0, onComplete: OnApplicationComplete.NoOpOC };
const call: Kind<ApplicationCallTransactionParams> = [
  { ...create, approvalProgram: bytes(9), clearProgram: bytes(9), appArgs: [long(1)] },
  {
    appIndex: 7,
    onComplete: OnApplicationComplete.OptInOC,
    appArgs: [long(2)],
    approvalProgram: bytes(9, 2),
    clearProgram: bytes(9, 2),
    extraPages: 1,
    numLocalInts: 1,
    numLocalByteSlices: 1,
    numGlobalInts: 1,
    numGlobalByteSlices: 1,
    accounts: [carol],
    foreignApps: [8],
    foreignAssets: [9],
    rejectVersion: 3,
    boxes: [{ appIndex: 0, name: bytes(3) }],
    access: [{ address: carol }],
  },
];

/** A call of a token: what its arguments are, and others. */
const tokenCalls: [string, ABIValue[], ABIValue[]][] = [
  ['arc200_transfer(address,uint256)bool', [bob, 5], [carol, 6]],
  ['arc200_transferFrom(address,address,uint256)bool', [alice, bob, 5], [carol, carol, 6]],
  ['arc200_approve(address,uint256)bool', [bob, 5], [carol, 6]],
  ['arc72_transferFrom(address,address,uint256)void', [alice, bob, 5], [carol, carol, 6]],
  ['arc72_approve(address,uint256)void', [bob, 5], [carol, 6]],
  ['arc72_setApprovalForAll(address,bool)void', [bob, true], [carol, false]],
];
function tokenCall(signature: string, args: ABIValue[], ...additional: Uint8Array[]) {
  const method = ABIMethod.fromSignature(signature);
  const encoded = method.args.map(({ type }, i) => (type as ABIType).encode(args[i]!));
  const appArgs = [method.getSelector(), ...encoded, ...additional];
  const appCallParams = { ...create, appIndex: 7, appArgs };
  return { type: TransactionType.appl, appCallParams };
}

const suggestedParams = {
  fee: 1000,
  flatFee: true,
  minFee: 1000,
  firstValid: 1,
  lastValid: 100,
  genesisHash: Buffer.from(genesisHashes['algorand-mainnet'], 'base64'),
  genesisID: 'one',
};
const pay = { type: TransactionType.pay, paymentParams: payment[0] };
const withParams = (params: object) => ({
  ...pay,
  suggestedParams: { ...suggestedParams, ...params },
});

const withNote = (text: string) => ({ ...pay, note: new TextEncoder().encode(text) });

type Fields = Omit<TransactionParams, 'sender' | 'suggestedParams'> & Partial<TransactionParams>;
type Pair = [name: string, one: Fields, other: Fields];

function pairsOf<T extends object>(
  type: TransactionType,
  params: keyof TransactionParams,
  [base, changes]: Kind<T>,
): Pair[] {
  return Object.entries(changes).map(([field, value]) => [
    `${type}: ${field}`,
    { type, [params]: base },
    { type, [params]: { ...base, [field]: value } },
  ]);
}

const pairs: Pair[] = [
  ['the fee', pay, withParams({ fee: 2000 })],
  ['the first round', pay, withParams({ firstValid: 2 })],
  ['the last round', pay, withParams({ lastValid: 101 })],
  ['the name of the network', pay, withParams({ genesisID: 'two' })],
  [
    'the network',
    pay,
    withParams({ genesisHash: Buffer.from(genesisHashes['zun-mainnet'], 'base64') }),
  ],
  ['the note', pay, { ...pay, note: bytes(3, 0xff) }],
  [
    'the bytes of a note that is no text',
    { ...pay, note: bytes(3, 0xff) },
    { ...pay, note: bytes(3, 0xfe) },
  ],
  ['an invisible character in the note', withNote('12345'), withNote('123\u200B45')],
  ['a note that imitates other bytes', withNote('0xffffff'), { ...pay, note: bytes(3, 0xff) }],
  ['the lease', pay, { ...pay, lease: bytes(32) }],
  ['the new controller', pay, { ...pay, rekeyTo: carol }],
  ...pairsOf(TransactionType.pay, 'paymentParams', payment),
  ...pairsOf(TransactionType.axfer, 'assetTransferParams', assetTransfer),
  ...pairsOf(TransactionType.keyreg, 'keyregParams', keyreg),
  [
    'whether an account goes offline for good',
    { type: TransactionType.keyreg, keyregParams: {} },
    { type: TransactionType.keyreg, keyregParams: { nonParticipation: true } },
  ],
  ...pairsOf(TransactionType.acfg, 'assetConfigParams', assetConfig),
  ...pairsOf(TransactionType.afrz, 'assetFreezeParams', assetFreeze),
  ...pairsOf(TransactionType.appl, 'appCallParams', call),
  ...tokenCalls.flatMap(([signature, args, others]): Pair[] => {
    const one = tokenCall(signature, args);
    const changed = others.map((other, i): Pair => [
      `${signature}: argument ${i + 1}`,
      one,
      tokenCall(signature, args.with(i, other)),
    ]);
    return [
      ...changed,
      [`${signature}: an additional argument`, one, tokenCall(signature, args, bytes(3))],
    ];
  }),
  ...[
    ['nobody or oneself', [ALGORAND_ZERO_ADDRESS_STRING, 5], [alice, 5]],
    ['oneself or somebody else', [alice, 5], [carol, 5]],
  ].map(([who, ...args]): Pair => {
    const [one, other] = args.map((values) =>
      tokenCall('arc72_approve(address,uint256)void', values as ABIValue[]),
    );
    return [`who may take an NFT: ${who}`, one!, other!];
  }),
];

/** Nobody can judge these, and none of them can take anything. The signer phone shows them all the same. */
const technical = [
  'the first round',
  'the last round',
  'the name of the network',
  'the lease',
  'appl: boxes',
  'appl: rejectVersion',
];

const Stack = createNativeStackNavigator<RouteParamList>();

async function show<Name extends keyof RouteParamList>(
  name: Name,
  component: ComponentType,
  params: RouteParamList[Name],
) {
  await render(
    <NavigationContainer initialState={{ routes: [{ name, params: params as object }] }}>
      <Stack.Navigator screenOptions={{ headerShown: false }}>
        <Stack.Screen name={name} component={component as never} />
      </Stack.Navigator>
    </NavigationContainer>,
  );
}

type Node = string | { children: Node[] | null } | null;
const textsIn = (node: Node): string[] =>
  typeof node === 'string' ? [node] : (node?.children?.flatMap(textsIn) ?? []);

async function read(): Promise<string> {
  await waitFor(() => expect(screen.queryByText(/^Reading the transaction/)).toBeNull());
  const text = textsIn(screen.toJSON() as Node).join('\n');
  await screen.unmount();
  return text;
}

const build = (fields: Fields) =>
  new Transaction({ sender: alice, suggestedParams, ...fields } as TransactionParams);

async function readOnSignerPhone(fields: Fields): Promise<string> {
  const request = await RemoteSignerService.createSigningRequest([build(fields)], []);
  await show('RemoteSignerTransactionReview', TransactionReviewScreen, { request });
  await fireEvent.press(screen.getByRole('button', { name: 'Show Full Details' }));
  return read();
}

async function readForDApp(fields: Fields): Promise<string> {
  const transactions = [bytesToBase64(build(fields).toByte())];
  const account = { address: alice, type: 'standard' } as AccountRecord;
  await show('UniversalTransactionSigning', UniversalTransactionSigningScreen, {
    transactions,
    account,
  });
  return read();
}

beforeEach(() => {
  for (const level of ['log', 'warn', 'error'] as const)
    jest.spyOn(console, level).mockReturnValue();
  jest.spyOn(simulation, 'simulateCall').mockRejectedValue(new Error('Offline'));
  jest.spyOn(labels, 'readTokenLabels').mockResolvedValue(new Map());
  jest
    .spyOn(NetworkService.prototype, 'getSuggestedParams')
    .mockResolvedValue({ ...suggestedParams });
});
afterEach(() => jest.restoreAllMocks());

test.each(pairs)('%s is shown on the signer phone', async (_, one, other) => {
  expect(await readOnSignerPhone(one)).not.toBe(await readOnSignerPhone(other));
});

test.each(pairs.filter(([name]) => !technical.includes(name)))(
  '%s is shown for a dApp',
  async (_, one, other) => {
    expect(await readForDApp(one)).not.toBe(await readForDApp(other));
  },
);

const base64Url = (value: Uint8Array) => Buffer.from(value).toString('base64url');
const callLink: AppCallRouteParams = {
  senderAddress: alice,
  appId: 7,
  networkId: 'zun-mainnet',
  args: [],
  boxes: [],
  foreignApps: [],
  foreignAssets: [],
  foreignAccounts: [],
};
const changedCall: Required<AppCallRouteParams> = {
  senderAddress: bob,
  appId: 8,
  networkId: 'algorand-mainnet',
  method: 'take()void',
  args: [base64Url(long(1))],
  boxes: ['AAAA'],
  foreignApps: [8],
  foreignAssets: [9],
  foreignAccounts: [carol],
  fee: 5000,
  note: 'Hi',
};
const keys = ([voteKey, selectionKey, stateProofKey]: number[]) => ({
  votekey: base64Url(bytes(32, voteKey)),
  selkey: base64Url(bytes(32, selectionKey)),
  sprfkey: base64Url(bytes(64, stateProofKey)),
});
const keyregLink: KeyregRouteParams = {
  address: alice,
  networkId: 'zun-mainnet',
  isOnline: true,
  votefst: 1,
  votelst: 10,
  votekd: 3,
  ...keys([1, 1, 1]),
};
const changedKeyreg: Required<KeyregRouteParams> = {
  address: bob,
  networkId: 'algorand-mainnet',
  isOnline: false,
  ...keys([2, 2, 2]),
  votefst: 2,
  votelst: 11,
  votekd: 4,
  fee: 5000,
  note: 'Hi',
};

async function readLink(link: AppCallRouteParams | KeyregRouteParams): Promise<string> {
  await ('appId' in link
    ? show('AppCallConfirm', AppCallConfirmScreen, link)
    : show('KeyregConfirm', KeyregConfirmScreen, link));
  return read();
}

test.each([
  ...Object.entries(changedCall).map(([field, value]) => [field, callLink, { [field]: value }]),
  ['an application that can’t exist', callLink, { appId: 0 }],
  ...Object.entries(changedKeyreg).map(([field, value]) => [field, keyregLink, { [field]: value }]),
  ...tokenCalls.flatMap(([method, args, others]) =>
    others.map((other, i) => {
      const link = (values: ABIValue[]) => {
        const [, ...encoded] = tokenCall(method, values).appCallParams.appArgs;
        return { ...callLink, method, args: encoded.map(base64Url) };
      };
      return [`${method}: argument ${i + 1}`, link(args), link(args.with(i, other))];
    }),
  ),
] as [string, AppCallRouteParams, Partial<AppCallRouteParams>][])(
  '%s is shown on the page of a link',
  async (_, link, changes) => {
    expect(await readLink(link)).not.toBe(await readLink({ ...link, ...changes }));
  },
);

test('the page of a link says that keys are valid from round 0 on', async () => {
  expect(await readLink({ ...keyregLink, votefst: 0 })).toMatch(/First Round\W*0\W*Last Round/);
});
