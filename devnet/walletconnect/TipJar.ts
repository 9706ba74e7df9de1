import { decodeSignedTransaction, TransactionType } from 'algosdk';
import { transaction, TREASURY } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { startDApp } from './dApps.ts';
import type { DApp } from './dApps.ts';

const TIP = 100_000;

/** A sample dApp. It runs in the devnet, and a web page shows its state. */
export class TipJar {
  /** Set while it waits for a wallet */
  link?: string;
  /** Set while a wallet is connected */
  account?: string;
  status = 'Not connected.';
  /** Changes with the status, so that the page can wait for the next one */
  statusVersion = 0;
  #dApp?: DApp;
  #statusWaiters: (() => void)[] = [];

  async connect(version: 1 | 2, devnet: string): Promise<void> {
    await this.disconnect();
    const dApp = await startDApp(version, devnet);
    this.#dApp = dApp;
    this.link = dApp.link;
    this.#setStatus('Waiting for a wallet.');
    dApp.approval.then(
      ([account]) => {
        if (this.#dApp !== dApp) return;
        [this.link, this.account] = [undefined, account];
        this.#setStatus(`Connected through WalletConnect ${version}.`);
      },
      (error) => this.#end(dApp, `Not connected: ${error.message}`),
    );
    void dApp.ended.then(() => this.#end(dApp, 'The wallet has left.'));
  }

  /** Has the wallet sign a payment, and submits it. */
  async askForTip(chain: Chain): Promise<void> {
    if (!this.#dApp || !this.account) return;
    const tip = transaction(chain, {
      type: TransactionType.pay,
      sender: this.account,
      note: Buffer.from(`Tip ${this.statusVersion}`),
      paymentParams: { receiver: TREASURY, amount: TIP },
    });
    this.#setStatus('Waiting for a signature.');
    try {
      const entries = [{ txn: Buffer.from(tip.toByte()).toString('base64') }];
      const [signed] = (await this.#dApp.request('algo_signTxn', [entries])) as [string];
      chain.submit([decodeSignedTransaction(Buffer.from(signed, 'base64'))]);
      this.#setStatus(`Thank you! The tip is on the chain as ${tip.txID()}.`);
    } catch (error) {
      this.#setStatus(`No tip: ${(error as Error).message}`);
    }
  }

  async disconnect(): Promise<void> {
    const [dApp, isConnected] = [this.#dApp, Boolean(this.account)];
    if (!dApp) return;
    this.#reset('Not connected.'); // first, as disconnecting takes time
    if (isConnected) await dApp.disconnect();
    await dApp.close();
  }

  /** Resolves when the status is newer than that version. */
  async waitForStatusAfter(version: number): Promise<void> {
    if (version === this.statusVersion)
      await new Promise<void>((wake) => this.#statusWaiters.push(wake));
  }

  #end(dApp: DApp, status: string): void {
    if (this.#dApp !== dApp) return;
    this.#reset(status);
    void dApp.close();
  }

  #reset(status: string): void {
    this.#dApp = this.link = this.account = undefined;
    this.#setStatus(status);
  }

  #setStatus(status: string): void {
    this.status = status;
    this.statusVersion += 1;
    for (const wake of this.#statusWaiters.splice(0)) wake();
  }
}
