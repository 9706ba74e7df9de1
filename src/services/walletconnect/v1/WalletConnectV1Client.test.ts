import { secureStorage } from '@/platform/adapters';
import { generalStorage } from '@/platform/storage/generalStorage';
import type { WalletConnectV1SessionRequest } from '@/services/walletconnect/types';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';
import { decryptMessage, encryptMessage } from './encryption';
import { WalletConnectV1Client } from './WalletConnectV1Client';

const { running } = networkOnDevnet();
const key = '5a'.repeat(32);
const sign = { method: 'algo_signTxn', params: [[{ txn: 'AAAA' }]] };

let stops: (() => void)[] = [];
let topics = 0;

afterEach(async () => {
  for (const stop of stops) stop();
  stops = [];
  await generalStorage.multiRemove(await generalStorage.getAllKeys());
});

function wallet() {
  const client = new WalletConnectV1Client();
  const calls: number[] = [];
  client.events.on('call_request', ({ id }) => calls.push(id));
  stops.push(() => client.stop());
  const nextCall = () => new Promise((resolve) => client.events.on('call_request', resolve));
  return { client, calls, nextCall };
}

/** Simulates a dApp that can send any message, and a wallet that has received its session request. */
async function connectDApp() {
  const link = {
    topic: `t${++topics}`,
    version: '1',
    bridge: `${running.devnet.url}/wc/bridge`,
    key,
  };
  const socket = new WebSocket(link.bridge.replace('http', 'ws'));
  await new Promise((resolve) => (socket.onopen = resolve));
  stops.push(() => socket.close());
  const listeners = new Map<number, (answer: { result?: never; error?: never }) => void>();
  socket.onmessage = ({ data }) => {
    const answer = JSON.parse(decryptMessage(JSON.parse(JSON.parse(data).payload), key));
    listeners.get(answer.id)?.(answer);
  };
  socket.send(JSON.stringify({ topic: `${link.topic}-dapp`, type: 'sub' }));
  const call = (topic: string, id: number, request: object, change = {}) => {
    const envelope = encryptMessage(JSON.stringify({ id, jsonrpc: '2.0', ...request }), key);
    socket.send(
      JSON.stringify({ topic, type: 'pub', payload: JSON.stringify({ ...envelope, ...change }) }),
    );
    return new Promise<{ result?: never; error?: never }>((resolve) => listeners.set(id, resolve));
  };

  const created = wallet();
  const sessionRequest = new Promise<WalletConnectV1SessionRequest>((resolve) => {
    created.client.events.on('session_request', resolve);
  });
  const params = [{ peerId: `${link.topic}-dapp`, peerMeta: { name: 'First' } }];
  const approval = call(link.topic, 1, { method: 'wc_sessionRequest', params });
  await created.client.connect(link);
  const request = await sessionRequest;
  const approve = async () => {
    await created.client.approveSession(request, ['ADDRESS']);
    return (await approval).result! as { peerId: string };
  };
  return { ...created, link, request, call, approve };
}

test('requests are refused before the approval', async () => {
  const { link, call, calls } = await connectDApp();
  expect((await call(link.topic, 2, sign)).error).toEqual({
    code: 5001,
    message: 'Session not approved',
  });
  expect(calls).toEqual([]);
});

test('the approval contains the metadata of the other wallet, and the default chain if none was requested', async () => {
  expect(await (await connectDApp()).approve()).toMatchObject({
    approved: true,
    chainId: 416001,
    networkId: 416001,
    accounts: ['ADDRESS'],
    rpcUrl: '',
    peerId: expect.stringMatching(/^[0-9a-f]{64}$/),
    peerMeta: { name: 'Ruru Wallet' },
  });
});

test('a second session request, forged messages and malformed ones are ignored or refused', async () => {
  const { client, call, calls, approve } = await connectDApp();
  const { peerId } = await approve();
  const params = [{ peerId: 'thief', peerMeta: { name: 'Second' } }];
  void call(peerId, 2, { method: 'wc_sessionRequest', params });
  void call(peerId, 3, sign, { hmac: '00'.repeat(32) });
  void call(peerId, 4, sign, { iv: 'zz' });
  void call(peerId, 0, sign);
  const answers = await Promise.all([
    call(peerId, 5, { method: 'algo_signTxn', params: [[]] }),
    call(peerId, 6, { method: 'algo_signTxn', params: [[null]] }),
    call(peerId, 7, { method: 'eth_sign' }),
  ]);
  expect(answers.map(({ error }) => error)).toEqual(
    ['Invalid request format', 'Invalid request format', 'Unsupported method: eth_sign'].map(
      (message) => ({ code: 5001, message }),
    ),
  );
  expect(calls).toEqual([]);
  expect(client.getSessionData()).toMatchObject({ connected: true, peerMeta: { name: '“First”' } });
});

test.each<[string, (dApp: Awaited<ReturnType<typeof connectDApp>>) => unknown]>([
  [
    'the dApp leaves',
    ({ link, call }) =>
      void call(link.topic, 2, { method: 'wc_sessionUpdate', params: [{ approved: false }] }),
  ],
  ['another link is opened', ({ client, link }) => client.connect({ ...link, topic: 'other' })],
])('there is no session if %s during the approval', async (_, interrupt) => {
  const dApp = await connectDApp();
  const approval = dApp.client.approveSession(dApp.request, ['ADDRESS']);
  const failure = expect(approval).rejects.toThrow('No pending session request');
  await interrupt(dApp);
  await failure;
  expect(dApp.client.getSessionData()).toBeUndefined();
});

test('a dApp can not choose a topic of a megabyte, which every answer would repeat', async () => {
  const { link, client, call } = await connectDApp();
  const other = { ...link, topic: `${link.topic}-other` };
  const failure = new Promise((resolve) => client.events.on('error', resolve));
  await client.connect(other);
  const params = [{ peerId: 'x'.repeat(1_000_000) }];
  void call(other.topic, 2, { method: 'wc_sessionRequest', params });
  expect(await failure).toEqual(new Error('Invalid session request'));
});

test('two requests with one id differ in their seals', async () => {
  const { client, call, nextCall, approve } = await connectDApp();
  const { peerId } = await approve();
  const seals = new Set<string | undefined>();
  client.events.on('call_request', ({ seal }) => seals.add(seal));
  for (let i = 0; i < 2; i++) {
    const received = nextCall();
    void call(peerId, 2, sign);
    await received;
  }
  expect(seals.size).toBe(2);
});

test('a session stored by an earlier version is resumed, and its key is moved to the secure storage', async () => {
  const { client, link, call, approve } = await connectDApp();
  const { peerId } = await approve();
  client.stop();
  const [name, keyName] = [
    `@zunwallet:wc_v1_sessions:${link.topic}`,
    `zun_wc_v1_session_key_${link.topic}`,
  ] as const;
  const record = JSON.parse((await generalStorage.getItem(name))!);
  await secureStorage.deleteItem(keyName);
  await generalStorage.multiSet([
    [name, JSON.stringify({ ...record, key, clientId: `${peerId}-new` })],
    ['@zunwallet:wc_v1_sessions:newer', JSON.stringify({ connected: false, updatedAt: 9e15 })],
  ]);
  const answer = call(`${peerId}-new`, 2, sign);

  const restarted = wallet();
  const received = restarted.nextCall();
  await restarted.client.resume();
  await received;
  await restarted.client.approveRequest(link.topic, 2, ['c2lnbmVk']);
  expect((await answer).result).toEqual(['c2lnbmVk']);
  expect(await generalStorage.getItem(name)).not.toContain(key);
  expect(await secureStorage.getItem(keyName)).toBe(key);
  expect(await generalStorage.getItem('@zunwallet:wc_v1_sessions:newer')).toBeNull();
});
