/*
 * Checks the labels and signed amounts that a history shows, using real transactions on a local
 * chain. Each case creates its own owner, lets it or others act, reads the history back through
 * the network service and compares the texts, newest first. The other tests cover the fees of
 * balance guards and the labels of encoded notes. The chain, its clock and the asset are shared,
 * so beforeAll has to run first.
 */
import { Address, assignGroupID, type Transaction, TransactionType } from 'algosdk';

import { createAsset, fund, giveAsset, rekey } from '~/devnet/actions';
import { mintToken } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { transfer } from '~/devnet/swaps/group';
import { assetTransfer, payment, sendGroup } from '~/tests/support/devnetTransactions';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { lightTheme } from '@/theme/theme';
import { describeTransaction, encodedNoteLabel } from './describeTransaction';
import { feesOf, listedRows } from './listedRows';

const { running } = networkOnDevnet();
const chain = () => running.devnet.world.chains.zun;
const friend = person('alice').address;
const thief = person('a thief').address;
const TOKEN = 395614;
let asset: number;

beforeAll(() => {
  let time = chain().lastRoundTime;
  // Every reading is 3 later than the one before, so no two transactions get the same time by
  // accident.
  chain().clock = () => (time += 3);
  fund(chain(), thief, 100_000_000n);
  const thing = { name: 'Thing', unitName: 'THG', decimals: 0, total: 1000n };
  // The thief is creator and clawback address, which lets it hand out units and also take them
  // back from an owner.
  asset = createAsset(chain(), { ...thing, creator: thief, clawback: thief });
});

/** An account with 9 units of an asset and of a token. */
function createOwner(name: string): string {
  // The address follows from the name, so every test needs a name of its own to start with an
  // empty history.
  const { address } = person(`an owner, ${name}`);
  fund(chain(), address, 1_000_000n);
  giveAsset(chain(), asset, address, 9n);
  mintToken(chain(), TOKEN, address, 9n);
  return address;
}

/** What happened since the account was created, newest first. */
async function readHistory(address: string) {
  const network = running.NetworkService.getInstance('zun-mainnet');
  const { transactions } = await network.getAllTransactionHistory(address);
  // The last three rows are the oldest and come from createOwner. If that function produces more
  // or fewer rows, this number has to change with it.
  const rows = listedRows(transactions).slice(0, -3);
  const texts = rows.map((row) => {
    const { label, sign } = describeTransaction(row, address, lightTheme.colors);
    return sign === undefined ? label : `${label} ${sign}${row.amount}`;
  });
  // feesOf gets the unfiltered transactions, because the guards whose fees it reports have no rows
  // of their own.
  return { texts, fees: rows.map((row) => feesOf(row, transactions)) };
}

type Fields = Parameters<typeof sendGroup>[1][1];
const send = (sender: string, fields: Fields) => sendGroup(chain(), [sender, fields]);
const withNote = (text: string) => ({ note: Buffer.from(text) });
const give = (id: number, from: string, to: string, amount: bigint) =>
  transfer(chain(), from, id, to, amount);
/**
 * Gives the transactions a common group id, so that they are applied and listed as one group.
 */
const together = (...transactions: Transaction[]) => chain().apply(assignGroupID(transactions));
/** What a thief would like to hide in a transaction that looks harmless. */
const rekeyed = (txn: Transaction) => Object.assign(txn, { rekeyTo: Address.fromString(thief) });

test.each<[string, (me: string) => unknown, string[]]>([
  [
    'adding and removing an asset',
    (me) => {
      // Read the expected texts from the end: the 9 units leave with the closing, then come an
      // opt-in and the removal of an empty holding.
      send(me, assetTransfer(asset, thief, { amount: 9n, closeRemainderTo: me }));
      send(me, assetTransfer(asset, me));
      send(me, assetTransfer(asset, me, { closeRemainderTo: me }));
    },
    ['Opted Out', 'Opted In', 'Opted Out -9'],
  ],
  [
    'closing the account',
    (me) => {
      send(me, assetTransfer(asset, thief, { closeRemainderTo: thief }));
      // One payment that closes the account gives two rows: the 1,000 for the friend, and the
      // remainder for the thief.
      send(me, payment(friend, 1_000n, thief));
    },
    ['Account Closed -1097000', 'Sent -1000', 'Opted Out -9'],
  ],
  [
    'messages',
    (me) => {
      send(me, { ...payment(me, 0n), ...withNote('zun-msg-key:v1:AA==') });
      send(me, { ...payment(friend, 0n), ...withNote('zun-msg:v2:e30=') });
    },
    ['Message', 'Messaging Enabled'],
  ],
  [
    'rekeyings in transactions of any kind',
    (me) => {
      rekey(chain(), me, friend);
      rekey(chain(), me, me);
      chain().apply([rekeyed(give(0, me, friend, 5n))]);
      // A token transfer is an application call, so it gives two rows: "Sent -5" for the tokens
      // and "Rekeyed" for the call. The coin payment above shows both in one row, "Rekeyed -5".
      chain().apply([rekeyed(give(TOKEN, me, friend, 5n))]);
      const keyregParams = {};
      send(me, { type: TransactionType.keyreg, keyregParams, rekeyTo: Address.fromString(thief) });
    },
    ['Rekeyed', 'Rekeyed', 'Sent -5', 'Rekeyed -5', 'Own Key Back', 'Rekeyed'],
  ],
  [
    "a stranger's rekeying",
    (me) => chain().apply([rekeyed(give(0, thief, me, 0n))]),
    ['Received 0'],
  ],
  [
    'an asset that its clawback address takes from the account and returns',
    (me) => send(thief, assetTransfer(asset, me, { amount: 9n, assetSender: me })),
    [],
  ],
  ['a payment to itself', (me) => send(me, payment(me, 5n)), ['Self 5']],
  [
    'a group of nothing but transfers to itself',
    (me) => together(give(0, me, me, 5n), give(asset, me, me, 6n)),
    ['Self 6', 'Self 5'],
  ],
  [
    'a group that hides something in transfers to itself',
    (me) => {
      const closing = give(asset, me, me, 3n);
      // The amount of 3 goes back to the account, but the remainder takes all 9 units to the
      // thief, hence "Opted Out -9".
      Object.assign(closing.assetTransfer!, { closeRemainderTo: Address.fromString(thief) });
      const payment = rekeyed(give(0, me, me, 5n));
      // The payment to the friend would make plain transfers to itself look like balance guards.
      // Those that close or rekey must still get rows.
      together(give(0, me, friend, 1n), closing, payment, rekeyed(give(TOKEN, me, me, 2n)));
    },
    ['Rekeyed', 'Rekeyed 5', 'Opted Out -9', 'Sent -1'],
  ],
])('%s', async (name, act, expected) => {
  const me = createOwner(name);
  act(me);
  expect((await readHistory(me)).texts).toEqual(expected);
});

test('balance guards are only mentioned by their fees', async () => {
  const me = createOwner('who swaps');
  const sale = give(TOKEN, me, friend, 4n);
  // The three transfers to itself get no rows. Their fees of 1,000 each add up to the guardFee of
  // 3,000, apart from the 1,000 for the sale.
  together(sale, give(0, me, me, 5n), give(asset, me, me, 6n), give(TOKEN, me, me, 1n));
  await expect(readHistory(me)).resolves.toEqual({
    texts: ['Sent -4'],
    fees: [{ fee: 1000n, guardFee: 3000n }],
  });
});

test.each([
  ['zun-msg:v2:e30=', 'Encrypted message'],
  ['zun-msg-key:v1:AA==', 'Messaging key'],
  ['for lunch', undefined],
  [undefined, undefined],
])('the encoded content of the note %j is "%s"', (note, text) => {
  // An ordinary note gives undefined just as a missing one does, so readable text isn't replaced
  // by a label.
  expect(encodedNoteLabel(note)).toBe(text);
});
