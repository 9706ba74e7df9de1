import { setTimeout as wait } from 'node:timers/promises';
import { networks } from '../networks.ts';
import type { NetworkKey } from '../networks.ts';

/** A dApp that uses the original client library of WalletConnect 1 or 2. */
export interface DApp {
  /** The pairing link for the wallet */
  link: string;
  /** Resolves to the approved addresses. Rejects when the wallet rejects the proposal. */
  approval: Promise<string[]>;
  /** Resolves when the wallet has ended the connection */
  ended: Promise<void>;
  isConnected(): boolean;
  /** The currently approved addresses */
  accounts(): string[];
  request(method: string, params: unknown[]): Promise<unknown>;
  /** Sends another proposal over the same pairing. Version 2 only */
  proposeAgain(): Promise<void>;
  /** Sends any message over its session or, before it is connected, over its pairing. A text is not encrypted. Version 2 only */
  send(message: object | string): Promise<void>;
  /** Answers its own ping and proposal, as if the wallet had approved it. Only with `hasWalletsKey` */
  answerItself(address: string): Promise<void>;
  disconnect(): Promise<void>;
  /** Closes the connection without telling the wallet, and stops the library's timers */
  close(): Promise<void>;
}

export interface DAppOptions {
  metadata?: object;
  /** Version 2 only. Requests are for the first network */
  networks?: NetworkKey[];
  /** Version 2 only. Proposes with the pairing's key as its own: the wallet has that, too */
  hasWalletsKey?: boolean;
}

export const walletConnectUrls = (devnet: string) => ({
  relay: `${devnet.replace(/^http/, 'ws')}/wc/relay`,
  bridge: `${devnet}/wc/bridge`,
  dApp: `${devnet}/wc/dapp`,
});

const describe = (devnet: string) => ({
  name: 'Tip Jar',
  description: 'Asks for small payments, to try a connection with',
  url: walletConnectUrls(devnet).dApp,
  icons: [],
});

const chainIdOf = (key: NetworkKey) =>
  `algorand:${Buffer.from(networks[key].genesisHash, 'base64').toString('base64url').slice(0, 32)}`;

/** Loads the libraries on demand: that takes a second, and most tests don't need them. */
export async function startDApp(version: 1 | 2, devnet: string, options: DAppOptions = {}) {
  const dApp = await (version === 1 ? startVersion1 : startVersion2)(devnet, options);
  dApp.approval.catch(() => {}); // avoids an unhandled rejection
  return dApp;
}

async function startVersion2(devnet: string, options: DAppOptions): Promise<DApp> {
  process.env.DISABLE_GLOBAL_CORE = 'true'; // otherwise all clients in a process share one core
  const { Core } = await import('@walletconnect/core');
  const { SignClient } = await import('@walletconnect/sign-client');
  const core = new Core({
    projectId: 'devnet',
    relayUrl: walletConnectUrls(devnet).relay,
    logger: 'silent',
    telemetryEnabled: false,
    storage: storageInMemory(),
  });
  core.eventClient.init = async () => {}; // would send usage data
  const metadata = { ...describe(devnet), ...options.metadata };
  const client = await SignClient.init({ core, metadata, logger: 'silent' });
  const chains = (options.networks ?? ['zun', 'algorand']).map(chainIdOf);
  const optionalNamespaces = {
    algorand: { chains, methods: ['algo_signTxn', 'algo_signData'], events: [] },
  };
  const walletKey = await core.crypto.generateKeyPair();
  if (options.hasWalletsKey)
    core.crypto.generateKeyPair = async () => core.pairing.pairings.keys[0]!;
  const { uri, approval } = await client.connect({ optionalNamespaces });
  const pairingTopic = /^wc:(\w+)@/.exec(uri!)![1]!;
  const session = () => client.session.getAll()[0]!;
  const accounts = () => [
    ...new Set(session().namespaces.algorand!.accounts.map((id) => id.split(':')[2]!)),
  ];
  const send = async (topic: string, message: object | string) =>
    core.relayer.publish(
      topic,
      typeof message === 'string'
        ? message
        : await core.crypto.encode(topic, { jsonrpc: '2.0', ...message } as never),
    );
  // The library's ids are the millisecond and three random digits, and a wallet sees only one of two requests with the same
  let idIsTaken: Promise<unknown> = Promise.resolve();
  return {
    link: uri!,
    approval: approval().then(accounts),
    ended: new Promise((resolve) => client.on('session_delete', () => resolve())),
    isConnected: () => client.session.length > 0,
    accounts,
    request(method, params) {
      const { topic } = session();
      const response = idIsTaken.then(() =>
        client.request({ topic, chainId: chains[0]!, request: { method, params } }),
      );
      const isSent = () => new Promise((resolve) => client.once('session_request_sent', resolve));
      idIsTaken = idIsTaken
        .then(() => Promise.race([isSent(), response.catch(() => {})]))
        .then(() => wait(2));
      return response;
    },
    async proposeAgain() {
      // The library would otherwise refuse, because the wallet has ended the pairing
      Object.assign(core.pairing, { deletePairing: async () => {} });
      await core.pairing.activate({ topic: pairingTopic });
      const again = await client.connect({ pairingTopic, optionalNamespaces });
      again.approval().catch(() => {});
    },
    send: (message) => send(session()?.topic ?? pairingTopic, message),
    async answerItself(address) {
      const { id, relays, expiryTimestamp: expiry } = client.proposal.getAll()[0]!;
      await send(pairingTopic, { id: id + 2, method: 'wc_sessionPing', params: {} });
      await send(pairingTopic, { id: id + 2, result: true });
      const [relay] = relays;
      const sessionTopic = await core.crypto.generateSharedKey(pairingTopic, walletKey);
      await send(pairingTopic, { id, result: { relay, responderPublicKey: walletKey } });
      const controller = { publicKey: walletKey, metadata };
      const accounts = chains.map((chain) => `${chain}:${address}`);
      const namespaces = { algorand: { accounts, methods: ['algo_signTxn'], events: [] } };
      const params = { relay, controller, namespaces, expiry };
      await send(sessionTopic, { id: id + 1, method: 'wc_sessionSettle', params });
    },
    disconnect: () =>
      client.disconnect({ topic: session().topic, reason: { code: 6000, message: 'Goodbye' } }),
    async close() {
      core.heartbeat.stop();
      await core.relayer.transportClose();
    },
  };
}

async function startVersion1(devnet: string, options: DAppOptions): Promise<DApp> {
  const { default: exported } = await import('@walletconnect/client');
  // For this CommonJS module Node returns all exports, Jest only the default export
  const Client = (exported as { default?: typeof exported }).default ?? exported;
  const clientMeta = { ...describe(devnet), ...options.metadata };
  const client = new Client({ bridge: walletConnectUrls(devnet).bridge, clientMeta });
  const ended = new Promise<void>((resolve) => client.on('disconnect', () => resolve()));
  const approval = new Promise<string[]>((resolve, reject) => {
    client.on('connect', () => resolve(client.accounts));
    client.on('disconnect', (_, { params }) => reject(new Error(params[0].message)));
  });
  await client.createSession({ chainId: 4160 });
  // The client's own ids are not unique: they consist of the millisecond and three random digits. The response to a
  // request with the proposal's id would end the connection
  let id = client.handshakeId;
  return {
    link: client.uri,
    approval,
    ended,
    isConnected: () => client.connected,
    accounts: () => client.accounts,
    request: (method, params) => client.sendCustomRequest({ id: ++id, method, params }),
    proposeAgain: () => Promise.reject(new Error('Version 1 has one proposal for each link')),
    send: () => Promise.reject(new Error('Version 1 has no pairing')),
    answerItself: () => Promise.reject(new Error('Version 1 has no keys of the wallet')),
    disconnect: () => client.killSession(),
    close: async () => client.transportClose(),
  };
}

function storageInMemory() {
  const items = new Map<string, unknown>();
  return {
    getKeys: async () => [...items.keys()],
    getEntries: async <T>() => [...items] as [string, T][],
    getItem: async <T>(key: string) => items.get(key) as T,
    setItem: async (key: string, value: unknown) => void items.set(key, value),
    removeItem: async (key: string) => void items.delete(key),
  };
}
