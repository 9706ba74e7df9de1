import type { Transaction } from 'algosdk';

import { isNft } from '@/services/transactions/review/describeTokenCall';
import { tokenCallIn } from '@/services/transactions/review/tokenCalls';

export interface Allowance {
  contractId: number;
  spender: string;
}

export interface Approval extends Allowance {
  amount: bigint;
}

/** Whom the transaction lets take how many tokens of its sender. */
export function approvalIn(transaction: Transaction): Approval[] {
  const call = tokenCallIn(transaction);
  if (call?.does !== 'allow' || isNft(call.what)) return [];
  const { token, amount } = call.what;
  return [{ contractId: token.id, spender: call.to, amount }];
}

const keyOf = ({ contractId, spender }: Allowance) => `${contractId} ${spender}`;

export const withoutRepeats = (approvals: readonly Allowance[]): Allowance[] => [
  ...new Map(approvals.map((approval) => [keyOf(approval), approval])).values(),
];
