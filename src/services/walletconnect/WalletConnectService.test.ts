import { secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import { person } from '~/devnet/people';
import { type DApp, type DAppOptions, startDApp } from '~/devnet/walletconnect/dApps';
import { losableConnections } from '~/tests/support/losableConnections';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import type { AccountRecord } from '@/services/model/types';
import type { NetworkId } from '@/services/network/networks';
import * as timeLimits from '@/utils/async/withTimeLimit';
import { connectionKeys } from './connectionKeys';
import type { Proposal, WalletConnectEvents } from './types';
import type { WalletConnectService } from './WalletConnectService';

const { running, injectFault } = networkOnDevnet();
const [ann, ben] = [person('ann').address, person('ben').address];
const entries = [[{ txn: 'AAAA' }]];
const signable = (
  address: string,
  networks: NetworkId[] = ['zun-mainnet', 'algorand-mainnet'],
) => ({ account: { address } as AccountRecord, networks });

let service: WalletConnectService;
let dApps: DApp[] = [];
/** Between the wallet and the relay or bridge. */
let network: Awaited<ReturnType<typeof losableConnections>>;

beforeAll(async () => {
  network = await losableConnections(running.devnet.url);
  const { walletConnect } = await import('@/platform/environment');
  walletConnect.relay = walletConnect.relay.replace(
    /^ws:..[^/]+/,
    network.url.replace('http', 'ws'),
  );
});
afterAll(() => network.close());

async function startService() {
  const { WalletConnectService } = await import('./WalletConnectService');
  service = new WalletConnectService();
  service.initialize();
  await service.openRequests();
}

/** As if the app was closed and opened again. */
async function restart() {
  await service['connections']!.stop();
  await startService();
}

beforeEach(startService);
afterEach(async () => {
  await service.endAllSessions();
  await Promise.all(dApps.map((dApp) => dApp.close()));
  dApps = [];
  await (await import('@/services/reset/resetWallet')).deleteAppData();
});

const nextEvent = <Name extends keyof WalletConnectEvents>(event: Name) =>
  new Promise<WalletConnectEvents[Name]>((resolve) => service.events.on(event, resolve));

async function until(isDone: () => unknown) {
  while (!(await isDone())) await new Promise((resolve) => setTimeout(resolve, 10));
}

/** Opens the dApp's link once for each of the given beginnings. */
async function propose(version: 1 | 2, options?: DAppOptions, beginnings = ['wc:']) {
  const dApp = await startDApp(version, running.devnet.url, options);
  dApps.push(dApp);
  const proposed: Promise<Proposal> = nextEvent(
    version === 1 ? 'v1_session_request' : 'session_proposal',
  );
  const [devnet, forwarded] = [running.devnet.url, network.url].map(encodeURIComponent);
  const link = dApp.link.replace(devnet!, forwarded!);
  for (const beginning of beginnings) await service.pair(link.replace('wc:', beginning));
  return { dApp, proposal: await proposed };
}

async function connect(version: 1 | 2, addresses = [ann], options?: DAppOptions) {
  const { dApp, proposal } = await propose(version, options);
  await service.approveSession(
    proposal,
    addresses.map((address) => signable(address)),
  );
  expect(await dApp.approval).toEqual(addresses);
  return dApp;
}

/** Sends a request. Returns it as the wallet has received it, with the promise of the dApp's response. */
async function sendRequest(dApp: DApp) {
  const response = dApp.request('algo_signTxn', entries).catch((error) => error.message);
  await until(() => service.currentRequest);
  return { request: service.currentRequest!, response };
}

const keepOnlyAccounts = (...addresses: string[]) =>
  service.removeDeletedAccounts(async () => addresses.map((address) => ({ address })));

async function readAppStorage() {
  return JSON.stringify(await generalStorage.multiGet(await generalStorage.getAllKeys()));
}

describe.each([1, 2] as const)('version %d', (version) => {
  test('a dApp connects, gets signatures and a rejection, and is notified when the wallet disconnects', async () => {
    const dApp = await connect(version);
    const first = await sendRequest(dApp);
    await service.requests.approve(first.request, ['c2lnbmVk', null]);
    expect(await first.response).toEqual(['c2lnbmVk', null]);
    const second = await sendRequest(dApp);
    await service.requests.reject(second.request);
    expect(await second.response).toBe('User rejected the request');

    await service.disconnectSession(service.getActiveSessions()[0]!);
    await dApp.ended;
    expect(service.getActiveSessions()).toEqual([]);
  });

  test('a rejected dApp is notified, and there is no session', async () => {
    const { dApp, proposal } = await propose(version);
    await service.rejectSession(proposal);
    await expect(dApp.approval).rejects.toMatchObject({
      message: expect.stringMatching(/rejected/),
    });
    await expect(service.approveSession(proposal, [signable(ann)])).rejects.toThrow(
      'No pending session',
    );
    expect(service.getActiveSessions()).toEqual([]);
  });

  test.each([[['wc:', 'wc:']], [['wc://']], [['wc://', 'wc:']]])(
    'a link that is opened as %j, as apps on Android write it with slashes, connects the dApp',
    async (beginnings) => {
      const { dApp, proposal } = await propose(version, undefined, beginnings);
      await service.approveSession(proposal, [signable(ann)]);
      expect(await dApp.approval).toEqual([ann]);
    },
  );

  test('the link of a connected dApp says so, even if it has expired', async () => {
    const { link } = await connect(version);
    const reported = nextEvent('connected_already');
    await service.pair(link.replace(/(?<=expiryTimestamp=)\d+/, '1'));
    await reported;
    expect(service.getActiveSessions()).toHaveLength(1);
  });

  test.each([1, 2] as const)(
    'who opens the link of a version %d dApp before the first one has answered gets its proposal',
    async (second) => {
      const names: string[] = [];
      service.events.on('session_proposal', ({ proposer }) => names.push(proposer.metadata.name));
      service.events.on('v1_session_request', ({ peerMeta }) => names.push(peerMeta.name));
      dApps = [
        await startDApp(version, running.devnet.url, { metadata: { name: 'First' } }),
        await startDApp(second, running.devnet.url, { metadata: { name: 'Second' } }),
      ];
      for (const { link } of dApps) void service.pair(link);
      await until(() => names.includes('“Second”'));
      await service.pair(dApps[0]!.link);
      await until(() => names.length > 1);
      // If its link is opened again while it arrives, the library may report it twice. Then its screen replaces itself
      expect([...new Set(names)]).toEqual(['“Second”', '“First”']);
    },
  );

  test('when a dApp disconnects, its session and its open request are removed', async () => {
    const dApp = await connect(version);
    const { request } = await sendRequest(dApp);
    await dApp.disconnect();
    await until(() => !service.currentRequest);
    expect(service.getActiveSessions()).toEqual([]);
    await expect(service.requests.approve(request, ['c2lnbmVk'])).rejects.toThrow('no longer');
  });

  test('a deleted account is removed from the session, which ends with the last one', async () => {
    const dApp = await connect(version, [ann, ben]);
    await keepOnlyAccounts(ben);
    await until(() => dApp.accounts().length === 1);
    expect(dApp.accounts()).toEqual([ben]);
    expect(service.getActiveSessions()[0]!.accounts.join()).not.toContain(ann);
    await keepOnlyAccounts();
    await dApp.ended;
  });

  test('the session ends if all accounts are deleted at the same time, as in a restore', async () => {
    const dApp = await connect(version, [ann, ben]);
    await Promise.all([keepOnlyAccounts(), keepOnlyAccounts()]);
    expect(service.getActiveSessions()).toEqual([]);
    await dApp.ended;
  });

  test('keys are only in the secure storage; a reset deletes them and notifies the dApp, and the next dApp can connect', async () => {
    const dApp = await connect(version);
    const names = await connectionKeys.names();
    const secrets = await Promise.all(names.map((name) => secureStorage.getItem(name)));
    const keys = secrets.map((secret) => /([0-9a-f]{64})("\])?$/.exec(secret!)![1]!);
    expect(keys).toContain(/key=(\w+)/i.exec(dApp.link)![1]);
    const stored = await readAppStorage();
    expect(stored).toContain('Tip Jar');
    for (const key of keys) expect(stored).not.toContain(key);

    await service.endAllSessions();
    await (await import('@/services/reset/resetWallet')).deleteAppData();
    await dApp.ended;
    for (const name of names) expect(await secureStorage.getItem(name)).toBeNull();
    expect(await readAppStorage()).toBe('[]');

    const { request } = await sendRequest(await connect(version, [ben]));
    expect(await service.requests.reject(request)).toBe(true);
  });

  test('returning to the app replaces only a connection that was lost unnoticed, and all requests and signatures arrive', async () => {
    const { withTimeLimit } = jest.requireActual<typeof timeLimits>('@/utils/async/withTimeLimit');
    const limits = jest
      .spyOn(timeLimits, 'withTimeLimit') // as on a network that answers after three seconds
      .mockImplementation((work, ms) => (ms > 3_000 ? work : Promise.resolve(undefined)));
    const dApp = await connect(version);
    const count = network.countOpened();
    service.reconnect();
    const first = await sendRequest(dApp);
    await service.requests.approve(first.request, ['Zmlyc3Q=']);
    expect(await first.response).toEqual(['Zmlyc3Q=']);
    expect(network.countOpened()).toBe(count);

    limits.mockImplementation((work, ms) => withTimeLimit(work, ms / 10));
    const second = await sendRequest(dApp);
    await network.loseAll();
    const approved = service.requests.approve(second.request, ['c2Vjb25k']);
    const third = dApp.request('algo_signTxn', entries);
    await approved;
    service.reconnect();
    await until(() => service.currentRequest);
    await network.loseAll();
    service.reconnect();
    await service.requests.approve(service.currentRequest!, ['dGhpcmQ=']);
    expect(await Promise.all([second.response, third])).toEqual([['c2Vjb25k'], ['dGhpcmQ=']]);
  });

  test('a name and icons of invalid types are ignored', async () => {
    await connect(version, [ann], { metadata: { name: { a: 1 }, icons: [7, 'file:///secret'] } });
    expect(service.getActiveSessions()).toMatchObject([
      { peerMetadata: { name: 'Unknown dApp', icons: [] } },
    ]);
  });
});

describe('while the relay or bridge can not be reached or is slow', () => {
  const removeFaults = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
  beforeEach(() => {
    const { withTimeLimit } = jest.requireActual<typeof timeLimits>('@/utils/async/withTimeLimit');
    jest
      .spyOn(timeLimits, 'withTimeLimit')
      .mockImplementation((work, ms) => withTimeLimit(work, ms / 10));
  });

  test.each([1, 2] as const)(
    'signatures for a dApp of version %d arrive later',
    async (version) => {
      const dApp = await connect(version);
      const { request, response } = await sendRequest(dApp);
      await injectFault({ path: '/wc/*', kind: 'dropped' });
      expect(await service.requests.approve(request, ['c2lnbmVk'])).toBe('onItsWay');
      expect(await service.requests.reject(request)).toBe(false);
      expect(service.currentRequest).toBeUndefined();
      await removeFaults();
      expect(await response).toEqual(['c2lnbmVk']);
    },
    90_000, // the library waits some time for a lost response
  );

  test.each([1, 2] as const)(
    'a signature and a rejection reach dApps of version %d although the connection was lost unnoticed',
    async (version) => {
      const dApp = await connect(version);
      const first = await sendRequest(dApp);
      const second = dApp.request('algo_signTxn', entries).catch((error) => error.message);
      await until(() => service.requests.unansweredCount === 2);
      await network.loseAll();
      const lostAt = performance.now();
      await service.requests.approve(first.request, ['c2lnbmVk']);
      await service.requests.reject(service.currentRequest!);
      expect(await Promise.all([first.response, second])).toEqual([
        ['c2lnbmVk'],
        'User rejected the request',
      ]);
      expect(performance.now() - lostAt).toBeLessThan(15_000); // then the library would send them again
    },
    90_000,
  );

  test('a rejection that the relay has not confirmed is sent again, also if the app was killed', async () => {
    const dApp = await connect(2);
    const { request, response } = await sendRequest(dApp);
    const { relayer } = service['connections']!.v2['client']!.core;
    // After a minute the library gives up, and says so only if it was asked to
    jest.spyOn(relayer, 'publish').mockImplementation(async (_topic, _message, options) => {
      if (options?.internal?.throwOnFailedPublish) throw new Error('Failed to publish');
    });
    expect(await service.requests.reject(request)).toBe(false);
    const stored = await generalStorage.multiGet(await generalStorage.getAllKeys());
    await service['connections']!.stop();
    for (const [name, text] of stored) await generalStorage.setItem(name, text!);
    await startService();
    expect(await response).toBe('User rejected the request');
  });

  test('no request stays open if the wallet hears of the end of its session first, as bridges deliver the newest message first', async () => {
    const dApp = await connect(1);
    await sendRequest(dApp);
    await network.loseAll();
    void dApp.request('algo_signTxn', entries).catch(() => {});
    await dApp.disconnect();
    service.reconnect();
    await until(() => service.getActiveSessions().length === 0);
    await connect(1, [ben]); // then everything that was sent before has arrived
    expect(service.requests.unansweredCount).toBe(0);
  });

  test('a slow connection is checked once for each message, not without end', async () => {
    const dApp = await connect(2);
    const { request } = await sendRequest(dApp);
    const check = jest.spyOn(service['connections']!.v2, 'reconnect');
    await injectFault({ path: '/wc/relay', method: 'MESSAGE', kind: 'slow', ms: 600 });
    await service.requests.approve(request, ['c2lnbmVk']);
    for (const count of [1, 2, 3]) {
      void dApp.request('algo_signTxn', entries).catch(() => {});
      await until(() => service.requests.unansweredCount === count);
    }
    expect(check).toHaveBeenCalledTimes(1);
  });

  test('requests arrive although a lost connection still delivers one that had waited in the phone', async () => {
    const dApp = await connect(2);
    const held = network.holdNextMessage();
    void dApp.request('algo_signTxn', entries).catch(() => {});
    const deliver = await held;
    await network.loseAll();
    void dApp.request('algo_signTxn', entries).catch(() => {});
    service.reconnect();
    deliver();
    await until(() => service.requests.unansweredCount === 2);
  });

  test('requests arrive although the connection broke while another dApp disconnected', async () => {
    const dApp = await connect(2);
    const other = await connect(2, [ben]);
    const held = network.holdNextMessage();
    void other.disconnect();
    const deliver = await held;
    network.breakWithNextMessage();
    const count = network.countOpened();
    deliver();
    await until(() => network.countOpened() > count);
    void dApp.request('algo_signTxn', entries).catch(() => {});
    await until(() => service.requests.unansweredCount === 1);
  });

  test('requests arrive although the relay has not confirmed the answer to a ping of another dApp', async () => {
    const dApp = await connect(2);
    const other = await connect(2, [ben]);
    const { relayer } = service['connections']!.v2['client']!.core;
    jest.spyOn(relayer, 'publish').mockReturnValueOnce(new Promise(() => {}));
    await other.send({ id: 1, method: 'wc_sessionPing', params: {} });
    void dApp.request('algo_signTxn', entries).catch(() => {});
    await until(() => service.currentRequest);
  });

  test('a dApp that disconnects while the phone goes offline is no longer listed', async () => {
    const dApp = await connect(2);
    const { relayer } = service['connections']!.v2['client']!.core;
    jest.spyOn(relayer, 'confirmOnlineStateOrThrow').mockRejectedValue(new Error('Offline'));
    await dApp.disconnect();
    await until(() => service.getActiveSessions().length === 0);
  });

  test('requests arrive once the owner returns from correcting the clock, for which the relay had refused the connection', async () => {
    const dApp = await connect(2);
    const { relayer } = service['connections']!.v2['client']!.core;
    (relayer.provider as never as { onClose(event: object): void }).onClose({ code: 3000 });
    await until(() => !relayer.connected);
    void dApp.request('algo_signTxn', entries).catch(() => {});
    service.reconnect();
    await until(() => service.currentRequest);
  });

  test('a request arrives although the connection was lost again while it was being made', async () => {
    const dApp = await connect(2);
    const first = await sendRequest(dApp);
    await service.requests.approve(first.request, ['Zmlyc3Q=']);
    await network.loseAll();
    network.loseNext();
    const lostAt = performance.now();
    service.reconnect();
    const second = await sendRequest(dApp);
    expect(performance.now() - lostAt).toBeLessThan(15_000); // the library would wait for a minute
    await service.requests.approve(second.request, ['c2Vjb25k']);
    expect(await second.response).toEqual(['c2Vjb25k']);
  });

  test.each([
    [1, 'dropped'],
    [2, 'responseLost'], // the relay delivers the approval, but its response is lost
  ] as const)(
    'an approved session of version %d is listed, is delivered later, and can be ended',
    async (version, kind) => {
      const { dApp, proposal } = await propose(version);
      await injectFault({ path: '/wc/*', kind });
      expect(await service.approveSession(proposal, [signable(ann)])).toBe(false);
      await expect(service.rejectSession(proposal)).rejects.toThrow('No pending session request');
      expect(service.getActiveSessions()).toHaveLength(1);
      await removeFaults();
      expect(await dApp.approval).toEqual([ann]);
      await service.disconnectSession(service.getActiveSessions()[0]!);
      await dApp.ended;
    },
    90_000,
  );

  test('an approval fails if the relay can not be reached', async () => {
    const { dApp, proposal } = await propose(2);
    await injectFault({ path: '/wc/relay', kind: 'dropped' });
    await expect(service.pair(dApp.link)).rejects.toThrow('could not be reached'); // closes the connection
    await expect(service.approveSession(proposal, [signable(ann)])).rejects.toThrow(
      'could not be reached',
    );
    expect(service.getActiveSessions()).toEqual([]);
  });
});

test('a pairing can have one open proposal, and no more after a rejection or the end of its session', async () => {
  const { dApp, proposal } = await propose(2);
  const proposals: unknown[] = [];
  service.events.on('session_proposal', ({ id }) => proposals.push(id));
  /** Connects another dApp: then everything that was sent before has arrived. */
  const receiveAll = async () => connect(2, [ben]);

  await dApp.proposeAgain();
  await dApp.proposeAgain();
  await receiveAll();
  expect(proposals).toHaveLength(1); // that of the other dApp
  await service.rejectSession(proposal);
  await dApp.proposeAgain();
  await receiveAll();
  expect(proposals).toHaveLength(2);

  const proposed = nextEvent('session_proposal');
  const third = await connect(2);
  await proposed;
  await third.proposeAgain();
  await until(() => proposals.length === 4); // a connected dApp may send another proposal
  await service.disconnectSession(
    service.getActiveSessions().find(({ accounts }) => accounts[0]!.endsWith(ann))!,
  );
  await third.proposeAgain();
  await receiveAll();
  expect(proposals).toHaveLength(5);
});

test('a dApp that answers its own messages in the name of the wallet neither connects itself nor ends the app', async () => {
  const { dApp } = await propose(2, { hasWalletsKey: true });
  await dApp.answerItself(ann);
  await connect(2, [ben]); // then everything that was sent before has arrived
  expect(service.getActiveSessions()).toMatchObject([
    { accounts: [expect.stringContaining(ben), expect.stringContaining(ben)] },
  ]);
  await new Promise((resolve) => setTimeout(resolve, 500)); // the library's timer for the ping, which threw an error, ends before
});

test('a dApp whose expiry is no number neither ends the app nor keeps WalletConnect from starting again', async () => {
  const timers = jest.spyOn(globalThis, 'setInterval');
  const { dApp } = await propose(2);
  const expiryTimestamp = { toString: 0 };
  const params = { requester: { metadata: {} }, proposer: { publicKey: 'key' }, expiryTimestamp };
  await dApp.send({ id: 1, method: 'wc_sessionAuthenticate', params });
  await dApp.send({ id: 2, method: 'wc_sessionPropose', params });
  await connect(2, [ben]); // then everything that was sent before has arrived
  for (const [run] of timers.mock.calls) run();
  await restart();
  expect(service.getActiveSessions()).toHaveLength(1);
});

test('a dApp whose link has ended can not be approved any more, with a clear error', async () => {
  const { dApp, proposal } = await propose(2);
  await dApp.send({ id: 1, method: 'wc_pairingDelete', params: {} });
  await connect(2, [ben]); // then everything that was sent before has arrived
  await expect(service.approveSession(proposal, [signable(ann)])).rejects.toThrow(
    'It may have expired',
  );
});

test('a dApp keeps the name with which it was approved', async () => {
  const { dApp, proposal } = await propose(2);
  const { id, proposer } = proposal as WalletConnectEvents['session_proposal'];
  const params = { proposer: { ...proposer, metadata: { name: 'Another dApp' } } };
  await dApp.send({ id, method: 'wc_sessionPropose', params });
  await connect(2, [ben]); // then everything that was sent before has arrived
  await service.approveSession(proposal, [signable(ann)]);
  const names = service.getActiveSessions().map(({ peerMetadata }) => peerMetadata.name);
  expect(names).toEqual(['“Tip Jar”', '“Tip Jar”']);
});

test('a dApp can propose only in the name of its pairing, and fill neither the screen nor the storage', async () => {
  const [dApp, { dApp: other }] = [await connect(2), await propose(2)];
  await restart(); // since then no link was opened
  const proposals: unknown[] = [];
  service.events.on('session_proposal', (proposal) => proposals.push(proposal));
  const keys = await connectionKeys.names();
  const params = { proposer: { publicKey: 'key', metadata: {} } };
  const naming = { ...params, pairingTopic: 'another' };
  await dApp.send({ id: 1, method: 'wc_sessionPropose', params });
  await other.send({ id: 2, method: 'wc_sessionPropose', params: naming });
  await other.send({ id: 3, method: 'wc_sessionAuthenticate', params: { requester: {} } });
  const { request } = await sendRequest(dApp); // then everything that was sent before has arrived
  expect(proposals).toEqual([]);
  expect(await connectionKeys.names()).toEqual(keys);

  const unanswerable = { ...request.params, more: 'x'.repeat(50_000) };
  await dApp.send({ id: 'text', method: 'wc_sessionRequest', params: unanswerable });
  await dApp.send(`Ag${'A'.repeat(50_000)}`); // of type 2: not encrypted
  await connect(2, [ben]); // likewise
  expect(service.requests.unansweredCount).toBe(1);
  expect((await readAppStorage()).length).toBeLessThan(50_000);
});

test('a dApp whose link was followed by another one can not fill the storage', async () => {
  const { dApp, proposal } = await propose(2);
  await connect(2, [ben]);
  const params = { ...proposal, id: undefined, more: 'x'.repeat(50_000) };
  for (const id of [1, 2]) await dApp.send({ id, method: 'wc_sessionPropose', params });
  await connect(2, [ben]); // then everything that was sent before has arrived
  expect((await readAppStorage()).length).toBeLessThan(50_000);
});

test('an answered request is not shown again if the app was killed before the library had removed it', async () => {
  const { request } = await sendRequest(await connect(2));
  const write = generalStorage.setItem.bind(generalStorage);
  jest
    .spyOn(generalStorage, 'setItem')
    .mockImplementation(async (name, text) =>
      name.endsWith('//request') ? undefined : write(name, text),
    );
  await service.requests.approve(request, ['c2lnbmVk']);
  await restart();
  expect(service.currentRequest).toBeUndefined();
});

test('a long row of digits neither blocks the phone nor gets a request lost', async () => {
  const dApp = await connect(2);
  await dApp.send('1'.repeat(300_000));
  const withMessage = [[{ txn: 'AAAA', message: 'For order 12345678901234567890, thank you' }]];
  void dApp.request('algo_signTxn', withMessage).catch(() => {});
  await until(() => service.currentRequest);
  expect(service.currentRequest!.params.request.params).toEqual(withMessage);
});

test('a dApp that has disconnected can connect again over its pairing, even after another link was opened', async () => {
  const dApp = await connect(2);
  await dApp.disconnect();
  await until(() => service.getActiveSessions().length === 0);
  await connect(1, [ben]);
  const proposed = nextEvent('session_proposal');
  await dApp.proposeAgain();
  await service.approveSession(await proposed, [signable(ben)]);
  await until(() => dApp.isConnected());
  const { request, response } = await sendRequest(dApp);
  await service.requests.approve(request, ['c2lnbmVk']);
  expect(await response).toEqual(['c2lnbmVk']);
});

test('the link of a version 2 dApp that has disconnected is refused', async () => {
  const dApp = await connect(2);
  await dApp.disconnect();
  await until(() => service.getActiveSessions().length === 0);
  await expect(service.pair(dApp.link)).rejects.toThrow('Make a new one in the dApp');
});

test('a session has the requested chains, each with all selected accounts', async () => {
  await connect(2, [ann, ben], { networks: ['algorand'] });
  const chain = 'algorand:wGHE2Pwdvd7S12BL5FaOP20EGYesN73k';
  expect(service.getActiveSessions()[0]!.accounts).toEqual([`${chain}:${ann}`, `${chain}:${ben}`]);
});

test('a dApp hears of an account only on the chains where the wallet can sign for it', async () => {
  const { ZUN_CHAIN_DATA: zun, ALGORAND_MAINNET_CHAIN_DATA: algorand } = await import('./config');
  const onlyOnZun = signable(ann, ['zun-mainnet']);
  const onAlgorand = await propose(2, { networks: ['algorand'] });
  await expect(service.approveSession(onAlgorand.proposal, [onlyOnZun])).rejects.toThrow(
    'The dApp asks for an account on Algorand Mainnet',
  );
  const { proposal } = await propose(2);
  await service.approveSession(proposal, [onlyOnZun, signable(ben)]);
  const { accounts } = service.getActiveSessions()[0]!;
  expect(accounts).toEqual([
    `${zun.chainId}:${ann}`,
    `${zun.chainId}:${ben}`,
    `${algorand.chainId}:${ben}`,
  ]);
});

const chainIds = (length: number) => Array.from({ length }, (_, i) => `algorand:${i}`);
const withOwnMethods = (id: string) => [id, { methods: chainIds(100).map((name) => id + name) }];

test.each([
  ['thousands of networks', 1, { algorand: { chains: chainIds(20_000) } }],
  ['hundreds of networks for many accounts', 20, { algorand: { chains: chainIds(200) } }],
  ['methods of hundreds of networks', 1, Object.fromEntries(chainIds(200).map(withOwnMethods))],
])('a dApp that asks for %s does not block the phone', async (_, count, optionalNamespaces) => {
  const { proposal } = await propose(2);
  const accounts = chainIds(count).map((address) => signable(address));
  await expect(
    service.approveSession({ ...proposal, optionalNamespaces } as Proposal, accounts),
  ).rejects.toThrow('too many networks');
});

test('the relay does not learn what a dApp asks for, nor which transactions are signed', async () => {
  const { request, response } = await sendRequest(await connect(2));
  const send = jest.spyOn(service['connections']!.v2['client']!.core.relayer, 'request');
  await service.requests.approve(request, ['c2lnbmVk']);
  expect(await response).toEqual(['c2lnbmVk']);
  expect(JSON.stringify(send.mock.calls)).not.toMatch(/algo_signTxn|txHashes/);
});

test('a second version 1 dApp replaces the first one only after its approval, and never gets answers for the first one', async () => {
  const first = await connect(1);
  const { request } = await sendRequest(first);
  const refused = await propose(1);
  const second = await propose(1);
  await expect(service.approveSession(refused.proposal, [signable(ben)])).rejects.toThrow(
    'No pending session request',
  );
  expect(service.currentRequest).toBe(request);

  await service.approveSession(second.proposal, [signable(ben)]);
  await expect(service.requests.approve(request, ['c2lnbmVk'])).rejects.toThrow();
  await first.ended;
  expect(service.getActiveSessions()).toMatchObject([{ accounts: [`algorand:4160:${ben}`] }]);
  expect(await connectionKeys.names()).toHaveLength(1);
});

test('a version 1 dApp that has lost the approval is connected once its link is opened again', async () => {
  const unstable = await losableConnections(running.devnet.url);
  const dApp = await startDApp(1, unstable.url);
  dApps.push(dApp);
  const [unstableUrl, url] = [unstable.url, network.url].map(encodeURIComponent);
  const link = dApp.link.replace(unstableUrl!, url!);
  const proposed = nextEvent('v1_session_request');
  await service.pair(link);
  const proposal = await proposed;
  unstable.breakWithNextMessage();
  await service.approveSession(proposal, [signable(ann)]);
  await service.pair(link);
  expect(await dApp.approval).toEqual([ann]);
  const { request, response } = await sendRequest(dApp);
  await service.requests.approve(request, ['c2lnbmVk']);
  expect(await response).toEqual(['c2lnbmVk']);
  unstable.close();
});

test('no session ends if the wallet can not be read', async () => {
  await connect(1);
  const unreadable = () => Promise.reject(new Error('Could not read the wallet'));
  await expect(service.removeDeletedAccounts(unreadable)).rejects.toThrow('Could not read');
  expect(service.getActiveSessions()).toHaveLength(1);
});

test('without version 2 sessions the library is not started', async () => {
  await connect(1);
  await service.whenLoaded();
  expect(await readAppStorage()).not.toContain('wc@2');
});

const key = 'ab'.repeat(32);

test.each([
  ['wc:topic@3?x=y', 'Unable to detect WalletConnect version from URI'],
  [`wc:topic@1?bridge=file%3A%2F%2Fx&key=${key}`, 'Invalid WalletConnect v1 URI format'],
  [`wc:../x@1?bridge=https%3A%2F%2Fb&key=${key}`, 'Invalid WalletConnect v1 URI format'],
  [`wc:topic@1?bridge=https%3A%2F%2Fb%25&key=${key}`, 'Invalid WalletConnect v1 URI format'],
  ['wc:topic@1?bridge=https%3A%2F%2Fb&key=12', 'Invalid WalletConnect v1 URI format'],
  [`wc:topic?bridge=https%3A%2F%2Fb&key=${key}`, 'Invalid WalletConnect v1 URI format'],
  [`wc:@2?relay-protocol=irn&symKey=${key}`, 'Invalid WalletConnect URI format - no topic found'],
  [`wc:topic@2?symKey=${key}`, 'Not a valid pairing URI - missing relay protocol'],
  [
    `wc:topic@2?relay-protocol=irn&symKey=${key}&expiryTimestamp=1`,
    /^Pairing failed: .*expired.*clock/,
  ],
])('%s is refused, with an error that does not contain its key', async (link, message) => {
  const failure = await service.pair(link).catch((error) => error);
  expect(failure.message).toMatch(message);
  expect(failure.message).not.toContain(key);
});

test.each(['wc:topic@1', 'wc://topic@1', 'wc:topic@2/wc?requestId=1&sessionTopic=t'])(
  'the link %s, which only opens the wallet for a request, causes no error',
  async (link) => expect(await service.pair(link)).toBeUndefined(),
);

test('pairing fails if the bridge can not be reached, unless another link was opened meanwhile', async () => {
  await injectFault({ path: '/wc/bridge', kind: 'dropped' });
  const bridge = encodeURIComponent(`${running.devnet.url}/wc/bridge`);
  const link = `wc:t@1?bridge=${bridge}&key=${key}`;
  const first = service.pair(link);
  await expect(service.pair(link.replace('wc:t', 'wc:u'))).rejects.toThrow('WebSocket error');
  expect(await first).toBeUndefined();
});
