import {
  type ABIMethod,
  type ABIType,
  type ABIValue,
  getApplicationAddress,
  makeApplicationNoOpTxnFromObject,
  makePaymentTxnWithSuggestedParamsFromObject,
  modelsv2,
  SignedTransaction,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';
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

/** A call that names the contract's boxes it will touch, which a simulation on the node finds out. */
export async function buildContractCall(
  call: ContractCall,
  suggestedParams: SuggestedParams,
  network: NetworkService,
): Promise<Transaction> {
  const { contractId } = call;
  const fields = fieldsOf(call, suggestedParams);
  const group = await simulate(makeApplicationNoOpTxnFromObject(fields), network);
  const boxes = [group?.unnamedResourcesAccessed, group?.txnResults[0]?.unnamedResourcesAccessed]
    .flatMap((resources) => resources?.boxes ?? [])
    .filter(({ app }) => Number(app) === contractId)
    .map(({ name }) => ({ appIndex: contractId, name }));
  return makeApplicationNoOpTxnFromObject({ ...fields, boxes });
}

/** What a method would answer. Nothing is sent. */
export async function askContract(call: ContractCall, network: NetworkService): Promise<ABIValue> {
  const fields = fieldsOf(call, await network.getSuggestedParams());
  const group = await simulate(makeApplicationNoOpTxnFromObject(fields), network);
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

async function simulate(probe: Transaction, network: NetworkService) {
  const request = new modelsv2.SimulateRequest({
    txnGroups: [
      new modelsv2.SimulateRequestTransactionGroup({
        txns: [new SignedTransaction({ txn: probe, sig: new Uint8Array(64) })],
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
