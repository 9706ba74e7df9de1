/*
 * Turns the query of a transaction search into two functions: one decides whether a confirmed
 * transaction matches, the other how much of the page's limit it takes up. Some filters also
 * search inner transactions, at any depth, and then the outer transaction is what matches. Others,
 * such as those for amounts, roles and rekeying, look at the outer one alone.
 */
import { participants } from '../chain/History.ts';
import type { ConfirmedTransaction, InnerTransaction } from '../chain/types.ts';
import { HttpError } from '../http/routes.ts';
import { numberIn } from './page.ts';

function timeIn(query: URLSearchParams, name: string): number | undefined {
  const value = query.get(name);
  if (!value) return undefined;
  const time = Date.parse(value);
  if (Number.isNaN(time)) throw new HttpError(400, `unable to decode ${name}: ${value}`);
  // Date.parse gives milliseconds, but timestamps are compared in seconds: 1970-01-01T00:01:00Z
  // gives 60000 and so 60.
  return time / 1000;
}

/**
 * Each filter calls this separately, so different inner transactions may satisfy different
 * filters. An application call with an inner payment and an inner transfer of asset 7 passes
 * tx-type=pay together with asset-id=7.
 */
const involves = (txn: InnerTransaction, test: (txn: InnerTransaction) => boolean): boolean =>
  test(txn) || txn.effects.inner.some((inner) => involves(inner, test));

function hasNote(prefixText: string) {
  const prefix = Buffer.from(prefixText, 'base64');
  // A note shorter than the prefix yields a shorter slice and so is not equal. An empty prefix
  // matches every note.
  return ({ txn }: InnerTransaction) => prefix.equals(txn.note.subarray(0, prefix.length));
}

/**
 * How much of a page's limit a transaction takes up. A real indexer finds each inner transaction too, but returns only the
 * outer one, and that once. So pages may be short although others follow.
 */
export function rowCounter(
  query: URLSearchParams,
  address: string,
): (txn: InnerTransaction) => number {
  const type = query.get('tx-type');
  const isNoted = hasNote(query.get('note-prefix') ?? '');
  // Adds up matches over the whole tree. If the address takes part in an application call and in
  // its two inner payments, the result is 3, or 2 with tx-type=pay. The inner ones count even when
  // the outer one does not match.
  const count = (one: InnerTransaction): number => {
    const isFound = (!type || one.txn.type === type) && isNoted(one);
    const inner = one.effects.inner.reduce((sum, each) => sum + count(each), 0);
    return inner + Number(isFound && participants(one).has(address));
  };
  return count;
}

/**
 * Without an asset id, or with 0, this is the amount of a payment. A transaction of another type
 * counts as 0, so currency-less-than=1 keeps it and currency-greater-than=0 drops it.
 */
function amountOf({ txn }: InnerTransaction, assetId: number | undefined): bigint {
  return (assetId ? txn.assetTransfer?.amount : txn.payment?.amount) ?? 0n;
}

export function transactionFilter(query: URLSearchParams): (txn: ConfirmedTransaction) => boolean {
  const tests: ((txn: ConfirmedTransaction) => boolean)[] = [];
  // Adds a test only for a parameter that is given. The number 0 counts as given, so the check
  // cannot be shortened to a test for truthiness.
  const when = <T>(
    value: T | undefined | null,
    test: (value: T, txn: ConfirmedTransaction) => boolean,
  ) => {
    if (value !== undefined && value !== null && value !== '')
      tests.push((txn) => test(value, txn));
  };
  const assetId = numberIn(query, 'asset-id');

  when(query.get('txid'), (id, txn) => txn.id === id);
  when(query.get('tx-type'), (type, txn) => involves(txn, ({ txn }) => txn.type === type));
  // A configuration that creates an asset has no index yet, so the id from its effects is used,
  // and a search by asset id finds the creation too. Number() is needed because a bigint never
  // equals a number under ===.
  when(assetId, (id, txn) =>
    involves(txn, ({ txn, effects }) =>
      [
        txn.assetTransfer?.assetIndex,
        txn.assetConfig?.assetIndex || effects.createdAssetId,
        txn.assetFreeze?.assetIndex,
      ].some((index) => index !== undefined && Number(index) === id),
    ),
  );
  when(numberIn(query, 'application-id'), (id, txn) =>
    involves(
      txn,
      ({ txn }) => txn.applicationCall !== undefined && Number(txn.applicationCall.appIndex) === id,
    ),
  );
  when(numberIn(query, 'round'), (round, txn) => txn.round === round);
  // The round limits are inclusive, so 5 for both finds round 5, while the time limits below are
  // exclusive.
  when(numberIn(query, 'min-round'), (round, txn) => txn.round >= round);
  when(numberIn(query, 'max-round'), (round, txn) => txn.round <= round);
  when(timeIn(query, 'after-time'), (time, txn) => txn.timestamp > time);
  when(timeIn(query, 'before-time'), (time, txn) => txn.timestamp < time);
  when(
    numberIn(query, 'currency-greater-than'),
    (amount, txn) => amountOf(txn, assetId) > BigInt(amount),
  );
  when(
    numberIn(query, 'currency-less-than'),
    (amount, txn) => amountOf(txn, assetId) < BigInt(amount),
  );
  // Only the value 'true' filters; any other lets all transactions through.
  when(query.get('rekey-to'), (asked, txn) => asked !== 'true' || txn.txn.rekeyTo !== undefined);
  when(query.get('note-prefix'), (text, txn) => involves(txn, hasNote(text)));
  // Has an effect only together with an address. Accounts that receive the remainder of a closed
  // balance count as receivers, and the assetSender of a transfer counts as a sender.
  when(query.get('address-role'), (role, { txn }) => {
    const address = query.get('address');
    if (!address) return true;
    const inRole = {
      sender: [txn.sender, txn.assetTransfer?.assetSender],
      receiver: [
        txn.payment?.receiver,
        txn.assetTransfer?.receiver,
        txn.payment?.closeRemainderTo,
        txn.assetTransfer?.closeRemainderTo,
      ],
      'freeze-target': [txn.assetFreeze?.freezeAccount],
    }[role];
    if (!inRole) throw new HttpError(400, `unknown address role '${role}'`);
    return inRole.some((one) => one?.toString() === address);
  });
  // All tests have to pass, and a query without filters matches every transaction.
  return (txn) => tests.every((test) => test(txn));
}
