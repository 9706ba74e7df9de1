/*
 * Prepares, for each thing a user can do with an account, the devnet and the app's screen, and
 * hands back the steps that remain for the user. Calling an action already funds helpers, deploys
 * tokens and opens the screen, but none of the user's steps has run yet. The caller runs them in
 * order and asks `isDone` before and after, which reads the devnet's own state and not what the
 * app shows. The counter of helper accounts and the running dApp are shared by all scenarios, so a
 * dApp has to be disconnected before the next one starts.
 */
import { act } from '@testing-library/react-native';
import {
  assignGroupID,
  base64ToBytes,
  bytesToBase64,
  decodeSignedTransaction,
  type Transaction,
  TransactionType,
} from 'algosdk';

import { fund, giveAsset, transaction } from '~/devnet/actions';
import type { Chain } from '~/devnet/chain/Chain';
import { approveToken, createToken, mintToken } from '~/devnet/contractActions';
import type { Devnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { bob } from '~/devnet/seed/inhabitants';
import { GUESTBOOK } from '~/devnet/seed/seed';
import { tokenBalance } from '~/devnet/tokens';
import { type DApp, startDApp } from '~/devnet/walletconnect/dApps';
import { registerMessagingKey, decryptMessagesFor } from '~/tests/support/referenceMessenger';
import type { AccountRecord } from '../../src/services/model/types';
import { WalletConnectService } from '../../src/services/walletconnect/WalletConnectService';
import { useWalletStore } from '../../src/stores/walletStore';
import { AUTH_ACCOUNT } from './accounts';
import { open } from './screens';
import { pressInDialog, choose, fill, press, waitForText, type Step, waitForMessage } from './user';

interface ScenarioContext {
  account: AccountRecord;
  chain: Chain;
  devnet: Devnet;
}

/**
 * The caller expects `isDone` to be false before the first step, so a scenario must not prepare
 * anything that already fulfils it.
 */
interface Scenario {
  /** The last step waits for the success message. */
  steps: Step[];
  /** Whether the chain shows the result. */
  isDone(): boolean;
}

/**
 * `dollar` is what a swap pays with and `bought` what it receives, while `other` is only opted in
 * to. `bought` and `other` must differ: the same account runs both actions, and an earlier opt-in
 * would spare the swap its own.
 */
const networks = {
  zun: {
    networkId: 'zun-mainnet',
    name: 'Zun Network',
    dollar: 302190,
    bought: 302189,
    other: 40300001,
  },
  algorand: {
    networkId: 'algorand-mainnet',
    name: 'Algorand',
    dollar: 31566704,
    bought: 230946361,
    other: 401752010,
  },
} as const;
const networkOf = (chain: Chain) => networks[chain.network.key];

/**
 * Gives each helper a new label and so a new address. Balances can then be compared exactly, as
 * nobody else has paid that account before.
 */
let accountCount = 0;
function createFundedAccount(chain: Chain) {
  const somebody = person(`stranger ${accountCount++}`);
  fund(chain, somebody.address, 1_000_000n);
  return somebody;
}

let dApp: DApp | undefined;

/**
 * Does no harm after actions without a dApp. The variable is cleared so that a second call doesn't
 * close the same dApp again.
 */
export async function disconnectDApp(): Promise<void> {
  await WalletConnectService.getInstance().endAllSessions();
  await dApp?.close();
  dApp = undefined;
}

export type Action = keyof typeof actions;

/**
 * `satisfies` checks the shape of each scenario but keeps the literal keys, from which `Action` is
 * made.
 */
export const actions = {
  async send({ chain }) {
    const { address } = createFundedAccount(chain);
    await open('Send', { networkId: networkOf(chain).networkId, assetId: 0 });
    return {
      steps: [
        fill('Recipient Address or Name', address),
        fill(/^Amount/, '1.5'),
        waitForText(/^Total: 1.501/),
        press('Send Transaction'),
        press('Confirm & Send'),
        waitForMessage(/Transaction Sent!/),
      ],
      // In millionths of a coin: 1,000,000 from the funding and 1,500,000 from the payment. The
      // fee, which makes the total 1.501, is paid by the sender and doesn't count here.
      isDone: () => chain.ledger.balance(address) === 2_500_000n,
    };
  },

  async optIn({ account, chain }) {
    const { name, other } = networkOf(chain);
    await open('AddAsset');
    return {
      steps: [
        choose(name),
        fill('Asset Search', String(other)),
        press('Search'),
        press(new RegExp(`ID: ${other}`)),
        press('Opt In'),
        waitForMessage(/Successfully opted into/),
      ],
      // Asks for the holding and not for an amount, as an opt-in leaves a holding of zero.
      isDone: () => chain.ledger.holdings.of(account.address).has(other),
    };
  },

  /** Through two pools, for an asset that needs an opt-in. */
  async swap({ account: { id, address }, chain }) {
    const { networkId, dollar, bought } = networkOf(chain);
    giveAsset(chain, dollar, address, 5_000_000n);
    // The screen shows the result of a load that has begun in the last seconds, before the account had the asset
    await useWalletStore.getState().loadMultiNetworkBalance(id, true);
    // Reads the ledger at each call, so the same function serves before and after the swap. An
    // asset without an opt-in counts as 0.
    const held = (id: number) => chain.ledger.holdings.of(address).get(id)?.amount ?? 0n;
    await open('Swap', { networkId, assetId: dollar });
    return {
      steps: [
        press(/^Token to receive: (ZUN|ALGO)$/),
        press(new RegExp(`ID: ${bought}\\b`)),
        fill('Amount to pay', '2'),
        waitForText('Minimum Received'),
        press('Review Swap'),
        press('Sign'),
        waitForMessage(/Swap submitted successfully/),
      ],
      // Of the 5,000,000 units given, paying 2 takes 2,000,000. How much is bought depends on the
      // pools, so anything above zero will do.
      isDone: () => held(dollar) === 3_000_000n && held(bought) > 0n,
    };
  },

  async claim({ account: { address }, chain }) {
    const token = createToken(chain, { name: 'Shell', symbol: 'SHELL', decimals: 0 });
    // Bob owns 10 but approves 7, so a balance of 7 shows that the claim took the approved amount
    // and not all that he has.
    mintToken(chain, token, bob, 10n);
    approveToken(chain, token, bob, address, 7n);
    await open('ClaimableTokens');
    return {
      steps: [
        press(/^Shell from/),
        press('Claim Tokens'),
        press('Sign'),
        waitForMessage(/Claim submitted/),
      ],
      isDone: () => tokenBalance(chain, token, address) === 7n,
    };
  },

  /** A group in which the dApp signs the other transaction, and which it submits. */
  async dApp({ account, chain, devnet }) {
    const seller = createFundedAccount(chain);
    const payment = (sender: string, receiver: string, amount: number) =>
      transaction(chain, {
        type: TransactionType.pay,
        sender,
        paymentParams: { receiver, amount },
      });
    // The group's ID becomes part of both transactions, so it must be assigned before they are
    // encoded or signed.
    const [theirs, ours] = assignGroupID([
      payment(seller.address, account.address, 49_000),
      payment(account.address, seller.address, 300_000),
    ]) as [Transaction, Transaction];
    // An empty list of signers tells the wallet not to sign that transaction. The answer keeps the
    // order of the entries, so the wallet's signature is at index 1.
    const entries = [
      { txn: bytesToBase64(theirs.toByte()), signers: [] },
      { txn: bytesToBase64(ours.toByte()) },
    ];
    await open('HomeMain');
    // Also kept in the module's variable, where `disconnectDApp` finds it after the test.
    const asking = (dApp = await startDApp(1, devnet.url));
    await act(() => WalletConnectService.getInstance().pair(asking.link));
    // Filled in later by a chain of promises that is deliberately not awaited: the approval comes
    // only when the user presses Connect, and that is one of the steps returned below. Waiting
    // here would never end.
    let signed: string | undefined;
    asking.approval
      .then(() => asking.request('algo_signTxn', [entries]))
      .then((answered) => (signed = (answered as string[])[1]))
      .catch(() => {}); // the wallet shows the reason
    // Must not run before `signed` is set, which the third step ensures. The transactions go in
    // the order in which they were grouped.
    const submit = () =>
      chain.submit(
        [theirs.signTxn(seller.secretKey), base64ToBytes(signed!)].map(decodeSignedTransaction),
      );
    return {
      steps: [
        press('Connect'),
        press('Sign'),
        () => (signed ? submit : undefined),
        waitForMessage(/Transaction Signed Successfully/),
      ],
      // The seller starts with 1,000,000, pays 49,000 and receives 300,000. That leaves 1,251,000,
      // less 1,000 for the fee of its own payment.
      isDone: () => chain.ledger.balance(seller.address) === 1_250_000n,
    };
  },

  async keyreg({ account: { address }, chain }) {
    // Placeholder keys of the right length, with every byte a 7. The devnet's result is recognised
    // by the last voting round alone.
    const key = (length: number) => Buffer.alloc(length, 7).toString('base64url');
    const keys = { votekey: key(32), selkey: key(32), sprfkey: key(64) };
    // The encoding of a transaction leaves out a 0
    const rounds = { votefst: 0, votelst: 3_001_000, votekd: 1733 };
    const { networkId } = networkOf(chain);
    await open('KeyregConfirm', { address, networkId, isOnline: true, ...keys, ...rounds });
    return {
      steps: [press('Go Online'), waitForMessage(/now registered for consensus/)],
      isDone: () => chain.ledger.accounts.get(address)?.participation?.voteLast === 3_001_000n,
    };
  },

  async call({ account: { address }, chain }) {
    await open('AppCallConfirm', {
      senderAddress: address,
      networkId: networkOf(chain).networkId,
      appId: GUESTBOOK,
      method: 'visit()uint64',
      args: [],
      boxes: [],
      foreignApps: [],
      foreignAssets: [],
      foreignAccounts: [],
    });
    return {
      steps: [press('Execute'), waitForMessage(/Application call completed successfully/)],
      // The guestbook may be visited by others too, so both the app and the sender have to match.
      isDone: () =>
        chain.history.all.some(
          ({ txn }) =>
            txn.applicationCall?.appIndex === BigInt(GUESTBOOK) &&
            txn.sender.toString() === address,
        ),
    };
  },

  async message({ chain }) {
    const friend = createFundedAccount(chain);
    registerMessagingKey(chain, friend);
    await open('Chat', { friendAddress: friend.address });
    return {
      steps: [
        press('Enable'),
        fill('Message', 'Ahoy'),
        press('Send message'),
        press(/^Sent: Ahoy/),
      ],
      // Decrypts with the friend's key, so it is not enough that some message was sent: the
      // recipient must be able to read it.
      isDone: () => decryptMessagesFor(chain, friend).includes('Ahoy'),
    };
  },

  async rekey({ account, chain }) {
    await open('RekeyAccount', { accountId: account.id });
    return {
      steps: [
        choose(networkOf(chain).name),
        choose(new RegExp(`^${AUTH_ACCOUNT}`)),
        press('Rekey Account'),
        pressInDialog('Continue'),
        waitForMessage(/Rekey Successful/),
      ],
      // Afterwards the auth account's key signs for this account on this chain, so no other action
      // may follow with the same account.
      isDone: () => chain.ledger.authAddress(account.address) === person(AUTH_ACCOUNT).address,
    };
  },
} satisfies Record<string, (setting: ScenarioContext) => Promise<Scenario>>;
