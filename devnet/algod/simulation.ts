/*
 * Runs one transaction group through simulate with the requested relaxations and packs the outcome
 * for the client. The effects that come back are paired with the decoded transactions by index. A
 * failure inside the group is part of a normal response, whereas a wrong number of groups is
 * thrown as a Refusal.
 */
import { decodeMsgpack, encodeMsgpack, modelsv2 } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { Refusal } from '../chain/errors.ts';
import { simulate } from '../chain/simulate.ts';
import { pendingResponse } from './pending.ts';

/** Takes the body of a simulation request and returns that of the response, both as msgpack. */
export function simulationResponse(chain: Chain, body: Uint8Array): Uint8Array {
  const request = decodeMsgpack(body, modelsv2.SimulateRequest);
  if (request.txnGroups.length !== 1)
    throw new Refusal(`expected 1 transaction group, got ${request.txnGroups.length}`);
  const group = request.txnGroups[0]!.txns;
  // Absent flags become false here, and the same object is echoed in evalOverrides, so the client
  // sees the settings the run used.
  const overrides = {
    allowEmptySignatures: request.allowEmptySignatures ?? false,
    allowUnnamedResources: request.allowUnnamedResources ?? false,
    fixSigners: request.fixSigners ?? false,
  };
  const { effects, failure, unnamedBoxes } = simulate(chain, group, overrides);

  // On failure the last effects entry is reported as the failing one: with two entries, failedAt
  // is [1], the index of the second transaction.
  const result = new modelsv2.SimulateTransactionGroupResult({
    txnResults: effects.map(
      (ownEffects, i) =>
        new modelsv2.SimulateTransactionResult({
          txnResult: pendingResponse({ txn: group[i]!.txn, signed: group[i], effects: ownEffects }),
        }),
    ),
    failureMessage: failure,
    failedAt: failure ? [effects.length - 1] : undefined,
    unnamedResourcesAccessed: unnamedBoxes.length
      ? new modelsv2.SimulateUnnamedResourcesAccessed({
          boxes: unnamedBoxes.map(
            ({ appId, name }) => new modelsv2.BoxReference({ app: appId, name }),
          ),
        })
      : undefined,
  });
  return encodeMsgpack(
    new modelsv2.SimulateResponse({
      version: 2,
      lastRound: chain.lastRound,
      txnGroups: [result],
      evalOverrides: new modelsv2.SimulationEvalOverrides(overrides),
    }),
  );
}
