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

/** What a contract needs, in base units of the native coin, to keep one more holder. */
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

/** The contract's account can't keep another box. */
const NEEDS_PLACE = /balance \d+ below min/;

/** Simulated, the call fails: not for want of a network, and trying again would not help. */
export class ContractRefusal extends Error {}

export const refusalOf = async (reason: string, sender: string, network: NetworkService) =>
  new ContractRefusal(explainRefusal(reason, await readPayer(network, sender, reason)));

/**
 * A call that names the contract's boxes it will touch, which a simulation on the node finds out. One that
 * fails there is not built: it would fail on the chain too, with only some of its boxes found.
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
    // A call for a new holder works only after the payment for its place
    const payment = buildMbrPayment(contractId, sender, '', suggestedParams);
    const withPlace = await simulateGroup(
      assignGroupID([payment, probe()]),
      algod,
      permissiveOptions,
    );
    // Where that payment itself fails, it tells nothing about a call that fails for another reason
    const isAboutPayment = Number(withPlace?.failedAt?.[0]) === 0;
    if (!isAboutPayment || NEEDS_PLACE.test(group.failureMessage)) group = withPlace;
  }
  if (group?.failureMessage) throw await refusalOf(group.failureMessage, sender, network);
  const boxes = [
    group?.unnamedResourcesAccessed,
    group?.txnResults.at(-1)?.unnamedResourcesAccessed,
  ]
    .flatMap((resources) => resources?.boxes ?? [])
    .filter(({ app }) => Number(app) === contractId)
    .map(({ name }) => ({ appIndex: contractId, name }));
  return makeApplicationNoOpTxnFromObject({ ...fields, boxes });
}
