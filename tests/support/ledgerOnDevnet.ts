import { networkOnDevnet } from './networkOnDevnet';

/** Starts a devnet for a test file, with the app's own services for its Ledger. */
export function ledgerOnDevnet() {
  const { running, ...devnet } = networkOnDevnet();
  const services = {} as {
    transport: typeof import('@/services/ledger/transport/transportService').ledgerTransportService;
    app: typeof import('@/services/ledger/app/algorandApp').ledgerAlgorandService;
    deviceId: string;
  };

  beforeAll(async () => {
    const { ledgerTransportService } = await import('@/services/ledger/transport/transportService');
    const { ledgerAlgorandService } = await import('@/services/ledger/app/algorandApp');
    const { DEVNET_LEDGER } = await import('@/platform/ledger/devnetLink');
    Object.assign(services, {
      transport: ledgerTransportService,
      app: ledgerAlgorandService,
      deviceId: DEVNET_LEDGER,
    });
  });
  afterAll(() => services.transport.dispose());

  return {
    ...devnet,
    running,
    services,
    device: () => running.devnet.world.ledger,
    /** Resolves when the device asks the user to confirm something. */
    async waitForPrompt() {
      while (!running.devnet.world.ledger.hasPrompt) await new Promise(setImmediate);
      return running.devnet.world.ledger.screens;
    },
  };
}
