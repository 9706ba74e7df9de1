import { ALGORAND_ZERO_ADDRESS_STRING } from 'algosdk';
import { fund } from './actions.ts';
import { algodRoutes } from './algod/routes.ts';
import type { Chain } from './chain/Chain.ts';
import { controlRoutes } from './control.ts';
import { directoryPage } from './directoryPage.ts';
import { Faults } from './http/faults.ts';
import { Reply, Router } from './http/routes.ts';
import type { Routes } from './http/routes.ts';
import { startServer } from './http/server.ts';
import type { ServerState } from './http/server.ts';
import { indexerRoutes } from './indexer/routes.ts';
import { people } from './seed/inhabitants.ts';
import { GUESTBOOK, seedPeople } from './seed/seed.ts';
import { seedServices } from './seed/seedServices.ts';
import { backendRoutes } from './services/backend.ts';
import { seedPools } from './seed/seedPools.ts';
import { ilumoRoutes } from './services/ilumo.ts';
import { ledgerRoutes } from './services/ledger.ts';
import { lodanRoutes } from './services/lodan.ts';
import { nftRoutes } from './services/nfts.ts';
import { discoverRoutes } from './seed/discover.ts';
import { pageRoutes } from './services/pages.ts';
import { pictureRoutes } from './services/pictures.ts';
import { priceRoutes } from './services/prices.ts';
import { pushRoutes } from './services/push.ts';
import { swapRoutes } from './swaps/routes.ts';
import { updateRoutes } from './services/updates.ts';
import { walletConnectRoutes } from './services/walletConnect.ts';
import { walletConnectUrls } from './walletconnect/dApps.ts';
import { createWorld } from './world.ts';
import type { World } from './world.ts';

/** All services besides nodes and indexers. */
const services: ((world: World) => Routes)[] = [
  lodanRoutes,
  nftRoutes,
  ilumoRoutes,
  backendRoutes,
  pushRoutes,
  priceRoutes,
  swapRoutes,
  pictureRoutes,
  pageRoutes,
  discoverRoutes,
  ledgerRoutes,
  updateRoutes,
  walletConnectRoutes,
];

/** The time between two rounds when there are no transactions */
const ROUND_MS = 3000;

export type Seed = 'people' | 'empty';

export interface DevnetOptions {
  /** 0 chooses any free port */
  port?: number;
  /**
   * 'people' (the default) has the accounts of seed/inhabitants.ts. 'empty' has none, and gives new accounts no coins.
   */
  seed?: Seed;
}

export interface Devnet {
  url: string;
  /** The state of all services. A reset replaces it. */
  readonly world: World;
  close(): Promise<void>;
}

const WELCOME_AMOUNTS = { zun: 100_000_000n, algorand: 25_000_000n };

/** Gives an account some coins when a client reads it for the first time. */
function fundNewAccount(world: World, chain: Chain, address: string): void {
  if (
    !world.welcome ||
    chain.ledger.accounts.has(address) ||
    address === ALGORAND_ZERO_ADDRESS_STRING
  )
    return;
  fund(chain, address, WELCOME_AMOUNTS[chain.network.key], { note: 'Welcome' });
}

/** The URLs of all services, for programs. Browsers get a page instead. */
const serviceDirectory = (url: string) => ({
  zun: { algod: `${url}/zun/algod`, indexer: `${url}/zun/indexer`, explorer: `${url}/explorer` },
  algorand: {
    algod: `${url}/algorand/algod`,
    indexer: `${url}/algorand/indexer`,
    explorer: `${url}/allo`,
  },
  lodan: `${url}/lodan`,
  nfts: `${url}/lodan/nft-indexer/v1`,
  ilumo: `${url}/ilumo`,
  prices: { zun: `${url}/prices/zun`, algorand: `${url}/prices/algorand` },
  backend: `${url}/backend`,
  /** The list of sent notifications. A click opens the app like a tap on a phone. */
  notifications: `${url}/push`,
  swaps: { zun: `${url}/snowball`, algorand: `${url}/deflex`, assets: `${url}/asa-list` },
  ipfs: `${url}/ipfs`,
  pages: { discover: `${url}/discover`, bridge: `${url}/bridge`, website: `${url}/site` },
  walletConnect: walletConnectUrls(url),
  /** Publishes and revokes updates of the app */
  updates: `${url}/updates`,
  control: `${url}/control`,
  /** The simulated hardware wallet. A browser shows its display and buttons. */
  ledger: `${url}/ledger`,
  /** The id of a sample application on both networks */
  guestbook: GUESTBOOK,
  people: Object.values(people).map(({ name, address, mnemonic }) => ({ name, address, mnemonic })),
});

function createServerState(
  world: World,
  url: () => string,
  reset: (seed: Seed) => void,
): ServerState {
  const router = new Router();
  const faults = new Faults();
  for (const [key, chain] of Object.entries(world.chains)) {
    const seen = (address: string) => fundNewAccount(world, chain, address);
    router.add(algodRoutes(`/${key}/algod`, chain, seen));
    router.add(indexerRoutes(`/${key}/indexer`, chain, seen));
  }
  for (const routes of services) router.add(routes(world));
  router.add(controlRoutes(world, faults));
  router.add({
    'GET /': ({ headers }) =>
      String(headers.accept).includes('text/html')
        ? new Reply(200, directoryPage, { 'Content-Type': 'text/html; charset=utf-8' })
        : serviceDirectory(url()),
    'POST /control/reset': (request) => {
      reset(request.json<{ seed?: Seed }>().seed ?? 'people');
      return {};
    },
  });
  return { router, faults };
}

function createSeededWorld(seed: Seed): World {
  const world = createWorld();
  world.welcome = seed === 'people';
  if (seed === 'people') {
    seedPeople(world);
    seedServices(world);
    seedPools(world);
  }
  return world;
}

export async function startDevnet({
  port = 0,
  seed = 'people',
}: DevnetOptions = {}): Promise<Devnet> {
  let world: World;
  let serverState: ServerState;
  const url = () => `http://localhost:${server.port}`;
  const reset = (seed: Seed) => {
    world = createSeededWorld(seed);
    serverState = createServerState(world, url, reset);
  };
  reset(seed);
  const server = await startServer(() => serverState, port);
  const roundTimer = setInterval(() => {
    for (const chain of Object.values(world.chains)) chain.advance();
  }, ROUND_MS).unref();
  return {
    url: url(),
    get world() {
      return world;
    },
    close() {
      clearInterval(roundTimer);
      return server.close();
    },
  };
}
