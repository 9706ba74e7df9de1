import {
  ABIMethod,
  type ABIType,
  type ABIValue,
  type Algodv2,
  makeApplicationNoOpTxnFromObject,
  modelsv2,
  SignedTransaction,
  type SuggestedParams,
  type Transaction,
} from 'algosdk';

import { statusOf } from '@/services/network/api/failures';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import type { Connection } from './connection';
import { SHORT_TIMEOUT } from './httpClient';

const RETURN_PREFIX_LENGTH = 4;

export interface ContractCall {
  contractId: number;
  sender: string;
  method: ABIMethod;
  args: ABIValue[];
}

/**
 * Lets a simulated call use accounts, assets and boxes that it doesn't list, and reports them. A real one would fail.
 */
export const permissiveOptions = { allowMoreLogging: true, allowUnnamedResources: true };

/** Has the node simulate a group of transactions. Nothing is submitted, and signatures may be missing. */
export async function simulateGroup(
  group: readonly (Transaction | SignedTransaction)[],
  algod: Algodv2,
  options: Partial<typeof permissiveOptions> = {},
): Promise<modelsv2.SimulateTransactionGroupResult | undefined> {
  const txns = group.map((member) =>
    member instanceof SignedTransaction
      ? member
      : new SignedTransaction({ txn: member, sig: new Uint8Array(64) }),
  );
  const request = new modelsv2.SimulateRequest({
    txnGroups: [new modelsv2.SimulateRequestTransactionGroup({ txns })],
    allowEmptySignatures: true,
    fixSigners: true,
    ...options,
  });
  const { txnGroups } = await algod.simulateTransactions(request).do();
  return txnGroups[0];
}

export const callFields = (
  { contractId, sender, method, args }: ContractCall,
  suggestedParams: SuggestedParams,
) => ({
  sender,
  appIndex: contractId,
  appArgs: [
    method.getSelector(),
    ...method.args.map(({ type }, i) => (type as ABIType).encode(args[i]!)),
  ],
  suggestedParams,
});

/**
 * The value that a contract's method returns. Nothing is submitted, but the sender must have enough coins for the fee.
 */
export async function simulateCall(call: ContractCall, algod: Algodv2): Promise<ABIValue> {
  const params = await algod.getTransactionParams().do(undefined, { timeout: SHORT_TIMEOUT });
  const transaction = makeApplicationNoOpTxnFromObject(callFields(call, params));
  const group = await simulateGroup([transaction], algod, permissiveOptions);
  const returned = group?.txnResults[0]?.txnResult.logs?.at(-1);
  if (!returned) throw new Error(group?.failureMessage ?? 'The contract gave no answer');
  return (call.method.returns.type as ABIType).decode(returned.slice(RETURN_PREFIX_LENGTH));
}

/** The decimals of an ARC-200 token. Undefined when its contract has no such method. Rejects when the node fails. */
export async function readContractDecimals(
  contractId: number,
  sender: string,
  { algod }: Connection,
): Promise<number | undefined> {
  const method = ABIMethod.fromSignature('arc200_decimals()uint8');
  try {
    return Number(await simulateCall({ contractId, sender, method, args: [] }, algod));
  } catch (error) {
    if (error instanceof RequestFailure || statusOf(error)) throw error; // the node's failure, not the contract's
    return undefined;
  }
}
