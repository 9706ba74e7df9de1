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
  { contractId, sender, method, args, note }: ContractCall,
  suggestedParams: SuggestedParams,
  network: NetworkService,
): Promise<Transaction> {
  const call = {
    sender,
    appIndex: contractId,
    appArgs: [
      method.getSelector(),
      ...method.args.map(({ type }, i) => (type as ABIType).encode(args[i]!)),
    ],
    note: encodeNote(note),
    suggestedParams,
  };
  const probe = makeApplicationNoOpTxnFromObject(call);
  const boxes = await findBoxes(probe, contractId, network);
  return makeApplicationNoOpTxnFromObject({ ...call, boxes });
}

async function findBoxes(probe: Transaction, contractId: number, network: NetworkService) {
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
  const group = txnGroups[0];
  return [group?.unnamedResourcesAccessed, group?.txnResults[0]?.unnamedResourcesAccessed]
    .flatMap((resources) => resources?.boxes ?? [])
    .filter(({ app }) => Number(app) === contractId)
    .map(({ name }) => ({ appIndex: contractId, name }));
}
