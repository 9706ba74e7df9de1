import type { Transaction } from 'algosdk';
import type { App, StateValue } from '../types.ts';

/** What a contract can see and do while one call of it runs. Names of boxes are Latin-1 texts. */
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
  /** State that the application keeps in the sender's account, once it opted in */
  getLocal(key: string): StateValue | undefined;
  setLocal(key: string, value: StateValue): void;
  log(bytes: Uint8Array): void;
  /** The application pays from its own account. */
  pay(receiver: string, amount: bigint): void;
  /** The application sends from its own holdings or, as an asset's clawback address, from somebody's. */
  sendAsset(assetId: number, receiver: string, amount: bigint, from?: string): void;
  /** The application calls another in its own name. */
  callApp(appId: number, args: Uint8Array[]): void;
}

/** An application's code, written in TypeScript in place of the chain's own machine code. */
export interface Contract {
  /** Refuses a call by throwing; nothing the call did then stays. */
  run(call: Call): void;
}
