import { networkOnDevnet } from './networkOnDevnet';

/** Gives a test file a devnet whose Ledger is found and connected by the app's own services. */
export function ledgerOnDevnet() {
  const { running, ...devnet } = networkOnDevnet();
  const services = {} as {
    transport: typeof import('../src/services/ledger/transportService').ledgerTransportService;
    app: typeof import('../src/services/ledger/algorandApp').ledgerAlgorandService;
    deviceId: string;
  };

  beforeAll(async () => {
    const { ledgerTransportService } = await import('../src/services/ledger/transportService');
    const { ledgerAlgorandService } = await import('../src/services/ledger/algorandApp');
    const { DEVNET_LEDGER } = await import('../src/platform/ledger/devnetLink');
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
    /** The device itself, in the user's hand. */
    device: () => running.devnet.world.ledger,
    /** Resolves once the device asks something. */
    async question() {
      while (!running.devnet.world.ledger.isAsking) await new Promise(setImmediate);
      return running.devnet.world.ledger.screens;
    },
  };
}
