import {
  getApplicationAddress,
  OnApplicationComplete,
  Transaction,
  TransactionType,
} from 'algosdk';
import type { TransactionParams } from 'algosdk';
import { createHash } from 'node:crypto';
import { fromKey, toKey } from './contracts/bytes.ts';
import type { Call } from './contracts/Contract.ts';
import { contracts } from './contracts/contracts.ts';
import { Refusal } from './errors.ts';
import type { Execution } from './execute.ts';
import type { App, Effects } from './types.ts';

/** The boxes that a group may touch, and those that it touched without naming them. */
export class BoxAccess {
  readonly #named: Set<string>;
  readonly unnamed = new Map<string, { appId: number; name: Uint8Array }>();
  readonly #allowUnnamed: boolean;

  constructor(group: readonly Transaction[], allowUnnamed = false) {
    this.#allowUnnamed = allowUnnamed;
    this.#named = new Set(
      group.flatMap(({ applicationCall: call }) =>
        [...(call?.boxes ?? []), ...(call?.access ?? []).flatMap(({ box }) => box ?? [])].map(
          (box) => `${box.appIndex || call!.appIndex}/${toKey(box.name)}`,
        ),
      ),
    );
  }

  use(appId: number, name: string): void {
    const key = `${appId}/${name}`;
    if (this.#named.has(key)) return;
    if (!this.#allowUnnamed)
      throw new Error(`invalid Box reference 0x${Buffer.from(name, 'latin1').toString('hex')}`);
    this.unnamed.set(key, { appId, name: fromKey(name) });
  }
}

export function callApplication(run: Execution, txn: Transaction, effects: Effects): void {
  const { appIndex, onComplete } = txn.applicationCall!;
  const id = Number(appIndex) || create(run, txn, effects);
  const app = run.ledger.apps.get(id);
  if (!app)
    throw new Refusal(
      `only ClearState is supported for an application (${id}) that does not exist`,
    );
  const sender = txn.sender.toString();
  const optIns = run.ledger.optIns.of(sender);

  switch (onComplete) {
    case OnApplicationComplete.OptInOC:
      if (optIns.has(id)) throw new Refusal(`account ${sender} has already opted in to app ${id}`);
      optIns.set(id, { optedInRound: run.ledger.round, values: {} });
      run.ledger.changeAccount(sender, {});
      break;
    case OnApplicationComplete.CloseOutOC:
    case OnApplicationComplete.ClearStateOC:
      if (!optIns.has(id)) throw new Refusal(`account ${sender} is not opted in to app ${id}`);
      optIns.delete(id);
      return;
    case OnApplicationComplete.NoOpOC:
      break;
    default:
      throw new Refusal(`transaction rejected by ApprovalProgram of app ${id}`);
  }
  // A bare opt-in has no method to run
  if (onComplete === OnApplicationComplete.OptInOC && txn.applicationCall!.appArgs.length === 0)
    return;

  try {
    contracts[app.contract]!.run(callOf(run, app, txn, effects));
  } catch (error) {
    if (!(error instanceof Error)) throw error;
    throw new Refusal(`logic eval error: ${error.message}. Details: app=${id}, pc=0`, {
      cause: error,
    });
  }
}

/** Where a real program would stand, the new application names one of the devnet's own contracts. */
function create({ ledger }: Execution, txn: Transaction, effects: Effects): number {
  const contract = Buffer.from(txn.applicationCall!.approvalProgram).toString();
  if (!Object.hasOwn(contracts, contract))
    throw new Refusal('logic eval error: the devnet runs its own contracts only, no programs');
  const id = ledger.newId();
  const creator = txn.sender.toString();
  const address = getApplicationAddress(id).toString();
  ledger.addApp({ id, creator, address, contract, createdRound: ledger.round });
  ledger.changeAccount(creator, {});
  effects.createdAppId = id;
  return id;
}

function callOf(run: Execution, app: App, txn: Transaction, effects: Effects): Call {
  const { ledger, boxes } = run;
  const sender = txn.sender.toString();
  const globals = ledger.globals.of(app.id);
  const locals = ledger.optIns.of(sender);

  function inner(params: Omit<TransactionParams, 'sender' | 'suggestedParams'>) {
    const innerTxn = new Transaction({
      sender: app.address,
      suggestedParams: {
        fee: 0,
        flatFee: true,
        minFee: 0,
        firstValid: txn.firstValid,
        lastValid: txn.lastValid,
        genesisHash: txn.genesisHash,
      },
      ...params,
    });
    // As of contracts that send several at once: the id of their group hangs on that of the call
    innerTxn.group = createHash('sha256').update(txn.txID()).digest();
    const innerEffects: Effects = { logs: [], inner: [] };
    run.apply(innerTxn, innerEffects);
    effects.inner.push({ txn: innerTxn, effects: innerEffects });
  }

  return {
    app,
    txn,
    previous: run.group[run.group.indexOf(txn) - 1],
    groupSize: run.group.length,
    sender,
    args: txn.applicationCall!.appArgs,
    round: ledger.round,
    timestamp: run.timestamp,
    getBox(name) {
      boxes.use(app.id, name);
      return ledger.boxes.of(app.id).get(name);
    },
    setBox(name, value) {
      boxes.use(app.id, name);
      ledger.setBox(app, name, value);
    },
    getGlobal: (key) => globals.get(key),
    setGlobal: (key, value) => globals.set(key, value),
    hasOptedIn: locals.has(app.id),
    getLocal: (key) => locals.get(app.id)?.values[key],
    setLocal(key, value) {
      const local = locals.get(app.id);
      if (!local) throw new Error(`${sender} has not opted in to app ${app.id}`);
      locals.set(app.id, { ...local, values: { ...local.values, [key]: value } });
    },
    log: (bytes) => effects.logs.push(new Uint8Array(bytes)),
    pay: (receiver, amount) =>
      inner({ type: TransactionType.pay, paymentParams: { receiver, amount } }),
    sendAsset: (assetIndex, receiver, amount) =>
      inner({
        type: TransactionType.axfer,
        assetTransferParams: { assetIndex, receiver, amount },
      }),
    callApp: (appIndex, appArgs) =>
      inner({
        type: TransactionType.appl,
        appCallParams: { appIndex, onComplete: OnApplicationComplete.NoOpOC, appArgs },
      }),
  };
}
