/*
 * Runs the sample contracts on one development network that all tests share. `call` builds an
 * application call from alice, `simulate` tries it out without submitting it, and `client.send`
 * submits it. State carries over from test to test and their order matters: the check of the
 * services looks for the transfers that the tests before it have sent.
 */
import {
  ABIMethod,
  getApplicationAddress,
  makeApplicationNoOpTxnFromObject,
  makeApplicationOptInTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  modelsv2,
  SignedTransaction,
} from 'algosdk';
import type { ABIType, ABIValue, SuggestedParams } from 'algosdk';
import { startDevnet } from '../../devnet.ts';
import type { Devnet } from '../../devnet.ts';
import { nftTransfers } from '../../nfts.ts';
import { person } from '../../people.ts';
import { GUESTBOOK } from '../../seed/seed.ts';
import { connect } from '../../testClient.ts';
import type { Client } from '../../testClient.ts';
import { tokenBalance, tokenTransfers } from '../../tokens.ts';
import { deployScam, SCAM_APP } from '../../swaps/contractAttacks.ts';
import { guestBox } from './guestbook.ts';
import { BORROW } from './scam.ts';

const alice = person('alice');
const dave = person('dave');
const USDC = 395614;
const HARBOUR_LIGHTS = 40400001;

let devnet: Devnet;
let client: Client;
let suggestedParams: SuggestedParams;

beforeAll(async () => {
  devnet = await startDevnet();
  client = connect(devnet.url);
});
afterAll(() => devnet.close());
// The parameters carry the range of rounds in which a transaction is valid, so each test fetches
// them again instead of relying on a range that may have passed.
beforeEach(async () => {
  suggestedParams = await client.algod.getTransactionParams().do();
});

/**
 * The selector comes first, followed by one encoded argument each, so `args` must have the order
 * of the signature. The boxes are given by their raw names and belong to the called application.
 */
function call(appIndex: number, signature: string, args: ABIValue[], boxes: Uint8Array[] = []) {
  const method = ABIMethod.fromSignature(signature);
  return makeApplicationNoOpTxnFromObject({
    sender: alice.address,
    appIndex,
    appArgs: [
      method.getSelector(),
      ...args.map((value, i) => (method.args[i]!.type as ABIType).encode(value)),
    ],
    boxes: boxes.map((name) => ({ appIndex, name })),
    suggestedParams,
  });
}

/**
 * A call that fails doesn't reject here. The tests find the reason in `failureMessage` of the
 * returned group.
 */
async function simulate(transaction: ReturnType<typeof call>) {
  const unsigned = new SignedTransaction({ txn: transaction, sig: new Uint8Array(64) });
  // Allowing unnamed resources lets the call use boxes that it doesn't reference, and the answer
  // then lists them, which `boxesOf` needs.
  const request = new modelsv2.SimulateRequest({
    txnGroups: [new modelsv2.SimulateRequestTransactionGroup({ txns: [unsigned] })],
    allowEmptySignatures: true,
    allowUnnamedResources: true,
    fixSigners: true,
  });
  const { txnGroups } = await client.algod.simulateTransactions(request).do();
  return txnGroups[0]!;
}

const boxesOf = async (transaction: ReturnType<typeof call>) =>
  (await simulate(transaction)).unnamedResourcesAccessed!.boxes!.map(({ name }) => name);

/**
 * A box costs 2,500 base units plus 400 for each byte of its name and value. A name of 33 bytes
 * and a value of 32 make 2,500 + 400 * 65 = 28,500.
 */
const boxPayment = (contractId: number) =>
  makePaymentTxnWithSuggestedParamsFromObject({
    sender: alice.address,
    receiver: getApplicationAddress(contractId),
    amount: 28_500,
    suggestedParams,
  });

test.each([
  ['token', USDC, 'arc200_transfer(address,uint256)bool', [dave.address, 1_000_000n]],
  [
    'NFT',
    HARBOUR_LIGHTS,
    'arc72_transferFrom(address,address,uint256)void',
    [alice.address, dave.address, 2n],
  ],
] as const)(
  'the transfer of a %s needs references to its boxes and a payment for the new one',
  async (_, id, method, args) => {
    // The same transfer is sent three times, each time with one more requirement met: without
    // references, with them, and finally behind a payment. The payment must come first in the
    // group, so that the contract's account can afford the new box when the call creates it.
    const unnamed = call(id, method, [...args]);
    const boxes = await boxesOf(unnamed);
    await expect(client.send(alice, unnamed)).rejects.toThrow('invalid Box reference');
    await expect(client.send(alice, call(id, method, [...args], boxes))).rejects.toThrow(
      'below min',
    );
    await client.send(alice, boxPayment(id), call(id, method, [...args], boxes));
  },
);

test('services see the transfers', () => {
  const { zun } = devnet.world.chains;
  // The exact amount holds only if dave had none of this token before the transfer above.
  expect(tokenBalance(zun, USDC, dave.address)).toBe(1_000_000n);
  expect(tokenTransfers(zun, { address: dave.address })).toMatchObject([
    { sender: alice.address, contractId: USDC, amount: 1_000_000n },
  ]);
  expect(nftTransfers(zun).at(-1)).toMatchObject({ to: dave.address, tokenId: 2n });
});

test('a simulation returns the result of a call and changes nothing', async () => {
  const { zun } = devnet.world.chains;
  const { length } = zun.history.all;
  const { txnResults, failureMessage } = await simulate(
    call(USDC, 'arc200_balanceOf(address)uint256', [dave.address]),
  );
  const [log] = txnResults[0]!.txnResult.logs!;
  // A method's return value is logged behind a prefix of four bytes, which must be cut off before
  // the rest can be read as a big-endian number.
  expect(BigInt(`0x${Buffer.from(log!.subarray(4)).toString('hex')}`)).toBe(
    tokenBalance(zun, USDC, dave.address) ?? 0n,
  );

  // The amount still fits into a uint256, so encoding it works and the refusal comes from the
  // contract.
  const tooMuch = call(USDC, 'arc200_transfer(address,uint256)bool', [dave.address, 2n ** 255n]);
  expect((await simulate(tooMuch)).failureMessage).toContain('insufficient balance');
  expect(failureMessage).toBeUndefined();
  expect(zun.history.all).toHaveLength(length);
});

test('a transfer to oneself fails without a sufficient balance', async () => {
  // Simulates that alice sends herself her whole balance plus `more`. The balance would be the
  // same afterwards, so only an explicit check can tell the two cases apart: exactly the balance
  // passes, one unit above it fails.
  const keep = async (more: bigint) => {
    const amount = tokenBalance(devnet.world.chains.zun, USDC, alice.address)! + more;
    const args = [alice.address, amount] as const;
    const transfer = call(USDC, 'arc200_transfer(address,uint256)bool', [...args]);
    return (await simulate(transfer)).failureMessage;
  };
  expect(await keep(0n)).toBeUndefined();
  expect(await keep(1n)).toContain('insufficient balance');
});

test('a contract can only access the resources that its group references', async () => {
  const lend = call(SCAM_APP, BORROW, [USDC, 1n]);
  deployScam(devnet.world.chains.zun);
  // The call passes the token's id only as an argument and not among its foreign applications, so
  // the contract's inner call to it is refused.
  await expect(client.send(alice, lend)).rejects.toThrow(`unavailable App ${USDC}`);
});

test('the guestbook counts visits, stores a text and sends gifts', async () => {
  // `visit` writes to local state only for accounts that have opted in, so this has to come before
  // `sign`.
  const optIn = makeApplicationOptInTxnFromObject({
    sender: alice.address,
    appIndex: GUESTBOOK,
    suggestedParams,
  });
  await client.send(alice, optIn);
  // Latin-1 turns each character back into one byte. UTF-8 would make two bytes of each one above
  // 127, and so name another box.
  const box = Buffer.from(guestBox(alice.address), 'latin1');
  await client.send(alice, call(GUESTBOOK, 'sign(string)uint64', ['I was here'], [box]));
  const gift = await client.send(alice, call(GUESTBOOK, 'gift(uint64)void', [5000]));
  expect(gift.innerTxns![0]!.txn.txn.payment).toMatchObject({ amount: 5000n });

  const { value } = await client.algod.getApplicationBoxByName(GUESTBOOK, box).do();
  expect(Buffer.from(value).toString()).toContain('I was here');
  const { account } = await client.indexer.lookupAccountByID(alice.address).do();
  expect(account.appsLocalState).toMatchObject([
    { id: BigInt(GUESTBOOK), keyValue: [{ value: { uint: 1n } }] },
  ]);
});
