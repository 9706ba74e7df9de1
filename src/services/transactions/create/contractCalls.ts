import {
  assignGroupID,
  getApplicationAddress,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import {
  permissiveOptions,
  callFields,
  type ContractCall,
  simulateGroup,
} from '@/services/network/node/contractSimulation';
import type { NetworkService } from '@/services/network/NetworkService';
import { explainRefusal, readPayer } from '@/services/transactions/refusals';
import { encodeNote } from './building';

/** The minimum balance that a contract needs for one more holder, in base units of the native coin. */
export const MBR_PAYMENT = 28_500n;

export function buildMbrPayment(
  contractId: number,
  sender: string,
  note: string,
  suggestedParams: SuggestedParams,
): Transaction {
  return makePaymentTxnWithSuggestedParamsFromObject({
    sender,
    receiver: getApplicationAddress(contractId),
    amount: MBR_PAYMENT,
    note: encodeNote(note),
    suggestedParams,
  });
}

/** The contract's account has too little for the minimum balance of another box. */
const BELOW_MIN_BALANCE = /balance \d+ below min/;

/** The simulated call fails for a reason in the contract or the account, so a retry would not help. */
export class ContractRefusal extends Error {}

export const toContractRefusal = async (reason: string, sender: string, network: NetworkService) =>
  new ContractRefusal(explainRefusal(reason, await readPayer(network, sender, reason)));

/**
 * Builds a call with references to the boxes that it uses, which are found by simulating it on the node. Rejects if the
 * simulation fails: then only some of the boxes are known, and the call would fail on the chain too.
 */
export async function buildContractCall(
  { note, ...call }: ContractCall & { note?: string },
  suggestedParams: SuggestedParams,
  network: NetworkService,
): Promise<Transaction> {
  const { contractId, sender } = call;
  const algod = network.getAlgodClient();
  const fields = { ...callFields(call, suggestedParams), note: encodeNote(note) };
  const probe = () => makeApplicationNoOpTxnFromObject(fields);
  let group = await simulateGroup([probe()], algod, permissiveOptions);
  if (group?.failureMessage) {
    // For a new holder, the call only succeeds after the payment of the contract's minimum balance
    const payment = buildMbrPayment(contractId, sender, '', suggestedParams);
    const withPayment = await simulateGroup(
      assignGroupID([payment, probe()]),
      algod,
      permissiveOptions,
    );
    // If the payment itself fails, that says nothing about a call that failed for another reason
    const hasPaymentFailed = Number(withPayment?.failedAt?.[0]) === 0;
    if (!hasPaymentFailed || BELOW_MIN_BALANCE.test(group.failureMessage)) group = withPayment;
  }
  if (group?.failureMessage) throw await toContractRefusal(group.failureMessage, sender, network);
  const boxes = [
    group?.unnamedResourcesAccessed,
    group?.txnResults.at(-1)?.unnamedResourcesAccessed,
  ]
    .flatMap((resources) => resources?.boxes ?? [])
    .filter(({ app }) => Number(app) === contractId)
    .map(({ name }) => ({ appIndex: contractId, name }));
  return makeApplicationNoOpTxnFromObject({ ...fields, boxes });
}
