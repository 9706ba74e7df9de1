import type { Transaction } from 'algosdk';

import { readTokenCall } from '@/services/transactions/review/tokenCalls';

export interface Allowance {
  contractId: number;
  spender: string;
}

export interface Approval extends Allowance {
  amount: bigint;
}

/** Whom the transaction lets take how many tokens of its sender. */
export function approvalIn({ applicationCall: call }: Transaction): Approval[] {
  const contractId = Number(call?.appIndex);
  const read = call && readTokenCall(contractId, call.appArgs);
  const isApproval = read?.to && !read.amount && !read.takenFrom;
  if (!isApproval) return [];
  return [{ contractId, spender: read.to!, amount: read.risks?.[0]?.amount?.amount ?? 0n }];
}

const keyOf = ({ contractId, spender }: Allowance) => `${contractId} ${spender}`;

export const withoutRepeats = (approvals: readonly Allowance[]): Allowance[] => [
  ...new Map(approvals.map((approval) => [keyOf(approval), approval])).values(),
];
