import { startDevnet, type Devnet } from '../../devnet/devnet';
import type { Fault } from '../../devnet/http/faults';

type NetworkModule = typeof import('@/services/network/NetworkService');

/** Starts a devnet for a test file, and loads the network service for it. */
export function networkOnDevnet() {
  const running = {} as { devnet: Devnet; NetworkService: NetworkModule['NetworkService'] };

  beforeAll(async () => {
    running.devnet = await startDevnet();
    globalThis.ZUN_DEVNET = running.devnet.url; // must be set before the configuration is loaded
    ({ NetworkService: running.NetworkService } =
      await import('@/services/network/NetworkService'));
  });
  beforeEach(() => {
    for (const level of ['log', 'warn', 'error'] as const) {
      jest.spyOn(console, level).mockReturnValue();
    }
  });
  afterEach(async () => {
    jest.restoreAllMocks();
    await control('DELETE');
  });
  afterAll(() => running.devnet.close());

  const control = (method: string, fault?: Fault) =>
    fetch(`${running.devnet.url}/control/faults`, { method, body: JSON.stringify(fault) });

  return {
    running,
    /** Affects requests until the end of the test. */
    injectFault: (fault: Fault) => control('POST', fault),
    /** Until the end of the test, the first request to each URL gets no response. */
    loseFirstRequests() {
      const { fetch } = globalThis;
      const lost = new Set<string>();
      jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
        if (lost.has(String(url))) return fetch(url, init);
        lost.add(String(url));
        throw new TypeError('fetch failed');
      });
    },
  };
}
