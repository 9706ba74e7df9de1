import {
  type ABIMethod,
  type ABIType,
  type ABIValue,
  assignGroupID,
  getApplicationAddress,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  modelsv2,
  SignedTransaction,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
import { explainRefusal } from '@/services/transactions/refusals';
import { encodeNote } from './building';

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
  let group = await simulate([probe()], network);
  if (group?.failureMessage) {
    // A call for a new holder works only after the payment for its place
    const payment = buildMbrPayment(contractId, sender, '', suggestedParams);
    group = await simulate(assignGroupID([payment, probe()]), network);
  }
  if (group?.failureMessage) throw new Error(explainRefusal(group.failureMessage));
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
  const group = await simulate([makeApplicationNoOpTxnFromObject(fields)], network);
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

async function simulate(group: Transaction[], network: NetworkService) {
  const request = new modelsv2.SimulateRequest({
    txnGroups: [
      new modelsv2.SimulateRequestTransactionGroup({
        txns: group.map((txn) => new SignedTransaction({ txn, sig: new Uint8Array(64) })),
      }),
    ],
    allowEmptySignatures: true,
    allowMoreLogging: true,
    allowUnnamedResources: true,
    fixSigners: true,
  });
  const { txnGroups } = await network.getAlgodClient().simulateTransactions(request).do();
  return txnGroups[0];
}
