import { secureStorage } from '@/platform/adapters';
import { appStorage } from '@/platform/storage/appStorage';
import { person } from '~/devnet/people';
import { type DApp, type DAppOptions, startDApp } from '~/devnet/walletconnect/dApps';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import * as timeLimits from '@/utils/async/withTimeLimit';
import { connectionKeys } from './connectionKeys';
import type { Proposal, WalletConnectEvents } from './types';
import type { WalletConnectService } from './WalletConnectService';

const { running, injectFault } = networkOnDevnet();
const [ann, ben] = [person('ann').address, person('ben').address];
const entries = [[{ txn: 'AAAA' }]];

let service: WalletConnectService;
let dApps: DApp[] = [];

async function startService() {
  const { WalletConnectService } = await import('./WalletConnectService');
  service = new WalletConnectService();
  service.initialize();
  await service.openRequests();
}

beforeEach(startService);
afterEach(async () => {
  await service.endAllSessions();
  await Promise.all(dApps.map((dApp) => dApp.close()));
  dApps = [];
  await (await import('@/services/reset/resetWallet')).deleteAppData();
});

const next = <Name extends keyof WalletConnectEvents>(event: Name) =>
  new Promise<WalletConnectEvents[Name]>((resolve) => service.events.on(event, resolve));

async function until(isDone: () => unknown) {
  while (!(await isDone())) await new Promise((resolve) => setTimeout(resolve, 10));
}

async function propose(version: 1 | 2, options?: DAppOptions) {
  const dApp = await startDApp(version, running.devnet.url, options);
  dApps.push(dApp);
  const proposed: Promise<Proposal> = next(
    version === 1 ? 'v1_session_request' : 'session_proposal',
  );
  await service.pair(dApp.link);
  return { dApp, proposal: await proposed };
}

async function connect(version: 1 | 2, addresses = [ann], options?: DAppOptions) {
  const { dApp, proposal } = await propose(version, options);
  await service.approveSession(proposal, addresses);
  expect(await dApp.approval).toEqual(addresses);
  return dApp;
}

/** Gives the request as the wallet holds it, and what the dApp will hear. */
async function ask(dApp: DApp) {
  const heard = dApp.request('algo_signTxn', entries).catch((error) => error.message);
  await until(() => service.currentRequest);
  return { request: service.currentRequest!, heard };
}

const keepOnly = (...addresses: string[]) =>
  service.withdrawGoneAccounts(async () => addresses.map((address) => ({ address })));

async function plainStore() {
  return JSON.stringify(await appStorage.multiGet(await appStorage.getAllKeys()));
}

describe.each([1, 2] as const)('version %d', (version) => {
  test('a dApp connects, gets an answer and a refusal, and hears when the wallet leaves', async () => {
    const dApp = await connect(version);
    const first = await ask(dApp);
    await service.requests.approve(first.request, ['c2lnbmVk', null]);
    expect(await first.heard).toEqual(['c2lnbmVk', null]);
    const second = await ask(dApp);
    await service.requests.reject(second.request);
    expect(await second.heard).toBe('User rejected the request');

    await service.disconnectSession(service.getActiveSessions()[0]!);
    await dApp.ended;
    expect(service.getActiveSessions()).toEqual([]);
  });

  test('a refused dApp is told, and nothing is listed', async () => {
    const { dApp, proposal } = await propose(version);
    await service.rejectSession(proposal);
    await expect(dApp.approval).rejects.toMatchObject({
      message: expect.stringMatching(/rejected/),
    });
    await expect(service.approveSession(proposal, [ann])).rejects.toThrow('No pending session');
    expect(service.getActiveSessions()).toEqual([]);
  });

  test('a dApp that leaves takes its session and its open request with it', async () => {
    const dApp = await connect(version);
    const { request } = await ask(dApp);
    await dApp.disconnect();
    await until(() => !service.currentRequest);
    expect(service.getActiveSessions()).toEqual([]);
    await expect(service.requests.approve(request, ['c2lnbmVk'])).rejects.toThrow('no longer');
  });

  test('a deleted account leaves the session, and the last one ends it', async () => {
    const dApp = await connect(version, [ann, ben]);
    await keepOnly(ben);
    await until(() => dApp.accounts().length === 1);
    expect(dApp.accounts()).toEqual([ben]);
    expect(service.getActiveSessions()[0]!.accounts.join()).not.toContain(ann);
    await keepOnly();
    await dApp.ended;
  });

  test('accounts that go at one stroke, as in a restore, end the session', async () => {
    const dApp = await connect(version, [ann, ben]);
    await Promise.all([keepOnly(), keepOnly()]);
    expect(service.getActiveSessions()).toEqual([]);
    await dApp.ended;
  });

  test('keys are in the secure store alone, and a reset leaves none, tells the dApp and lets the next connect', async () => {
    const dApp = await connect(version);
    const names = await connectionKeys.names();
    const secrets = await Promise.all(names.map((name) => secureStorage.getItem(name)));
    const keys = secrets.map((secret) => /([0-9a-f]{64})("\])?$/.exec(secret!)![1]!);
    expect(keys).toContain(/key=(\w+)/i.exec(dApp.link)![1]);
    const stored = await plainStore();
    expect(stored).toContain('Tip Jar');
    for (const key of keys) expect(stored).not.toContain(key);

    await service.endAllSessions();
    await (await import('@/services/reset/resetWallet')).deleteAppData();
    await dApp.ended;
    for (const name of names) expect(await secureStorage.getItem(name)).toBeNull();
    expect(await plainStore()).toBe('[]');

    const { request } = await ask(await connect(version, [ben]));
    expect(await service.requests.reject(request)).toBe(true);
  });

  test('a name and icons of any type are shown as texts', async () => {
    await connect(version, [ann], { metadata: { name: { a: 1 }, icons: [7, 'file:///secret'] } });
    expect(service.getActiveSessions()).toMatchObject([
      { peerMetadata: { name: 'Unknown dApp', icons: [] } },
    ]);
  });
});

describe('a relay or bridge that is away or slow at a bad moment', () => {
  const mend = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
  beforeEach(() => {
    const { withTimeLimit } = jest.requireActual<typeof timeLimits>('@/utils/async/withTimeLimit');
    jest
      .spyOn(timeLimits, 'withTimeLimit')
      .mockImplementation((work, ms) => withTimeLimit(work, ms / 10));
  });

  test.each([1, 2] as const)(
    'signatures reach a dApp of version %d when it is back',
    async (version) => {
      const dApp = await connect(version);
      const { request, heard } = await ask(dApp);
      await injectFault({ path: '/wc/*', kind: 'dropped' });
      expect(await service.requests.approve(request, ['c2lnbmVk'])).toBe(false);
      expect(await service.requests.reject(request)).toBe(false);
      expect(service.currentRequest).toBeUndefined();
      await mend();
      expect(await heard).toEqual(['c2lnbmVk']);
    },
    90_000, // the library waits for a lost answer for a while
  );

  test.each([
    [1, 'dropped'],
    [2, 'responseLost'], // it passes the approval on, and its own answer never comes
  ] as const)(
    'an approved connection of version %d is listed, can be ended, and arrives',
    async (version, kind) => {
      const { dApp, proposal } = await propose(version);
      await injectFault({ path: '/wc/*', kind });
      expect(await service.approveSession(proposal, [ann])).toBe(false);
      await expect(service.rejectSession(proposal)).rejects.toThrow('No pending session request');
      expect(service.getActiveSessions()).toHaveLength(1);
      await mend();
      expect(await dApp.approval).toEqual([ann]);
      await service.disconnectSession(service.getActiveSessions()[0]!);
      await dApp.ended;
    },
    90_000,
  );

  test('nothing is approved through a relay that can not be reached', async () => {
    const { dApp, proposal } = await propose(2);
    await injectFault({ path: '/wc/relay', kind: 'dropped' });
    await expect(service.pair(dApp.link)).rejects.toThrow('could not be reached'); // ends the line
    await expect(service.approveSession(proposal, [ann])).rejects.toThrow('could not be reached');
    expect(service.getActiveSessions()).toEqual([]);
  });
});

test('a pairing asks one thing at a time, and nothing more once it was refused or its session ended', async () => {
  const { dApp, proposal } = await propose(2);
  const names: unknown[] = [];
  service.events.on('session_proposal', ({ id }) => names.push(id));
  /** Whatever the pairing has sent by then has been heard. */
  const hearAll = async () => connect(2, [ben]);

  await dApp.proposeAgain();
  await dApp.proposeAgain();
  await hearAll();
  expect(names).toHaveLength(1); // the other dApp's
  await service.rejectSession(proposal);
  await dApp.proposeAgain();
  await hearAll();
  expect(names).toHaveLength(2);

  const asked = next('session_proposal');
  const third = await connect(2);
  await asked;
  await third.proposeAgain();
  await until(() => names.length === 4); // one that is connected may ask again
  await service.disconnectSession(
    service.getActiveSessions().find(({ accounts }) => accounts[0]!.endsWith(ann))!,
  );
  await third.proposeAgain();
  await hearAll();
  expect(names).toHaveLength(5);
});

test('a connection has the chains that were asked for, each with every chosen account', async () => {
  await connect(2, [ann, ben], { networks: ['algorand'] });
  const chain = 'algorand:wGHE2Pwdvd7S12BL5FaOP20EGYesN73k';
  expect(service.getActiveSessions()[0]!.accounts).toEqual([`${chain}:${ann}`, `${chain}:${ben}`]);
});

test('a second version 1 dApp replaces the first only once approved, and never gets its answers', async () => {
  const first = await connect(1);
  const { request } = await ask(first);
  const refused = await propose(1);
  const second = await propose(1);
  await expect(service.approveSession(refused.proposal, [ben])).rejects.toThrow(
    'No pending session request',
  );
  expect(service.currentRequest).toBe(request);

  await service.approveSession(second.proposal, [ben]);
  await expect(service.requests.approve(request, ['c2lnbmVk'])).rejects.toThrow();
  await first.ended;
  expect(service.getActiveSessions()).toMatchObject([{ accounts: [`algorand:4160:${ben}`] }]);
  expect(await connectionKeys.names()).toHaveLength(1);
});

test('a wallet that cannot be read ends no session', async () => {
  await connect(1);
  const unreadable = () => Promise.reject(new Error('Could not read the wallet'));
  await expect(service.withdrawGoneAccounts(unreadable)).rejects.toThrow('Could not read');
  expect(service.getActiveSessions()).toHaveLength(1);
});

test('the library is not started for a wallet without version 2 sessions', async () => {
  await connect(1);
  await service.whenLoaded();
  expect(await plainStore()).not.toContain('wc@2');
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
])('%s is refused without quoting its key', async (link, message) => {
  const failure = await service.pair(link).catch((error) => error);
  expect(failure.message).toMatch(message);
  expect(failure.message).not.toContain(key);
});

test('a link that only wakes the wallet is no failure', async () => {
  await expect(service.pair('wc:topic@2/wc?requestId=1&sessionTopic=t')).resolves.toBeUndefined();
});

test('a dead bridge ends in an error', async () => {
  await injectFault({ path: '/wc/bridge', kind: 'dropped' });
  const bridge = encodeURIComponent(`${running.devnet.url}/wc/bridge`);
  await expect(service.pair(`wc:t@1?bridge=${bridge}&key=${key}`)).rejects.toThrow(
    'WebSocket error',
  );
});
