import { ClientStorage } from './ClientStorage';
import { startProvider } from './library';

jest.mock('@/platform/storage/storeEngine', () =>
  jest.requireActual('~/tests/support/memoryStores'),
);

beforeEach(() => void jest.spyOn(console, 'warn').mockReturnValue());

async function startCore() {
  const { core } = (await startProvider(new ClientStorage())).client;
  core.heartbeat.stop();
  return core;
}

test('the relay can refuse a connection that was already replaced, and send anything', async () => {
  const { relayer } = await startCore();
  const { createProvider } = relayer as never as { createProvider(): Promise<void> };
  await createProvider.call(relayer);
  const replaced = relayer.provider as never as Record<
    'onClose' | 'onPayload',
    (_: unknown) => void
  >;
  await createProvider.call(relayer);
  replaced.onClose({ code: 3000 }); // throws if nothing listens for the error
  for (const frame of [null, { id: { toString: 0 }, jsonrpc: '2.0', result: 1 }])
    replaced.onPayload(frame);
});

/** A core that has subscribed to the topics. `receive` passes a message as the relay sends it. */
async function startReceiving(...topics: string[]) {
  const { relayer } = await startCore();
  await (relayer as never as { createProvider(): Promise<void> }).createProvider();
  for (const topic of topics) relayer.subscriber.topicMap.set(topic, topic);
  const acknowledge = jest.spyOn(relayer.provider.connection, 'send').mockResolvedValue();
  const receive = (topic: string, message: string, subscription = topic) => {
    const params = { id: subscription, data: { topic, message } };
    const frame = { id: 1, jsonrpc: '2.0', method: 'irn_subscription', params };
    (relayer.provider as never as { onPayload(frame: object): void }).onPayload(frame);
  };
  return { relayer, acknowledge, receive };
}

test('the relay can not repeat a message by naming an event of the library', async () => {
  const { relayer, acknowledge, receive } = await startReceiving();
  const handle = jest.fn();
  relayer.on('relayer_message', handle);
  receive('topic', 'text', 'relayer_message');
  expect(acknowledge).toHaveBeenCalled();
  expect(handle).not.toHaveBeenCalled();
});

test('a dApp can send long messages, but not so many that the phone has no time for others', async () => {
  const { relayer, receive } = await startReceiving('dApp', 'another');
  const read: string[] = [];
  relayer.on('relayer_message', ({ message }: { message: string }) => {
    read.push(message.slice(0, 10));
    relayer.events.emit(message);
  });
  const receiveAll = async (time: string) => {
    for (const part of [1, 2]) receive('dApp', `dApp ${part} ${time.repeat(1_200_000)}`);
    const isLastRead = new Promise((resolve) => relayer.once(time, resolve));
    receive('another', time);
    await isLastRead;
  };
  await receiveAll('0');
  jest.spyOn(performance, 'now').mockReturnValue(performance.now() + 3_600_000);
  await receiveAll('1');
  expect(read).toEqual(['dApp 1 000', '0', 'dApp 1 111', '1']);
});

describe('of the messages of a dApp', () => {
  const request = { id: 1, jsonrpc: '2.0', method: 'wc_sessionRequest', params: {} };
  const proposal = { ...request, method: 'wc_sessionPropose' };

  /** Returns which of the messages are accepted. The ids 7 to 9 were used before the last restart. */
  async function accepted(...messages: object[]) {
    const { crypto, history, pairing } = await startCore();
    const topic = await crypto.setSymKey('ab'.repeat(32));
    await pairing.pairings.set(topic, {} as never);
    history.set('another', { ...request, id: 7 });
    history.set(topic, { ...request, id: 8 });
    history.set(topic, { ...proposal, id: 9 });
    const texts = await Promise.all(
      messages.map((message) => crypto.encode(topic, message as never)),
    );
    const read = texts.flatMap((text) => [text, text]).map((text) => crypto.decode(topic, text));
    const results = await Promise.allSettled(read);
    return messages.filter((_, i) =>
      results.slice(2 * i, 2 * i + 2).every(({ status }) => status === 'fulfilled'),
    );
  }

  test('those are accepted that the wallet handles, also if they were not handled before a restart', async () => {
    const messages = [
      { ...request, params: { request: { expiryTimestamp: 2e9 } } },
      { ...proposal, id: 2, params: { id: 2, expiryTimestamp: 2e9 } },
      { ...request, id: 3, method: 'wc_sessionDelete' },
      { ...request, id: 8 },
    ];
    expect(await accepted(...messages)).toEqual(messages);
  });

  test.each([
    ['its id is a text', { ...request, id: 'text' }],
    ['its id is zero, as it would never expire', { ...request, id: 0 }],
    ['another dApp still waits for an answer with its id', { ...request, id: 7 }],
    ['its id is another one in the params', { ...proposal, params: { id: 'text' } }],
    ['it names another pairing', { ...proposal, params: { pairingTopic: 'another' } }],
    ['it expires at no time', { ...proposal, params: { expiryTimestamp: { toString: 0 } } }],
    [
      'its request expires at no time',
      { ...request, params: { request: { expiryTimestamp: '9' } } },
    ],
    [
      'the phone could not store it',
      { ...request, params: JSON.parse(`${'['.repeat(500)}${']'.repeat(500)}`) },
    ],
    ['the wallet has no such method', { ...request, method: 'wc_sessionAuthenticate' }],
    ['it answers a request of the dApp', { id: 8, jsonrpc: '2.0', result: true }],
    ['its id was used for another method', { ...request, id: 9 }],
    ['a proposal had its id before a restart', { ...proposal, id: 9 }],
  ])('one is ignored if %s', async (_, message) => expect(await accepted(message)).toEqual([]));

  test('only the first with an id is accepted, even before it is handled', async () => {
    const other = { ...proposal, params: { proposer: 'another' } };
    expect(await accepted(proposal, other, request)).toEqual([proposal]);
  });

  test('only those are accepted that it has encrypted, as the relay could forge others or repeat an old one', async () => {
    const { crypto } = await startCore();
    const topic = await crypto.setSymKey('ab'.repeat(32));
    const forged = await crypto.encode(topic, request, { type: 2 });
    const original = await crypto.encode(topic, request);
    const ofAnotherType = original.replace('A', 'B');
    for (const text of [
      forged,
      [forged],
      [original],
      `${original}=`,
      `${original}====`,
      ofAnotherType,
    ])
      await expect(crypto.decode(topic, text as string)).rejects.toThrow('Invalid message');
    expect(await crypto.decode(topic, original)).toEqual(request);
  });
});
