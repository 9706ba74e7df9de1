import type { SignedTransaction } from 'algosdk';
import { Access } from './apps.ts';
import type { Chain } from './Chain.ts';
import { checkGroup, checkTransaction } from './rules.ts';
import { runGroup } from './runGroup.ts';
import { checkSignature, isUnsigned } from './signatures.ts';
import type { Effects } from './types.ts';

export interface SimulationOptions {
  allowEmptySignatures: boolean;
  allowUnnamedResources: boolean;
  /** Treats unsigned transactions as signed by the right signer */
  fixSigners: boolean;
}

export interface Simulation {
  /** One entry for each transaction up to the one that failed */
  effects: Effects[];
  /** The error of the last transaction, if it failed */
  failure?: string;
  unnamedBoxes: { appId: number; name: Uint8Array }[];
}

/** Runs a group without changing the chain. */
export function simulate(
  chain: Chain,
  group: readonly SignedTransaction[],
  options: SimulationOptions,
): Simulation {
  const { ledger } = chain;
  const transactions = group.map(({ txn }) => txn);
  for (const txn of transactions) checkTransaction(txn, chain.network, ledger.round);
  checkGroup(transactions);
  for (const signed of group)
    if (!(options.allowEmptySignatures && isUnsigned(signed))) checkSignature(signed);

  const access = new Access(transactions, options.allowUnnamedResources);
  const effects: Effects[] = [];
  const members = group.map((signed) => ({
    id: signed.txn.txID(),
    txn: signed.txn,
    signed: options.fixSigners && isUnsigned(signed) ? undefined : signed,
  }));
  const timestamp = chain.clock();
  const failure = ledger.dryRun(() =>
    runGroup({ ledger, access, timestamp }, members, effects, (member) =>
      chain.pool.checkLease(member, ledger.round),
    ),
  );
  return { effects, failure: failure?.message, unnamedBoxes: [...access.unnamedBoxes.values()] };
}
