import {
  base64ToBytes,
  decodeSignedTransaction,
  decodeUnsignedTransaction,
  type Transaction,
} from 'algosdk';

import { findKeyHolder } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import { networkOfTransaction } from '@/services/transactions/requestNetwork';
import { quoteText } from '@/utils/sanitizeText';
import { batchRisks, type BatchContext, isGrouped } from './batchRisks';
import { type Cost, costsOf } from './cost';
import { isNft } from './describeTokenCall';
import { describeNote, formatKey, listDetails, technical } from './details';
import { messagingRisk } from './messagingNotes';
import { tokenCallOf } from './tokenCalls';
import { describeKind } from './transactionKinds';
import {
  type Description,
  type Detail,
  nativeCoin,
  type Nft,
  type Risk,
  type TokenAmount,
  type TransactionSummaryItem,
} from './types';

export interface Review {
  items: TransactionSummaryItem[];
  /**
   * The costs of all transactions that the account sends, one entry for each network. Includes those that it signs
   * separately, as a group only succeeds as a whole.
   */
  costs: Cost[];
  /** The transactions without a signature, in their order. */
  unsigned: Transaction[];
}

interface ReviewOptions extends BatchContext {
  /** All accounts of the wallet. */
  accounts?: readonly AccountRecord[];
  /** The indexes of entries that must not be signed, although the account is their sender. */
  doNotSign?: readonly number[];
  /**
   * The wallet itself has added the last transactions of the group, and has tested that they fail if the account has
   * lost more than it is told.
   */
  isGuarded?: boolean;
}

/**
 * Describes everything that a batch of transactions would do. Entries that can't be decoded are shown as unreadable.
 */
export function reviewTransactions(
  entries: readonly string[],
  accountAddress?: string,
  { accounts = [], doNotSign = [], isGuarded = false, ...circumstances }: ReviewOptions = {},
): Review {
  const ownAddresses = new Set(accounts.map(({ address }) => address));
  const isOwnKey = (address: string) => hasOwnKey(address, accounts, accountAddress);
  const decoded = entries.map(decodeEntry);
  const isWithdrawn = isGuarded
    ? findWithdrawnAllowances(
        decoded.flatMap(({ txn }) => (txn?.sender.toString() === accountAddress ? txn! : [])),
      )
    : () => false;
  const read = decoded.map(({ txn, isSigned }, index) => {
    if (!txn) return undefined;
    const isSender = txn.sender.toString() === accountAddress;
    const isOwn = isSender && !doNotSign.includes(index);
    const call = tokenCallOf(txn);
    const isHarmless = call?.does === 'allow' && isWithdrawn(call.what, call.to);
    const item = { ...describe(txn, isSigned, isHarmless), isOwn };
    const newKey = txn.rekeyTo?.toString();
    // A signer phone may have the key of a rekeyed account without knowing the account itself
    const isUnknownSender = newKey === item.from && !ownAddresses.has(item.from);
    if (newKey) item.risks.unshift(rekeying(newKey, isUnknownSender || isOwnKey(newKey)));
    item.paidAccounts = recipientsOf(txn, item).filter(
      (address) => address !== item.from && ownAddresses.has(address),
    );
    // What others risk is shown among the details, but it is no reason to warn this account
    if (!isSender) item.risks = [];
    // The guards keep what such a call could take
    if (isGuarded) delete item.calledContract;
    return { position: index + 1, txn, isSigned, isSender, item };
  });
  const readable = read.filter((entry) => entry !== undefined);
  const own = readable.filter(({ item }) => item.isOwn);
  for (const { txn, isSender, item } of readable)
    item.isSignedSeparately = isSender && !item.isOwn && own.some((one) => isGrouped(one.txn, txn));
  const risksOf = batchRisks(readable, circumstances);
  if (readable.length === entries.length)
    for (const { item } of findBalanceGuards(readable, isGuarded)) item.isBalanceGuard = true;
  for (const entry of own) entry.item.risks.push(...risksOf(entry));
  const costs = costsOf(
    readable.flatMap(({ txn, item }) => (item.isOwn || item.isSignedSeparately ? txn : [])),
  );
  return {
    items: read.map(
      (entry) => entry?.item ?? { ...unreadable, networkId: circumstances.networkId },
    ),
    costs: costs.map((cost) => ({
      ...cost,
      allowed: cost.allowed.filter(({ what, spender }) => !isWithdrawn(what, spender)),
      controllers: cost.controllers.filter((address) => !isOwnKey(address)),
    })),
    unsigned: readable.flatMap(({ txn, isSigned }) => (isSigned ? [] : [txn])),
  };
}

interface ReadEntry {
  txn: Transaction;
  isSender: boolean;
  item: TransactionSummaryItem;
}

function recipientsOf(txn: Transaction, { to, amount, nft }: Description): string[] {
  const closeTo = (txn.payment ?? txn.assetTransfer)?.closeRemainderTo?.toString();
  return [...(to && (amount?.amount || nft) ? [to] : []), ...(closeTo ? [closeTo] : [])];
}

/** Returns whether the account's last call about an allowance withdraws it. */
function findWithdrawnAllowances(transactions: readonly Transaction[]) {
  const keyOf = (what: TokenAmount | Nft, spender: string) =>
    isNft(what) ? undefined : `${what.token.id} ${spender}`;
  const isOpen = new Map<string | undefined, boolean>();
  for (const call of transactions.map(tokenCallOf))
    if (call?.does === 'allow') isOpen.set(keyOf(call.what, call.to), !call.endsAllowance);
  return (what: TokenAmount | Nft, spender: string) =>
    !isNft(what) && isOpen.get(keyOf(what, spender)) === false;
}

/**
 * Finds the transfers from the account to itself at the end of a group. If the account has less than such an amount by
 * then, the whole group fails. The chain ensures that for coins and assets, but a contract may accept any transfer of
 * its tokens, so these only count if they were tested.
 */
function findBalanceGuards(
  entries: readonly ReadEntry[],
  areTokensTested: boolean,
): readonly ReadEntry[] {
  const [first, ...others] = entries;
  if (!others.every(({ txn }) => isGrouped(txn, first!.txn))) return [];
  const isGuard = ({ isSender, item }: ReadEntry) => {
    const { amount, from, to, takenFrom, risks } = item;
    const isEnforced = areTokensTested || amount?.token.kind !== 'arc200';
    return isEnforced && isSender && !!amount?.amount && to === from && !takenFrom && !risks.length;
  };
  return entries.slice(entries.findLastIndex((entry) => !isGuard(entry)) + 1);
}

export function decodeEntry(base64: string): { txn?: Transaction; isSigned: boolean } {
  try {
    const bytes = base64ToBytes(base64);
    try {
      return { txn: decodeUnsignedTransaction(bytes), isSigned: false };
    } catch {
      return { txn: decodeSignedTransaction(bytes).txn, isSigned: true };
    }
  } catch {
    return { isSigned: true };
  }
}

function describe(
  transaction: Transaction,
  isSigned: boolean,
  isHarmless: boolean,
): Omit<TransactionSummaryItem, 'isOwn'> {
  const { type, sender, fee, note } = transaction;
  const networkId = networkOfTransaction(transaction);
  const { risks = [], ...particulars } = describeKind(transaction);
  const noteRisk = messagingRisk(note);
  return {
    type: isSigned ? `${type} (pre-signed)` : type,
    ...particulars,
    from: sender.toString(),
    fee,
    networkId,
    details: listFields(transaction, particulars),
    risks: [
      ...(isHarmless ? [] : risks),
      ...(noteRisk ? [noteRisk] : []),
      ...(networkId ? [] : [onUnknownNetwork]),
    ],
  };
}

/** Everything that the transaction contains. The group id is left out: the group's other members are shown. */
function listFields(transaction: Transaction, description: Omit<Description, 'risks'>): Detail[] {
  const { sender, fee, firstValid, lastValid, genesisID, note, lease, rekeyTo } = transaction;
  const { to, amount, takenFrom, details = [] } = description;
  return [
    ...listDetails({
      Sender: sender,
      'Taken From': takenFrom && { address: takenFrom },
      Receiver: to && { address: to },
      Amount: amount,
      Fee: { amount: fee, token: nativeCoin },
    }),
    ...technical([
      { label: 'First Valid', value: String(firstValid) },
      { label: 'Last Valid', value: String(lastValid) },
      ...listDetails({ 'Genesis ID': quoteText(genesisID), Lease: formatKey(lease) }),
    ]),
    ...listDetails({ ...describeNote(note), 'Rekey To': rekeyTo }),
    ...details,
  ];
}

const rekeying = (address: string, isOwnKey: boolean): Risk => ({
  ...(isOwnKey
    ? {
        title: 'Changes who controls the account',
        explanation:
          'From then on whoever has the key or the recovery phrase of this address controls it. If you lose them, or others know them, you lose the account:',
      }
    : {
        title: 'Hands the whole account over',
        explanation:
          'From then on you no longer control the account and everything in it. Only the key of this address does:',
      }),
  address,
  threatens: 'account',
});

/** Whether the user has the key of an address to which `sender` is rekeyed. */
function hasOwnKey(address: string, accounts: readonly AccountRecord[], sender?: string): boolean {
  const keyHolder = findKeyHolder({ accounts }, address);
  // Whoever shows the code of another signer account to the wallet may have its key
  return !!keyHolder && (address === sender || keyHolder.type !== AccountType.REMOTE_SIGNER);
}

const onUnknownNetwork: Risk = {
  title: 'Unknown network',
  explanation: 'This wallet does not know the network, and cannot tell what is lost there.',
};

const unreadable: TransactionSummaryItem = {
  type: 'logic_sig',
  title: 'Cannot be read, and is not signed',
  from: 'Pre-signed',
  fee: 0n,
  details: listDetails({
    Sender: 'Pre-signed',
    Receiver: 'Protocol Transaction',
    Fee: { amount: 0n, token: nativeCoin },
  }),
  risks: [],
  isOwn: false,
};
