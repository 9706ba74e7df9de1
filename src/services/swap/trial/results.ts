import { ABIType, bytesToHex, getApplicationAddress, type modelsv2 } from 'algosdk';

export type Result = modelsv2.PendingTransactionResponse;

export interface Trial {
  /** By id, 0 for the coin: how much more or less the account has of it, fees and deposits aside. */
  changes: ReadonlyMap<number, bigint>;
  /** Others may take more of a token afterwards than before. */
  givesAllowances: boolean;
  touchesNfts: boolean;
  /** Tokens that the account had before, and that others may borrow. */
  lentTokens: readonly number[];
}

/** With all that its contracts send. */
export const withInner = (result: Result): Result[] => [
  result,
  ...(result.innerTxns ?? []).flatMap(withInner),
];

/** 0 for one that is only being made: nobody can have kept anything in it before. */
export const calledIn = ({ txn }: Result) => Number(txn.txn.applicationCall?.appIndex ?? 0);

/** What a contract may ask for keeping something: at most the price of one more asset in an account. */
const LARGEST_DEPOSIT = 100_000n;
/** For all contracts on the way. */
const LARGEST_DEPOSITS = 200_000n;

/**
 * By how much the account's coins (id 0) and assets change, fees and deposits aside. Nothing of either can move
 * without a transaction that says so.
 */
export function sumMoves(results: readonly Result[], address: string): Map<number, bigint> {
  const contracts = new Set(
    results.map(calledIn).map((id) => id && getApplicationAddress(id).toString()),
  );
  const changes = new Map<number, bigint>();
  let deposits = 0n;
  for (const { id, from, to, units } of results.flatMap(movesIn)) {
    if (from === to || (from !== address && to !== address)) continue;
    changes.set(id, (changes.get(id) ?? 0n) + (to === address ? units : -units));
    if (id === 0 && from === address && units <= LARGEST_DEPOSIT && contracts.has(to))
      deposits += units;
  }
  const returned = deposits < LARGEST_DEPOSITS ? deposits : LARGEST_DEPOSITS;
  return returned ? changes.set(0, changes.get(0)! + returned) : changes;
}

interface Move {
  id: number;
  from: string;
  to: string;
  units: bigint;
}

export function movesIn({ txn: signed, closingAmount, assetClosingAmount }: Result): Move[] {
  const { sender, payment, assetTransfer } = signed.txn;
  const moves: Move[] = [];
  const add = (id: bigint, from: unknown, to: unknown, units = 0n) =>
    to && moves.push({ id: Number(id), from: String(from), to: String(to), units });
  if (payment) {
    add(0n, sender, payment.receiver, payment.amount);
    add(0n, sender, payment.closeRemainderTo, closingAmount);
  }
  if (assetTransfer) {
    const { assetIndex, assetSender, receiver, amount, closeRemainderTo } = assetTransfer;
    add(assetIndex, assetSender ?? sender, receiver, amount);
    add(assetIndex, sender, closeRemainderTo, assetClosingAmount);
  }
  return moves;
}

/** arc200_Approval(address,address,uint256) */
const TOKEN_ALLOWANCE = '1969f865';
/** arc72_Transfer, arc72_Approval and arc72_ApprovalForAll: each begins with the owner. */
const NFT_EVENTS = ['d808d4f4', '85a2e6e0', '4c4debab'];
const parties = ABIType.from('(address,address)');
const PARTIES_LENGTH = 64;

/** What contracts tell of the account as an owner: a contract speaks for itself, and for no other. */
export function readEvents(results: readonly Result[], address: string) {
  const events = results.flatMap((result) =>
    (result.logs ?? []).flatMap((log) => {
      const event = bytesToHex(log.slice(0, 4));
      const isKnown = event === TOKEN_ALLOWANCE || NFT_EVENTS.includes(event);
      if (!isKnown || log.length < 4 + PARTIES_LENGTH) return [];
      const [owner, other] = parties.decode(log.slice(4, 4 + PARTIES_LENGTH)) as string[];
      return owner === address ? [{ event, contractId: calledIn(result), other: other! }] : [];
    }),
  );
  const allowances = events.filter(({ event }) => event === TOKEN_ALLOWANCE);
  return {
    approvals: allowances.map(({ contractId, other: spender }) => ({ contractId, spender })),
    touchesNfts: allowances.length < events.length,
  };
}
