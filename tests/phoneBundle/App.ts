import { readFileSync } from 'node:fs';
import { constants, createContext, Script } from 'node:vm';
import type { Device, Runtime } from './native/device';
import { expoModules, reactNativeModules } from './native/modules';
import { NativeObject } from './native/NativeObject';

const FRAME_MS = 16;

const bundles = new Map<string, Script>();

function loadBundle(os: string): Script {
  const file = `dist-${os}/bundle.js`;
  const bundle = bundles.get(os) ?? new Script(readFileSync(file, 'utf8'), { filename: file });
  bundles.set(os, bundle);
  return bundle;
}

/** Libraries only accept byte arrays of the app's own engine. */
const encoderOf = (engine: { Uint8Array: Uint8ArrayConstructor }) =>
  class extends TextEncoder {
    override encode(text?: string) {
      return new engine.Uint8Array(super.encode(text));
    }
  };

/** One run of the app's bundle, in a JavaScript engine that has only what phones have. */
export class App implements Runtime {
  private readonly global = createContext(constants.DONT_CONTEXTIFY) as any;
  private readonly timers = new Set<NodeJS.Timeout>();
  private tasks = 0;
  private hasEnded = false;
  private passed = 0;
  /** The numbers of the windows that are open. */
  readonly windows: number[] = [];
  private lastWindow = -9;

  constructor(device: Device) {
    const setTimer =
      (start: (...args: any[]) => NodeJS.Timeout) =>
      (...args: unknown[]) => {
        const timer = start(...args);
        this.timers.add(timer);
        if (this.hasEnded) clearTimeout(timer);
        return timer;
      };
    const startTimeout = setTimer(setTimeout);
    Object.assign(this.global, {
      ...{ setTimeout: startTimeout, clearTimeout },
      ...{ setInterval: setTimer(setInterval), clearInterval },
      ...{ TextEncoder: encoderOf(this.global), TextDecoder, atob, btoa },
      requestAnimationFrame: (draw: (time: number) => void) =>
        startTimeout(() => draw(this.now()), FRAME_MS),
      cancelAnimationFrame: clearTimeout,
      global: this.global,
      ZUN_DEVNET: device.devnet,
      RN$Bridgeless: true,
      RN$registerCallableModule() {},
      __nativeComponentRegistry__hasComponent: () => true,
      nativeFabricUIManager: device.screen.uiManager,
      nativeRuntimeScheduler: this.scheduler,
      nativeModuleProxy: reactNativeModules(this.global, device, this),
      expo: {
        ...{ EventEmitter: NativeObject, NativeModule: NativeObject },
        ...{ SharedObject: NativeObject, SharedRef: NativeObject },
        modules: expoModules(device, this),
        getViewConfig: () => ({ validAttributes: {}, directEventTypes: {} }),
        reloadAppAsync: async () => void setImmediate(device.restart),
      },
    });
    loadBundle(device.os).runInContext(this.global);
    this.openWindow();
  }

  /** Android can open another window for the same JavaScript (`AppRegistryBinding.cpp`). */
  openWindow(): void {
    this.lastWindow += 10;
    this.windows.push(this.lastWindow);
    const parameters = { rootTag: this.lastWindow, initialProps: {}, fabric: true };
    this.global.RN$AppRegistry.runApplication('main', parameters);
  }

  closeOldestWindow(): void {
    this.global.RN$stopSurface(this.windows.shift());
  }

  /** Runs React's work in one piece, each in a task of its own. */
  private readonly scheduler = {
    ...{ unstable_ImmediatePriority: 1, unstable_UserBlockingPriority: 2, unstable_LowPriority: 4 },
    ...{ unstable_NormalPriority: 3, unstable_IdlePriority: 5 },
    unstable_getCurrentPriorityLevel: () => 3,
    unstable_now: () => this.now(),
    unstable_shouldYield: () => false,
    unstable_requestPaint() {},
    unstable_scheduleCallback: (_priority: number, callback: unknown) => {
      const task = { callback };
      const run = () => {
        this.tasks -= 1;
        if (typeof task.callback !== 'function' || this.hasEnded) return;
        task.callback = task.callback(true);
        schedule();
      };
      const schedule = () => {
        this.tasks += 1;
        setImmediate(run);
      };
      schedule();
      return task;
    },
    unstable_cancelCallback: (task: { callback: unknown }) => void (task.callback = null),
  };

  /** Resolves once React has shown what has changed, and the next frame has begun: nobody is faster than that. */
  async hasRendered(): Promise<void> {
    do await new Promise(setImmediate);
    while (this.tasks > 0);
    await new Promise((resolve) => setTimeout(resolve, FRAME_MS));
  }

  readonly now = () => performance.now() + this.passed;

  /** Sends an event of a native module. */
  readonly emit = (name: string, event: unknown): void => {
    if (!this.hasEnded) this.global.__rctDeviceEventEmitter.emit(name, event);
  };

  readonly whileRunning = <T>(work: Promise<T>) =>
    new Promise<T>((resolve, reject) =>
      work.then(
        (result) => this.hasEnded || resolve(result),
        (error) => this.hasEnded || reject(error),
      ),
    );

  /** Lets time pass for the app. Its date is right again afterwards, as that of the devnet hasn't changed. */
  pass(milliseconds: number, event = () => {}): void {
    this.passed += milliseconds;
    const { now } = this.global.Date;
    this.global.Date.now = () => now() + milliseconds;
    event();
    this.global.Date.now = now;
  }

  end(): void {
    this.hasEnded = true;
    for (const timer of this.timers) clearTimeout(timer);
  }
}
