import {
  type ABIMethod,
  type ABIType,
  type ABIValue,
  assignGroupID,
  getApplicationAddress,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { explainRefusal } from '@/services/transactions/refusals';
import { encodeNote } from './building';
import { asProbe, simulateGroup } from './simulateGroup';

/** What a contract needs, in base units of the native coin, to keep one more holder. */
export const MBR_PAYMENT = 28_500n;
const RETURN_PREFIX_LENGTH = 4;

interface ContractCall {
  contractId: number;
  sender: string;
  method: ABIMethod;
  args: ABIValue[];
  note?: string;
}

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

/** Simulated, the call fails: not for want of a network, and trying again would not help. */
export class ContractRefusal extends Error {}

/**
 * A call that names the contract's boxes it will touch, which a simulation on the node finds out. One that
 * fails there is not built: it would fail on the chain too, with only some of its boxes found.
 */
export async function buildContractCall(
  call: ContractCall,
  suggestedParams: SuggestedParams,
  network: NetworkService,
): Promise<Transaction> {
  const { contractId, sender } = call;
  const fields = fieldsOf(call, suggestedParams);
  const probe = () => makeApplicationNoOpTxnFromObject(fields);
  let group = await simulateGroup([probe()], network, asProbe);
  if (group?.failureMessage) {
    // A call for a new holder works only after the payment for its place
    const payment = buildMbrPayment(contractId, sender, '', suggestedParams);
    group = await simulateGroup(assignGroupID([payment, probe()]), network, asProbe);
  }
  if (group?.failureMessage) throw new ContractRefusal(explainRefusal(group.failureMessage));
  const boxes = [
    group?.unnamedResourcesAccessed,
    group?.txnResults.at(-1)?.unnamedResourcesAccessed,
  ]
    .flatMap((resources) => resources?.boxes ?? [])
    .filter(({ app }) => Number(app) === contractId)
    .map(({ name }) => ({ appIndex: contractId, name }));
  return makeApplicationNoOpTxnFromObject({ ...fields, boxes });
}

/** What a method would answer. Nothing is sent. */
export async function askContract(call: ContractCall, network: NetworkService): Promise<ABIValue> {
  const fields = fieldsOf(call, await network.getSuggestedParams());
  const question = makeApplicationNoOpTxnFromObject(fields);
  const group = await simulateGroup([question], network, asProbe);
  const answer = group?.txnResults[0]?.txnResult.logs?.at(-1);
  if (!answer) throw new Error(group?.failureMessage ?? 'The contract gave no answer');
  return (call.method.returns.type as ABIType).decode(answer.slice(RETURN_PREFIX_LENGTH));
}

function fieldsOf(
  { contractId, sender, method, args, note }: ContractCall,
  suggestedParams: SuggestedParams,
) {
  return {
    sender,
    appIndex: contractId,
    appArgs: [
      method.getSelector(),
      ...method.args.map(({ type }, i) => (type as ABIType).encode(args[i]!)),
    ],
    note: encodeNote(note),
    suggestedParams,
  };
}
