import type { Transaction } from 'algosdk';

import { readTokenCall } from '@/services/transactions/review/tokenCalls';

export interface Approval {
  contractId: number;
  spender: string;
}

/** Whom the transaction lets take tokens of its sender, or forbids it. */
export function approvalIn({ applicationCall: call }: Transaction): Approval[] {
  const contractId = Number(call?.appIndex);
  const read = call && readTokenCall(contractId, call.appArgs);
  const isApproval = read?.to && !read.amount && !read.takenFrom;
  return isApproval ? [{ contractId, spender: read.to! }] : [];
}

const keyOf = ({ contractId, spender }: Approval) => `${contractId} ${spender}`;

export const withoutRepeats = (approvals: readonly Approval[]): Approval[] => [
  ...new Map(approvals.map((approval) => [keyOf(approval), approval])).values(),
];
