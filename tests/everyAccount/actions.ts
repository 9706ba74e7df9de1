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
import { register, textsFor } from '~/tests/support/otherMessenger';
import type { AccountRecord } from '../../src/services/model/types';
import { WalletConnectService } from '../../src/services/walletconnect/WalletConnectService';
import { HEIR } from './accounts';
import { open } from './screens';
import { answer, choose, fill, press, see, type Step, told } from './user';

interface Setting {
  account: AccountRecord;
  chain: Chain;
  devnet: Devnet;
}

/** One thing to do, from the screen on which it begins. */
interface Errand {
  /** They end when the user is told of the success. */
  steps: Step[];
  /** As the chain has it. */
  isDone(): boolean;
}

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
const on = (chain: Chain) => networks[chain.network.key];

let strangers = 0;
function stranger(chain: Chain) {
  const somebody = person(`stranger ${strangers++}`);
  fund(chain, somebody.address, 1_000_000n);
  return somebody;
}

let dApp: DApp | undefined;

export async function leaveDApp(): Promise<void> {
  await WalletConnectService.getInstance().endAllSessions();
  await dApp?.close();
  dApp = undefined;
}

export type Action = keyof typeof actions;

export const actions = {
  async send({ chain }) {
    const { address } = stranger(chain);
    await open('Send', { networkId: on(chain).networkId, assetId: 0 });
    return {
      steps: [
        fill('Recipient Address or Name', address),
        fill(/^Amount/, '1.5'),
        see(/^Total: 1.501/),
        press('Send Transaction'),
        press('Confirm & Send'),
        told(/Transaction Sent!/),
      ],
      isDone: () => chain.ledger.balance(address) === 2_500_000n,
    };
  },

  async optIn({ account, chain }) {
    const { name, other } = on(chain);
    await open('AddAsset');
    return {
      steps: [
        choose(name),
        fill('Asset Search', String(other)),
        press('Search'),
        press(new RegExp(`ID: ${other}`)),
        press('Opt In'),
        told(/Successfully opted into/),
      ],
      isDone: () => chain.ledger.holdings.of(account.address).has(other),
    };
  },

  /** Over two pools, for an asset that the account has yet to opt into. */
  async swap({ account: { address }, chain }) {
    const { networkId, dollar, bought } = on(chain);
    giveAsset(chain, dollar, address, 5_000_000n);
    const held = (id: number) => chain.ledger.holdings.of(address).get(id)?.amount ?? 0n;
    await open('Swap', { networkId, assetId: dollar });
    return {
      steps: [
        press(/^Token to receive: (ZUN|ALGO)$/),
        press(new RegExp(`ID: ${bought}$`)),
        fill('Amount to pay', '2'),
        see('Minimum Received'),
        press('Review Swap'),
        press('Sign'),
        told(/Swap submitted successfully/),
      ],
      isDone: () => held(dollar) === 3_000_000n && held(bought) > 0n,
    };
  },

  async claim({ account: { address }, chain }) {
    const token = createToken(chain, { name: 'Shell', symbol: 'SHELL', decimals: 0 });
    mintToken(chain, token, bob, 10n);
    approveToken(chain, token, bob, address, 7n);
    await open('ClaimableTokens');
    return {
      steps: [press(/^Shell from/), press('Claim Tokens'), press('Sign'), told(/Claim submitted/)],
      isDone: () => tokenBalance(chain, token, address) === 7n,
    };
  },

  /** A trade, of which the dApp signs the other half and submits both. */
  async dApp({ account, chain, devnet }) {
    const seller = stranger(chain);
    const payment = (sender: string, receiver: string, amount: number) =>
      transaction(chain, {
        type: TransactionType.pay,
        sender,
        paymentParams: { receiver, amount },
      });
    const [theirs, ours] = assignGroupID([
      payment(seller.address, account.address, 49_000),
      payment(account.address, seller.address, 300_000),
    ]) as [Transaction, Transaction];
    const entries = [
      { txn: bytesToBase64(theirs.toByte()), signers: [] },
      { txn: bytesToBase64(ours.toByte()) },
    ];
    await open('HomeMain');
    const asking = (dApp = await startDApp(1, devnet.url));
    await act(() => WalletConnectService.getInstance().pair(asking.link));
    let signed: string | undefined;
    asking.approval
      .then(() => asking.request('algo_signTxn', [entries]))
      .then((answered) => (signed = (answered as string[])[1]))
      .catch(() => {}); // the wallet's screen tells why
    const submit = () =>
      chain.submit(
        [theirs.signTxn(seller.secretKey), base64ToBytes(signed!)].map(decodeSignedTransaction),
      );
    return {
      steps: [
        press('Connect'),
        press('Sign'),
        () => (signed ? submit : undefined),
        told(/Transaction Signed Successfully/),
      ],
      isDone: () => chain.ledger.balance(seller.address) === 1_250_000n,
    };
  },

  async keyreg({ account: { address }, chain }) {
    const key = (length: number) => Buffer.alloc(length, 7).toString('base64url');
    const keys = { votekey: key(32), selkey: key(32), sprfkey: key(64) };
    const rounds = { votefst: 1000, votelst: 3_001_000, votekd: 1733 };
    const { networkId } = on(chain);
    await open('KeyregConfirm', { address, networkId, isOnline: true, ...keys, ...rounds });
    return {
      steps: [press('Go Online'), told(/now registered for consensus/)],
      isDone: () => chain.ledger.accounts.get(address)?.participation?.voteLast === 3_001_000n,
    };
  },

  async call({ account: { address }, chain }) {
    await open('AppCallConfirm', {
      senderAddress: address,
      networkId: on(chain).networkId,
      appId: GUESTBOOK,
      method: 'visit()uint64',
      ...{ args: [], boxes: [], foreignApps: [], foreignAssets: [], foreignAccounts: [] },
    });
    return {
      steps: [press('Execute'), told(/Application call completed successfully/)],
      isDone: () =>
        chain.history.all.some(
          ({ txn }) =>
            txn.applicationCall?.appIndex === BigInt(GUESTBOOK) &&
            txn.sender.toString() === address,
        ),
    };
  },

  async message({ chain }) {
    const friend = stranger(chain);
    register(chain, friend);
    await open('Chat', { friendAddress: friend.address });
    return {
      steps: [
        press('Enable'),
        fill('Message', 'Ahoy'),
        press('Send message'),
        press(/^Sent: Ahoy/),
      ],
      isDone: () => textsFor(chain, friend).includes('Ahoy'),
    };
  },

  async rekey({ account, chain }) {
    await open('RekeyAccount', { accountId: account.id });
    return {
      steps: [
        choose(on(chain).name),
        choose(new RegExp(`^${HEIR}`)),
        press('Rekey Account'),
        answer('Continue'),
        told(/Rekey Successful/),
      ],
      isDone: () => chain.ledger.authAddress(account.address) === person(HEIR).address,
    };
  },
} satisfies Record<string, (setting: Setting) => Promise<Errand>>;
