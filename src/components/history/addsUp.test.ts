/*
 * Puts an account on a local chain through a shuffled series of payments, swaps, closings,
 * clawbacks and contract calls, then checks that its history explains its balance. Every action
 * gets the same Run and changes the chain directly, while the wallet store only watches the
 * address and loads what happened. sumOfRows then adds up the amounts with the signs that the list
 * shows. The sums must equal the balances twice: in the history of the whole account and in the
 * separate history of each asset. Fees aren't part of the rows' amounts, so they are added back to
 * the coin balance.
 */
import { Address, getApplicationAddress, OnApplicationComplete, TransactionType } from 'algosdk';

import { createAsset, fund, mintCoins, pay } from '~/devnet/actions';
import type { Chain } from '~/devnet/chain/Chain';
import { methodArgs } from '~/devnet/chain/contracts/abi';
import {
  CLAW_BACK,
  GIVE_OFTEN,
  IS_MALICIOUS,
  PAY_OFTEN,
  PRETEND_TRANSFER,
} from '~/devnet/chain/contracts/scam';
import { approveToken, call, mintToken, sendToken } from '~/devnet/contractActions';
import type { NetworkKey } from '~/devnet/networks';
import { type Person, person } from '~/devnet/people';
import { tokenHoldings } from '~/devnet/tokens';
import { assetTransfer, payment, sendGroup } from '~/tests/support/devnetTransactions';
import { randomFrom } from '~/tests/support/randomFrom';
import { networkIds, swapsOnDevnet } from '~/tests/support/swapsOnDevnet';
import { lightTheme } from '@/theme/theme';
import type { TransactionRecord } from '@/services/network/types';
import { describeTransaction } from './describeTransaction';
import { listedRows } from './listedRows';

const { running, quote, execute, getBalance } = swapsOnDevnet();
const [friend, stranger] = ['a friend', 'a stranger'].map((name) => person(name).address) as [
  string,
  string,
];

interface Run {
  network: NetworkKey;
  chain: Chain;
  me: Person;
  /** From 0 to below the limit. */
  random: (limit: number) => number;
  /** An asset that the stranger has created, and can take back. */
  asset: number;
  /** The stranger's contract. */
  contract: number;
}

const [USDC, GEMS] = [31566704, 230946361];
const [AUSDC, TOKEN, OTHER_TOKEN] = [302190, 395614, 420069];
const swapped = { zun: [0, AUSDC, TOKEN, OTHER_TOKEN], algorand: [0, USDC, GEMS] };
const TRANSFER_FROM = 'arc200_transferFrom(address,address,uint256)bool';

/**
 * From 0 to 49,999, so payments of nothing can occur as well.
 */
const smallAmount = ({ random }: Run) => BigInt(random(50_000));
const balance = ({ network, me }: Run, id: number) => getBalance(network, me, id);
const contractAddress = ({ contract }: Run) => getApplicationAddress(contract).toString();
/**
 * The list must not be empty. It may contain undefined, which getNothing uses to leave a field
 * out.
 */
const pick = <T>({ random }: Run, ...list: T[]): T => list[random(list.length)]!;

/**
 * An opt-in is a transfer of nothing to oneself. Actions that need the asset call this first,
 * because an earlier one may have closed the holding or the whole account.
 */
function optIn(run: Run): void {
  const { address } = run.me;
  if (run.chain.ledger.holdings.of(address).has(run.asset)) return;
  sendGroup(run.chain, [address, assetTransfer(run.asset, address)]);
}

/** What the owner does, and what others do to the account. */
const actions: Record<string, (run: Run) => unknown> = {
  pay: (run) => pay(run.chain, run.me.address, friend, smallAmount(run)),
  bePaid: (run) => fund(run.chain, run.me.address, smallAmount(run)),
  receiveAsset(run) {
    optIn(run);
    // At least 1 unit, so that this is never mistaken for an empty transfer.
    sendGroup(run.chain, [
      stranger,
      assetTransfer(run.asset, run.me.address, { amount: 1n + smallAmount(run) }),
    ]);
  },
  sendAsset(run) {
    optIn(run);
    const amount = balance(run, run.asset) / 3n;
    sendGroup(run.chain, [run.me.address, assetTransfer(run.asset, stranger, { amount })]);
  },
  /** As the wallet does it. */
  removeAsset(run) {
    optIn(run);
    const { address } = run.me;
    // The whole balance leaves as the amount, so nothing remains for closeRemainderTo, which
    // merely ends the holding. An empty holding is sent to the account itself.
    const amount = balance(run, run.asset);
    const receiver = amount ? stranger : address;
    sendGroup(run.chain, [
      address,
      assetTransfer(run.asset, receiver, { amount, closeRemainderTo: address }),
    ]);
  },
  giveAwayAsset(run) {
    optIn(run);
    // Amount and remainder are separate movements. Of 9 units, the stranger gets 4 and then 5; if
    // the 4 go to the account itself, all 9 leave as the remainder.
    const more = { amount: balance(run, run.asset) / 2n, closeRemainderTo: stranger };
    sendGroup(run.chain, [
      run.me.address,
      assetTransfer(run.asset, pick(run, run.me.address, stranger), more),
    ]);
  },
  closeAccount(run) {
    const { address } = run.me;
    // Holdings and application opt-ins have to go first, because an account that still has them
    // can't be closed.
    for (const [id] of run.chain.ledger.holdings.of(address).entries()) {
      const closeRemainderTo = run.chain.ledger.assets.get(id)!.creator;
      sendGroup(run.chain, [address, assetTransfer(id, closeRemainderTo, { closeRemainderTo })]);
    }
    // Clearing the state works even if the application would refuse an ordinary opt-out.
    for (const [appIndex] of run.chain.ledger.optIns.of(address).entries()) {
      const appCallParams = { appIndex, onComplete: OnApplicationComplete.ClearStateOC };
      sendGroup(run.chain, [address, { type: TransactionType.appl, appCallParams }]);
    }
    // Covers an amount of 0 or 300,000, with the remainder going to the same recipient or to
    // another one.
    sendGroup(run.chain, [
      address,
      payment(friend, pick(run, 0n, 300_000n), pick(run, friend, stranger)),
    ]);
    // The remaining actions of the series use the same address, so it needs coins again.
    fund(run.chain, address, 50_000_000n);
  },
  async swap(run) {
    const { network, me } = run;
    const ids = swapped[network];
    // The coin can always be chosen, whatever its balance. Other assets need more than 10,000
    // units, so that half of them is still an amount worth swapping.
    const from = pick(run, 0, ...ids.filter((id) => balance(run, id) > 10_000n));
    const to = pick(run, ...ids.filter((id) => id !== from));
    const amount = from ? balance(run, from) / 2n : 1_000_000n;
    await execute(network, me, await quote(network, me, from, to, amount));
  },
  writeMessage: (run) =>
    sendGroup(run.chain, [
      run.me.address,
      { ...payment(friend, 0n), note: Buffer.from('zun-msg:v2:aGVsbG8=') },
    ]),
  registerKey: (run) =>
    sendGroup(run.chain, [run.me.address, { type: TransactionType.keyreg, keyregParams: {} }]),
  payItself: (run) => pay(run.chain, run.me.address, run.me.address, smallAmount(run)),
  // A single group with an incoming, an outgoing and a circular payment: the balance changes by 3
  // minus the amount sent, and the 5 must not count.
  signGroup: (run) =>
    sendGroup(
      run.chain,
      [stranger, payment(run.me.address, 3n)],
      [run.me.address, payment(stranger, smallAmount(run))],
      [run.me.address, payment(run.me.address, 5n)],
    ),

  // The stranger sometimes rekeys to its own address, which leaves its own key in charge, so it
  // can go on signing in later actions.
  getNothing: (run) =>
    sendGroup(run.chain, [
      stranger,
      {
        ...payment(run.me.address, 0n),
        rekeyTo: pick(run, undefined, Address.fromString(stranger)),
      },
    ]),
  // Closes a new account each time. The amount and the remainder are drawn separately, so the
  // owner may get both, one of them or neither.
  getRestOfAccount(run) {
    const { address } = person(`a stranger ${run.random(1e9)}`);
    fund(run.chain, address, 300_000n);
    const closeRemainderTo = pick(run, run.me.address, friend);
    const receiver = pick(run, run.me.address, friend, address);
    sendGroup(run.chain, [address, payment(receiver, pick(run, 0n, 150_000n), closeRemainderTo)]);
  },
  // The holder has 100 units and sends 0 or 40 of them, so the remainder is 100 or 60. If the
  // owner is drawn for the remainder only, 40 go to the stranger and 60 arrive here.
  getRestOfAsset(run) {
    optIn(run);
    const { address } = person(`a holder ${run.random(1e9)}`);
    fund(run.chain, address, 300_000n);
    sendGroup(run.chain, [address, assetTransfer(run.asset, address)]);
    sendGroup(run.chain, [stranger, assetTransfer(run.asset, address, { amount: 100n })]);
    const closeRemainderTo = pick(run, run.me.address, stranger);
    const more = { amount: pick(run, 0n, 40n), closeRemainderTo };
    sendGroup(run.chain, [
      address,
      assetTransfer(run.asset, pick(run, run.me.address, stranger), more),
    ]);
  },
  loseAssetToClawback(run) {
    optIn(run);
    // The sender of the transaction is the clawback address, and assetSender is the one who loses
    // the units. If the owner is also the receiver, the balance stays the same.
    const more = { assetSender: run.me.address, amount: balance(run, run.asset) / 2n };
    const clawback = contractAddress(run);
    sendGroup(run.chain, [
      clawback,
      assetTransfer(run.asset, pick(run, stranger, run.me.address), more),
    ]);
  },
  loseAssetToContract(run) {
    optIn(run);
    sendGroup(run.chain, [
      stranger,
      assetTransfer(run.asset, run.me.address, { amount: 1_000_000n }),
    ]);
    // The asset is listed as a foreign asset besides being an argument, because a contract can
    // only reach assets that are available to its call.
    const appCallParams = {
      appIndex: run.contract,
      onComplete: OnApplicationComplete.NoOpOC,
      appArgs: methodArgs(CLAW_BACK, [run.asset]),
      foreignAssets: [run.asset],
    };
    sendGroup(run.chain, [run.me.address, { type: TransactionType.appl, appCallParams }]);
  },
  bePaidByContract: ({ chain, me, contract, random }) =>
    call(chain, stranger, contract, PAY_OFTEN, [me.address, random(9), 3, 'Free coins!']),
};

const tokenActions: typeof actions = {
  receiveToken: (run) => mintToken(run.chain, TOKEN, run.me.address, smallAmount(run)),
  sendToken: (run) => sendToken(run.chain, TOKEN, run.me.address, friend, balance(run, TOKEN) / 3n),
  // The owner signs the call, yet the tokens come in: the friend has approved the owner, who
  // fetches them.
  claim({ chain, me }) {
    mintToken(chain, TOKEN, friend, 1_000n);
    approveToken(chain, TOKEN, friend, me.address, 1_000n);
    call(chain, me.address, TOKEN, TRANSFER_FROM, [friend, me.address, 1_000n]);
  },
  // The reverse of claim: tokens leave the account in a transaction that the friend signs.
  letFriendClaim(run) {
    const amount = balance(run, TOKEN) / 5n;
    approveToken(run.chain, TOKEN, run.me.address, friend, amount);
    call(run.chain, friend, TOKEN, TRANSFER_FROM, [run.me.address, friend, amount]);
  },
  receiveTokenTwice(run) {
    for (const holder of [run.me.address, contractAddress(run)])
      mintToken(run.chain, TOKEN, holder, 14n);
    call(run.chain, stranger, run.contract, GIVE_OFTEN, [run.me.address, TOKEN, 7, 2]);
  },
  beLiedAbout: ({ chain, me, contract }) =>
    call(chain, stranger, contract, PRETEND_TRANSFER, [me.address, stranger, 5_000_000_000n]),
};

/**
 * Shuffles in place and returns the same list. Drawing from 0 up to and including i lets an
 * element stay where it is, which an even distribution needs.
 */
function shuffle<T>(list: T[], random: Run['random']): T[] {
  for (let i = list.length - 1; i > 0; i--) {
    const j = random(i + 1);
    [list[i], list[j]] = [list[j]!, list[i]!];
  }
  return list;
}

/** By token id, with 0 for the coin. */
type Sums = Map<number, bigint>;
const add = (sums: Sums, id: number, amount: bigint) => sums.set(id, (sums.get(id) ?? 0n) + amount);

/** The amounts as the list shows them. */
function sumOfRows(rows: readonly TransactionRecord[], address: string): Sums {
  const sums: Sums = new Map();
  for (const row of listedRows(rows)) {
    const { sign } = describeTransaction(row, address, lightTheme.colors);
    // Transfers to itself carry no plus or minus and are skipped. Received 9, self 5 and sent 4
    // therefore add up to 5.
    if (sign) add(sums, row.assetId ?? 0, sign === '+' ? row.amount : -row.amount);
  }
  return sums;
}

/**
 * The app's modules are imported when a test runs, and thus after swapsOnDevnet has been called
 * above. Static imports would be evaluated before it.
 */
async function watch({ address }: Person) {
  const { MultiAccountWalletService } =
    await import('@/services/accounts/MultiAccountWalletService');
  const { useWalletStore } = await import('@/stores/walletStore');
  const { historyOfAsset, historyOn } = await import('@/stores/wallet/history/historyState');
  const { id } = await MultiAccountWalletService.addWatchAccount({ address });
  await useWalletStore.getState().initialize();
  // Hands out getState itself, not its result, so that each call of store() reads the current
  // state.
  return { id, store: useWalletStore.getState, historyOfAsset, historyOn };
}

/** To repeat a failure or to try others: `SEED=4 npx jest …` */
const seeds = process.env.SEED ? [Number(process.env.SEED)] : [1, 2, 3];

test.each(
  seeds.flatMap((seed) => [
    [seed, 'zun' as const],
    [seed, 'algorand' as const],
  ]),
)('the amounts of a history add up to the balance (seed %i, %s)', async (seed, network) => {
  // All draws come from this one generator. Adding, removing or moving a draw changes the rest of
  // the run for a given seed.
  const { upTo: random } = randomFrom(seed);
  const chain = running.devnet.world.chains[network];
  // The name contains seed and network, so no run inherits the history of another.
  const me = person(`owner ${seed} on ${network}`);
  const networkId = networkIds[network];
  for (const address of [me.address, friend, stranger]) fund(chain, address, 100_000_000n);
  // The contract comes before the asset, because its address becomes the asset's clawback address.
  const contract = chain.deploy({ contract: 'scam', creator: stranger });
  const clawback = getApplicationAddress(contract).toString();
  // The contract's address sends a transaction of its own in loseAssetToClawback, so it needs
  // coins.
  mintCoins(chain, clawback, 1_000_000n);
  chain.ledger.globals.of(contract).set(IS_MALICIOUS, 1n);
  const params = { name: 'Aramid USDC', unitName: 'aUSDC', decimals: 6, total: 10n ** 12n };
  const asset = createAsset(chain, { ...params, creator: stranger, clawback });
  const run: Run = { network, chain, me, random, asset, contract };
  const { id, store, historyOfAsset, historyOn } = await watch(me);

  // Spreading false adds nothing, so the token actions run on one network only: 18 actions there
  // become 24.
  const all = Object.values({ ...actions, ...(network === 'zun' && tokenActions) });
  // Each action occurs three times, which makes 72 steps with the token actions and 54 without.
  for (const action of shuffle([...all, ...all, ...all], random)) {
    await action(run);
    // Loads after about one step in eight, so that new transactions also have to be merged into a
    // history that is already partly loaded.
    if (random(8) === 0) await store().loadAllTransactions(id, networkId);
  }

  const state = () => store().accountStates[id]!;
  await store().loadAllTransactions(id, networkId);
  const listed = () => historyOn(networkId).read(state());
  // Every page is needed, since a sum without the oldest rows can't match the balance.
  while (listed().hasMore) await store().loadMoreTransactions(id, networkId);

  // Only the fees that the owner paid as sender. If 100 came in, 30 went out and the fee was 1,
  // the balance is 69 and the rows give 70.
  const fees = chain.history
    .of(me.address)
    .filter(({ txn }) => txn.sender.toString() === me.address)
    .reduce((sum, { txn }) => sum + txn.fee, 0n);
  const tokens = tokenHoldings(chain, me.address).map(({ token }) => token.contractId);
  const ids = [0, asset, ...(network === 'zun' ? [AUSDC, ...tokens] : [USDC, GEMS])];
  const owned = new Map(
    ids.map((id) => [id, getBalance(network, me, id) + (id === 0 ? fees : 0n)]),
  );
  const shown = sumOfRows(listed().transactions, me.address);
  expect(new Map(ids.map((id) => [id, shown.get(id) ?? 0n]))).toEqual(owned);

  // Each asset's history is loaded on its own and must lead to the same balance, and only the sum
  // for that asset is taken from it.
  const inOwnHistory: Sums = new Map();
  for (const tokenId of ids) {
    const token = [tokenId, tokens.includes(tokenId), networkId] as const;
    const history = () => historyOfAsset(networkId, tokenId, token[1]).read(state());
    await store().loadAssetTransactions(id, ...token);
    while (history().hasMore) await store().loadMoreAssetTransactions(id, ...token);
    const sums = sumOfRows(history().transactions, me.address);
    inOwnHistory.set(tokenId, sums.get(tokenId) ?? 0n);
  }
  expect(inOwnHistory).toEqual(owned);
});
