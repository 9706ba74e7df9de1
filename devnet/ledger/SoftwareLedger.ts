import { AlgorandApp } from './algorandApp.ts';
import { describeApp, readCommand, reply, Status } from './apdu.ts';
import type { Screen } from './review.ts';

export type Button = 'left' | 'right' | 'both';

/** What can be opened. The dashboard, which opens the others, calls itself BOLOS. */
const appNames = ['BOLOS', 'Algorand', 'Bitcoin'] as const;
export type AppName = (typeof appNames)[number];

interface Question {
  screens: Screen[];
  answer(isApproved: boolean): void;
}

/**
 * A Ledger device made of software: its display with two buttons on one side, its line to a wallet on the
 * other. As with a real one, the line breaks whenever another app is opened.
 */
export class SoftwareLedger {
  readonly #algorand = new AlgorandApp();
  readonly #lines = new Set<() => void>();
  readonly #watchers = new Set<(isOn: boolean) => void>();
  #isOn = true;
  #app: AppName = 'Algorand';
  #position = 0;
  #question: Question | undefined;
  isLocked = false;
  /** Without answers a wallet waits until its time is over. */
  isAnswering = true;

  get isOn(): boolean {
    return this.#isOn;
  }

  set isOn(isOn: boolean) {
    this.#isOn = isOn;
    this.breakLines();
    for (const watcher of this.#watchers) watcher(isOn);
  }

  get app(): AppName {
    return this.#app;
  }

  open(app: AppName): void {
    if (!appNames.includes(app)) throw new TypeError(`The Ledger has no app ${app}`);
    this.#app = app;
    // For the wallet it is as if the cable was pulled and plugged in again
    this.isOn = false;
    this.isOn = true;
  }

  /** Tells at once, and from then on, whether the device is there. */
  watch(watcher: (isOn: boolean) => void): () => void {
    this.#watchers.add(watcher);
    watcher(this.#isOn);
    return () => this.#watchers.delete(watcher);
  }

  /** Connects a wallet; `onBreak` is called when the device ends the connection. */
  connect(onBreak: () => void): () => void {
    this.#lines.add(onBreak);
    return () => {
      if (this.#lines.delete(onBreak)) this.#ask(undefined); // nobody waits for the answer
    };
  }

  breakLines(): void {
    this.#ask(undefined);
    const lines = [...this.#lines];
    this.#lines.clear();
    for (const onBreak of lines) onBreak();
  }

  /** The answer to a command; none ever while the device is made not to answer. */
  async exchange(bytes: Uint8Array): Promise<Uint8Array> {
    if (!this.isAnswering) return new Promise(() => undefined);
    if (this.isLocked) return reply(Status.LOCKED);
    const command = readCommand(bytes);
    if (command.cla === 0xb0 && command.ins === 0x01) return describeApp(this.#describe());
    if (this.#app !== 'Algorand') return reply(Status.UNKNOWN_CLASS);
    return this.#algorand.handle(command, (screens, approve) => {
      return new Promise((answer) =>
        this.#ask({
          answer,
          screens: [
            ...screens,
            { title: approve, press: () => this.#answer(true) },
            { title: 'Reject', press: () => this.#answer(false) },
          ],
        }),
      );
    });
  }

  #describe() {
    return this.#app === 'Algorand' ? this.#algorand : { name: this.#app, version: '1.1.1' };
  }

  #ask(question: Question | undefined): void {
    this.#question = question;
    this.#position = 0;
  }

  #answer(isApproved: boolean): void {
    const question = this.#question;
    this.#ask(undefined);
    question?.answer(isApproved);
  }

  get isAsking(): boolean {
    return this.#question !== undefined;
  }

  get screens(): Screen[] {
    if (this.isLocked) {
      return [
        { title: 'Locked', text: 'Both buttons unlock', press: () => (this.isLocked = false) },
      ];
    }
    if (this.#question) return this.#question.screens;
    if (this.#app === 'BOLOS') {
      return appNames.slice(1).map((name) => ({ title: name, press: () => this.open(name) }));
    }
    return [
      { title: `${this.#app} is ready` },
      { title: 'Version', text: this.#describe().version },
      { title: 'Quit', press: () => this.open('BOLOS') },
    ];
  }

  get screen(): Screen {
    return this.screens[this.#position % this.screens.length]!;
  }

  press(button: Button): void {
    if (button === 'both') return this.screen.press?.();
    const step = button === 'right' ? 1 : this.screens.length - 1;
    this.#position = (this.#position + step) % this.screens.length;
  }

  /** Reads through to the end and decides, as a user in a hurry does. */
  decide(isApproved: boolean): void {
    if (!this.#question) throw new TypeError('The Ledger asks nothing');
    this.#answer(isApproved);
  }
}
