import { AlgorandApp } from './algorandApp.ts';
import { describeApp, readCommand, reply, Status } from './apdu.ts';
import type { Screen } from './review.ts';

export type Button = 'left' | 'right' | 'both';

/** The dashboard, from which the other apps are opened, is called BOLOS. */
const appNames = ['BOLOS', 'Algorand', 'Bitcoin'] as const;
export type AppName = (typeof appNames)[number];

interface Prompt {
  screens: Screen[];
  answer(isApproved: boolean): void;
}

/** Simulates a Ledger device with a display and two buttons. Like a real one, it disconnects when an app is opened. */
export class SimulatedLedger {
  readonly #algorand = new AlgorandApp();
  readonly #connections = new Set<() => void>();
  readonly #watchers = new Set<(isOn: boolean) => void>();
  #isOn = true;
  #app: AppName = 'Algorand';
  #position = 0;
  #prompt: Prompt | undefined;
  isLocked = false;
  /** While false, commands get no response. */
  isResponsive = true;

  get isOn(): boolean {
    return this.#isOn;
  }

  set isOn(isOn: boolean) {
    this.#isOn = isOn;
    this.disconnectAll();
    for (const watcher of this.#watchers) watcher(isOn);
  }

  get app(): AppName {
    return this.#app;
  }

  open(app: AppName): void {
    if (!appNames.includes(app)) throw new TypeError(`The Ledger has no app ${app}`);
    this.#app = app;
    // The wallet sees the device disappear and return
    this.isOn = false;
    this.isOn = true;
  }

  /** Calls the watcher now and on every change. */
  watch(watcher: (isOn: boolean) => void): () => void {
    this.#watchers.add(watcher);
    watcher(this.#isOn);
    return () => this.#watchers.delete(watcher);
  }

  /**
   * Connects a wallet. `onDisconnect` is called when the device ends the connection. Returns a function that
   * disconnects.
   */
  connect(onDisconnect: () => void): () => void {
    this.#connections.add(onDisconnect);
    return () => {
      if (this.#connections.delete(onDisconnect)) this.#setPrompt(undefined); // nobody waits for the answer any more
    };
  }

  disconnectAll(): void {
    this.#setPrompt(undefined);
    const connections = [...this.#connections];
    this.#connections.clear();
    for (const onDisconnect of connections) onDisconnect();
  }

  async exchange(bytes: Uint8Array): Promise<Uint8Array> {
    if (!this.isResponsive) return new Promise(() => undefined);
    if (this.isLocked) return reply(Status.LOCKED);
    const command = readCommand(bytes);
    if (command.cla === 0xb0 && command.ins === 0x01) return describeApp(this.#describe());
    if (this.#app !== 'Algorand') return reply(Status.UNKNOWN_CLASS);
    return this.#algorand.handle(command, (screens, approve) => {
      return new Promise((answer) =>
        this.#setPrompt({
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

  #setPrompt(prompt: Prompt | undefined): void {
    this.#prompt = prompt;
    this.#position = 0;
  }

  #answer(isApproved: boolean): void {
    const prompt = this.#prompt;
    this.#setPrompt(undefined);
    prompt?.answer(isApproved);
  }

  get hasPrompt(): boolean {
    return this.#prompt !== undefined;
  }

  get screens(): Screen[] {
    if (this.isLocked) {
      return [
        { title: 'Locked', text: 'Both buttons unlock', press: () => (this.isLocked = false) },
      ];
    }
    if (this.#prompt) return this.#prompt.screens;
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

  /** Answers the prompt without paging through it. */
  decide(isApproved: boolean): void {
    if (!this.#prompt) throw new TypeError('The Ledger shows no prompt');
    this.#answer(isApproved);
  }
}
