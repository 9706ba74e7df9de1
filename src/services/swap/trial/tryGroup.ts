import type { SignedTransaction, Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { Pace } from '@/services/network/node/pace';
import { approvalIn, withoutRepeats } from '@/services/swap/approvals';
import { LARGEST_GROUP, ungrouped } from '@/services/transactions/review/batchRisks';
import { findLoans } from './loans';
import { Asker, questionsAbout } from './questions';
import { readReports } from './reports';
import { calledIn, readEvents, type Result, sumMoves, type Trial, withInner } from './results';

/** Prices move, and with them what contracts do, between two looks at the same group. */
const ATTEMPTS = 3;

interface Attempt {
  group: readonly (Transaction | SignedTransaction)[];
  address: string;
  /** Whose contracts are asked even if the group never calls them. */
  tokenIds: readonly number[];
  network: NetworkService;
}

/**
 * Carries a group out in simulation and compares what the account has before and after it. Nothing when that
 * can't be told: the group has no room for questions, or does something else when it is asked.
 */
export async function tryGroup(attempt: Attempt): Promise<Trial | undefined> {
  const { address, network } = attempt;
  const pace = new Pace();
  const params = await pace.ask(() => network.getSuggestedParams());
  const asker = new Asker(address, network, params, pace);
  for (let i = 0; i < ATTEMPTS; i++) {
    const trial = await tryOnce(attempt, asker);
    if (trial) return trial;
  }
  return undefined;
}

async function tryOnce(attempt: Attempt, asker: Asker): Promise<Trial | undefined> {
  const { group, address, tokenIds } = attempt;
  const { txnResults, failure } = await asker.run(group);
  if (failure) throw failure;
  const results = txnResults.flatMap(withInner);
  const { approvals, touchesNfts } = readEvents(results, address);
  const contracts = new Set([...tokenIds, ...results.map(calledIn)].filter((id) => id > 0));
  // Not every token tells of an allowance
  const given = group
    .map(transactionOf)
    .map((txn) => (txn.sender.toString() === address ? approvalIn(txn) : []));
  const allowances = withoutRepeats([...approvals, ...given.flat()]);
  const questions = questionsAbout(address, contracts, allowances);
  const before = await Promise.all(questions.map((question) => asker.ask(question)));
  const open = questions.flatMap((question, i) => {
    const had = before[i];
    // What the account doesn't have it can't lose
    const matters = had || question.isAllowance || tokenIds.includes(question.contractId);
    return had === undefined || !matters ? [] : [{ ...question, had }];
  });

  const loans = findLoans(given, txnResults, address);
  const trial = {
    changes: sumMoves(results, address),
    givesAllowances: false,
    touchesNfts,
    lentTokens: open.flatMap(({ contractId, isAllowance, had }) =>
      !isAllowance && had > 0n && loans.has(contractId) ? contractId : [],
    ),
  };

  const room = LARGEST_GROUP - group.length;
  if (open.length > 0 && room === 0) return readReports(open, results, trial);
  for (let i = 0; i < open.length; i += room) {
    const some = open.slice(i, i + room);
    const asked = await asker.askAfter(group.map(transactionOf), some);
    if (deedsOf(asked.results) !== deedsOf(txnResults)) return undefined;
    for (const [j, { contractId, isAllowance, had }] of some.entries()) {
      const has = asked.answers[j];
      if (has === undefined) return undefined;
      if (isAllowance) trial.givesAllowances ||= has > had;
      else trial.changes.set(contractId, has - had);
    }
  }
  return trial;
}

const transactionOf = (member: Transaction | SignedTransaction): Transaction =>
  'txn' in member ? member.txn : member;

/**
 * All that contracts sent and called: one could see the questions behind the group, and behave. What one sends
 * together has a group of its own, whose id is another for each group that it is called in.
 */
const deedsOf = (results: readonly Result[]): string =>
  results
    .flatMap((result) => withInner(result).slice(1))
    .map(({ txn }) => ungrouped(txn.txn).txID())
    .join();
