/*
 * Runs application calls. `callApplication` finds or creates the application, applies the opt-in
 * or close-out, and hands the contract a `Call`, its interface to the chain. That object writes to
 * the ledger and to the transaction's `effects`, and asks `Access` before it touches a box, an
 * asset or another application. Inner transactions go back through `run.apply`, with effects
 * nested in those of the call. Nothing is undone here on failure: the caller must run it inside
 * `atomically` or `dryRun`.
 */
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

/** The resources that a group may access: programs can only use what one of its transactions references. */
export class Access {
  /**
   * Keys have the form `appId/name`, which `useBox` must build in the same way.
   */
  readonly #boxes: Set<string>;
  readonly #apps: Set<number>;
  readonly #assets: Set<number>;
  /**
   * If set, missing references are no error, and the boxes among them are collected in
   * `unnamedBoxes`.
   */
  readonly #allowUnnamed: boolean;
  readonly unnamedBoxes = new Map<string, { appId: number; name: Uint8Array }>();

  constructor(group: readonly Transaction[], allowUnnamed = false) {
    this.#allowUnnamed = allowUnnamed;
    // Other transaction types have no `applicationCall` and drop out here.
    const calls = group.flatMap(({ applicationCall }) => applicationCall ?? []);
    const resources = calls.flatMap((call) => call.access);
    // A box reference with application 0 means the called application: in a call to application 7
    // it gets the key prefix `7/`.
    this.#boxes = new Set(
      calls.flatMap((call) =>
        [...call.boxes, ...call.access.flatMap(({ box }) => box ?? [])].map(
          (box) => `${box.appIndex || call.appIndex}/${toKey(box.name)}`,
        ),
      ),
    );
    this.#apps = idsOf([
      ...calls.flatMap((call) => [call.appIndex, ...call.foreignApps]),
      ...resources.map(({ appIndex }) => appIndex),
    ]);
    // The asset of a plain transfer in the group counts as referenced too, so a contract can use
    // it without naming it again.
    this.#assets = idsOf([
      ...group.map(({ assetTransfer }) => assetTransfer?.assetIndex),
      ...calls.flatMap((call) => call.foreignAssets),
      ...resources.map(({ assetIndex }) => assetIndex),
    ]);
  }

  /**
   * Like the two methods below, throws a plain `Error`, which `callApplication` turns into a
   * refusal of the contract's call.
   */
  useBox(appId: number, name: string): void {
    const key = `${appId}/${name}`;
    if (this.#boxes.has(key)) return;
    if (!this.#allowUnnamed)
      throw new Error(`invalid Box reference 0x${Buffer.from(name, 'latin1').toString('hex')}`);
    this.unnamedBoxes.set(key, { appId, name: fromKey(name) });
  }

  useApp(id: number): void {
    if (!this.#allowUnnamed && !this.#apps.has(id)) throw new Error(`unavailable App ${id}`);
  }

  useAsset(id: number): void {
    if (!this.#allowUnnamed && !this.#assets.has(id)) throw new Error(`unavailable Asset ${id}`);
  }
}

/**
 * Converts to `Number` because a set treats `5n` and `5` as different. An absent id becomes `NaN`,
 * which equals no real id.
 */
const idsOf = (ids: (number | bigint | undefined)[]) => new Set(ids.map(Number));

export function callApplication(run: Execution, txn: Transaction, effects: Effects): void {
  const { appIndex, onComplete } = txn.applicationCall!;
  // An index of 0 asks for a new application, which is then called in the same transaction under
  // its new id.
  const id = Number(appIndex) || createApplication(run, txn, effects);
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
      // Stored before the contract runs, so that its opt-in method can already write local values.
      optIns.set(id, { optedInRound: run.ledger.round, values: {} });
      // Changes nothing in the account, but marks it for the minimum balance check, as the opt-in
      // takes up a slot.
      run.ledger.changeAccount(sender, {});
      break;
    case OnApplicationComplete.CloseOutOC:
    case OnApplicationComplete.ClearStateOC:
      if (!optIns.has(id)) throw new Refusal(`account ${sender} is not opted in to app ${id}`);
      // Drops the local values along with the opt-in, and the contract isn't run.
      optIns.delete(id);
      return;
    case OnApplicationComplete.NoOpOC:
      break;
    // Updates and deletions of an application end here.
    default:
      throw new Refusal(`transaction rejected by ApprovalProgram of app ${id}`);
  }
  // A bare opt-in has no method to run
  if (onComplete === OnApplicationComplete.OptInOC && txn.applicationCall!.appArgs.length === 0)
    return;

  try {
    contracts[app.contract]!.run(createCall(run, app, txn, effects));
  } catch (error) {
    if (!(error instanceof Error)) throw error;
    // `dryRun` returns refusals but throws other errors on, so a contract's failure has to be
    // wrapped to count as a refused transaction.
    throw new Refusal(`logic eval error: ${error.message}. Details: app=${id}, pc=0`, {
      cause: error,
    });
  }
}

/**
 * The approval program is the name of one of the contracts in chain/contracts/, as the devnet can't run real programs.
 */
function createApplication({ ledger }: Execution, txn: Transaction, effects: Effects): number {
  const contract = Buffer.from(txn.applicationCall!.approvalProgram).toString();
  // An own-property test, so that a program named `toString` doesn't pass as a contract.
  if (!Object.hasOwn(contracts, contract))
    throw new Refusal('logic eval error: the devnet runs its own contracts only, no programs');
  // Taken back with the rest if the group is rolled back, so the next creation gets the same id.
  const id = ledger.newId();
  const creator = txn.sender.toString();
  const address = getApplicationAddress(id).toString();
  ledger.addApp({ id, creator, address, contract, createdRound: ledger.round });
  // `addApp` doesn't mark the creator, whose minimum balance has just grown by a slot.
  ledger.changeAccount(creator, {});
  effects.createdAppId = id;
  return id;
}

function createCall(run: Execution, app: App, txn: Transaction, effects: Effects): Call {
  const { ledger, access } = run;
  const sender = txn.sender.toString();
  const globals = ledger.globals.of(app.id);
  const locals = ledger.optIns.of(sender);

  // Sends from the application's account, without a fee and with the validity rounds of the outer
  // call.
  function sendInner(params: Omit<TransactionParams, 'sender' | 'suggestedParams'>) {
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
    // Like for contracts that send several inner transactions at once: their group id depends on the call's id
    innerTxn.group = createHash('sha256').update(txn.txID()).digest();
    // Fresh effects keep the inner logs apart from those of the outer call. They are attached
    // after `apply` returns, so a failed inner transaction leaves no entry.
    const innerEffects: Effects = { logs: [], inner: [] };
    run.apply(innerTxn, innerEffects);
    effects.inner.push({ txn: innerTxn, effects: innerEffects });
  }

  // For the first transaction of the group, `previous` is `undefined`: its index is 0, and there
  // is no element at -1.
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
      // Reading needs the reference as well, even if the box turns out not to exist.
      access.useBox(app.id, name);
      return ledger.boxes.of(app.id).get(name);
    },
    setBox(name, value) {
      access.useBox(app.id, name);
      ledger.setBox(app, name, value);
    },
    getGlobal: (key) => globals.get(key),
    setGlobal: (key, value) => globals.set(key, value),
    hasOptedIn: locals.has(app.id),
    getLocal: (key) => locals.get(app.id)?.values[key],
    setLocal(key, value) {
      const local = locals.get(app.id);
      if (!local) throw new Error(`${sender} has not opted in to app ${app.id}`);
      // Stores a new object instead of editing the old one: a change made in place would bypass
      // the journal and survive a rollback.
      locals.set(app.id, { ...local, values: { ...local.values, [key]: value } });
    },
    // Logs a copy, so that a contract can reuse its buffer without altering the log.
    log: (bytes) => effects.logs.push(new Uint8Array(bytes)),
    pay: (receiver, amount, note) =>
      sendInner({ type: TransactionType.pay, note, paymentParams: { receiver, amount } }),
    sendAsset(assetIndex, receiver, amount, assetSender) {
      access.useAsset(assetIndex);
      const assetTransferParams = { assetIndex, receiver, amount, assetSender };
      sendInner({ type: TransactionType.axfer, assetTransferParams });
    },
    // Calls the other application with the calling application as sender, so the other contract
    // sees that address and not the user's.
    callApp(appIndex, appArgs) {
      access.useApp(appIndex);
      const appCallParams = { appIndex, onComplete: OnApplicationComplete.NoOpOC, appArgs };
      sendInner({ type: TransactionType.appl, appCallParams });
    },
  };
}
