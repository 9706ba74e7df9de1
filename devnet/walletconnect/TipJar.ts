import { decodeSignedTransaction, TransactionType } from 'algosdk';
import { transaction, TREASURY } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import { startDApp } from './dApps.ts';
import type { DApp } from './dApps.ts';

const TIP = 100_000;

/** An application to try a connection with by hand. It runs here, and a page shows it. */
export class TipJar {
  /** While it waits for a wallet */
  link?: string;
  /** Once it has one */
  account?: string;
  news = 'Not connected.';
  /** Counts the news, for a page that waits for more */
  edition = 0;
  #dApp?: DApp;
  #waiting: (() => void)[] = [];

  async connect(version: 1 | 2, devnet: string): Promise<void> {
    await this.disconnect();
    const dApp = await startDApp(version, devnet);
    this.#dApp = dApp;
    this.link = dApp.link;
    this.#tell('Waiting for a wallet.');
    dApp.approval.then(
      ([account]) => {
        if (this.#dApp !== dApp) return;
        [this.link, this.account] = [undefined, account];
        this.#tell(`Connected through WalletConnect ${version}.`);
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
      note: Buffer.from(`Tip ${this.edition}`),
      paymentParams: { receiver: TREASURY, amount: TIP },
    });
    this.#tell('Waiting for a signature.');
    try {
      const entries = [{ txn: Buffer.from(tip.toByte()).toString('base64') }];
      const [signed] = (await this.#dApp.request('algo_signTxn', [entries])) as [string];
      chain.submit([decodeSignedTransaction(Buffer.from(signed, 'base64'))]);
      this.#tell(`Thank you! The tip is on the chain as ${tip.txID()}.`);
    } catch (error) {
      this.#tell(`No tip: ${(error as Error).message}`);
    }
  }

  async disconnect(): Promise<void> {
    const [dApp, isConnected] = [this.#dApp, Boolean(this.account)];
    if (!dApp) return;
    this.#forget('Not connected.'); // at once: the goodbye still has to find its way
    if (isConnected) await dApp.disconnect();
    await dApp.close();
  }

  /** Completes when there is news beyond that edition. */
  async newsAfter(edition: number): Promise<void> {
    if (edition === this.edition) await new Promise<void>((wake) => this.#waiting.push(wake));
  }

  #end(dApp: DApp, news: string): void {
    if (this.#dApp !== dApp) return;
    this.#forget(news);
    void dApp.close();
  }

  #forget(news: string): void {
    this.#dApp = this.link = this.account = undefined;
    this.#tell(news);
  }

  #tell(news: string): void {
    this.news = news;
    this.edition += 1;
    for (const wake of this.#waiting.splice(0)) wake();
  }
}
