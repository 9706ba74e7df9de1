import { modelsv2, SignedTransaction, type Transaction } from 'algosdk';

import type { NetworkService } from '@/services/network/NetworkService';

/** Also tells what a call would touch that it does not name, where a real one would fail. */
export const asProbe = { allowMoreLogging: true, allowUnnamedResources: true };

/** What a node expects of a group. Nothing is sent, and signatures may be missing. */
export async function simulateGroup(
  group: readonly (Transaction | SignedTransaction)[],
  network: NetworkService,
  options: Partial<typeof asProbe> = {},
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
  const { txnGroups } = await network.getAlgodClient().simulateTransactions(request).do();
  return txnGroups[0];
}
