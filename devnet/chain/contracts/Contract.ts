import type { Transaction } from 'algosdk';
import type { App, StateValue } from '../types.ts';

/** What a contract can access during a call. Box names are Latin-1 texts. */
export interface Call {
  readonly app: App;
  readonly sender: string;
  readonly args: readonly Uint8Array[];
  readonly txn: Transaction;
  /** The transaction before this one in its group */
  readonly previous: Transaction | undefined;
  readonly groupSize: number;
  readonly round: number;
  /** Seconds since the epoch */
  readonly timestamp: number;

  getBox(name: string): Uint8Array | undefined;
  setBox(name: string, value: Uint8Array | undefined): void;
  getGlobal(key: string): StateValue | undefined;
  setGlobal(key: string, value: StateValue): void;
  readonly hasOptedIn: boolean;
  /** The application's state in the sender's account, if it has opted in */
  getLocal(key: string): StateValue | undefined;
  setLocal(key: string, value: StateValue): void;
  log(bytes: Uint8Array): void;
  /** Pays from the application's account. */
  pay(receiver: string, amount: bigint, note?: Uint8Array): void;
  /** Sends from the application's account or, as the asset's clawback address, from another one. */
  sendAsset(assetId: number, receiver: string, amount: bigint, from?: string): void;
  /** Calls another application with this application as the sender. */
  callApp(appId: number, args: Uint8Array[]): void;
}

/** An application's code, in TypeScript instead of the chain's bytecode. */
export interface Contract {
  /** Throws to reject a call. All its changes are then rolled back. */
  run(call: Call): void;
}
