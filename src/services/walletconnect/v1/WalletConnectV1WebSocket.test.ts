import { WalletConnectV1WebSocket } from './WalletConnectV1WebSocket';

class FakeSocket {
  static OPEN = 1;
  static created: FakeSocket[] = [];
  readyState = 0;
  sent: object[] = [];
  onopen!: () => void;
  onclose!: (event: { code: number }) => void;
  onmessage!: (event: { data: string }) => void;

  constructor(readonly url: string) {
    FakeSocket.created.push(this);
  }
  send = (text: string) => this.sent.push(JSON.parse(text));
  close = () => (this.readyState = 3);
  open() {
    this.readyState = 1;
    this.onopen();
  }
}

const latest = () => FakeSocket.created.at(-1)!;

async function connected() {
  const listeners = { onPayload: jest.fn(), onError: jest.fn(), onOpen: jest.fn() };
  const socket = new WalletConnectV1WebSocket('https://bridge.example', listeners);
  await socket.subscribeToTopic('mine');
  const opening = socket.connect();
  latest().open();
  await opening;
  return { socket, ...listeners };
}

const publish = (socket: WalletConnectV1WebSocket) =>
  socket.publishToTopic('theirs', 'p').then(
    () => 'arrived',
    () => 'lost',
  );

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockReturnValue();
  FakeSocket.created = [];
  globalThis.WebSocket = FakeSocket as never;
});

test('only payloads of subscribed topics are passed on', async () => {
  const { onPayload } = await connected();
  expect(latest().url).toBe('wss://bridge.example');
  for (const change of [
    { type: 'ack' },
    { topic: 'other' },
    { payload: '' },
    { payload: {} },
    {},
  ]) {
    latest().onmessage({
      data: JSON.stringify({ topic: 'mine', type: 'pub', payload: 'p', ...change }),
    });
  }
  expect(onPayload.mock.calls).toEqual([['p']]);
});

test('after a lost connection there are five attempts with growing delays, and `connect` tries again', async () => {
  const { socket, onError } = await connected();
  for (const seconds of [1, 2, 3, 4, 5]) {
    const lost = latest();
    lost.onclose({ code: 1006 });
    await jest.advanceTimersByTimeAsync(seconds * 1000 - 1);
    expect(latest()).toBe(lost);
    await jest.advanceTimersByTimeAsync(1);
    expect(latest()).not.toBe(lost);
  }
  latest().onclose({ code: 1006 });
  expect(onError).toHaveBeenCalledWith(new Error('Failed to reconnect after maximum attempts'));
  await expect(socket.publishToTopic('theirs', 'p')).rejects.toThrow('WebSocket not connected');

  void socket.connect();
  latest().open();
  expect(latest().sent).toEqual([{ topic: 'mine', type: 'sub', payload: '', silent: false }]);
});

test.each<[string, string, () => unknown]>([
  [
    'has arrived once the bridge returns the test message that was sent after it',
    'arrived',
    () => latest().onmessage({ data: JSON.stringify(latest().sent.at(-1)) }),
  ],
  ['is lost if the bridge closes the connection', 'lost', () => latest().onclose({ code: 1000 })],
  [
    'has arrived if the bridge returns nothing, but confirms the end of the connection',
    'arrived',
    async () => {
      const [socket] = FakeSocket.created;
      await jest.advanceTimersByTimeAsync(5000);
      expect(socket!.readyState).toBe(3);
      socket!.onclose({ code: 1000 });
    },
  ],
])('a message %s', async (_, outcome, next) => {
  const { socket, onPayload } = await connected();
  const publishing = publish(socket);
  await next();
  expect(await publishing).toBe(outcome);
  expect(onPayload).not.toHaveBeenCalled();
});

test('messages are lost if nothing comes back, however often the next connection is lost without notice too', async () => {
  const { socket } = await connected();
  for (const connections of [2, 3, 4]) {
    const publishing = publish(socket);
    await jest.advanceTimersByTimeAsync(10_000);
    expect(await publishing).toBe('lost');
    expect(FakeSocket.created).toHaveLength(connections);
    latest().open();
  }
});

test.each<[string, (socket: WalletConnectV1WebSocket) => void]>([
  ['a normal closure', () => latest().onclose({ code: 1000 })],
  ['being destroyed', (socket) => (latest().onclose({ code: 1006 }), socket.destroy())],
])('there is no reconnection after %s', async (_, end) => {
  end((await connected()).socket);
  await jest.advanceTimersByTimeAsync(60_000);
  expect(FakeSocket.created).toHaveLength(1);
});

test.each<[string, string, (socket: WalletConnectV1WebSocket) => unknown]>([
  ['ten seconds', 'WebSocket connection timeout', () => jest.advanceTimersByTimeAsync(10_000)],
  ['being destroyed', 'WebSocket error', (socket) => socket.destroy()],
])('a connection that opens only after %s is closed', async (_, message, end) => {
  const listeners = { onPayload() {}, onError() {}, onOpen: jest.fn() };
  const socket = new WalletConnectV1WebSocket('ws://b', listeners);
  void socket.subscribeToTopic('mine');
  const failure = socket.connect().catch((error) => error.message);
  const late = latest();
  await end(socket);
  expect(await failure).toBe(message);
  late.open(); // Android can't close it before
  expect(late.readyState).toBe(3);
  expect(listeners.onOpen).not.toHaveBeenCalled();
});

test.each([
  [3_000, 'short', 1, 100],
  [10, 'long', 1_000_000, 3],
])(
  'of %d %s messages, only as many are read as a phone can decrypt without being blocked',
  async (count, _, length, read) => {
    const { onPayload } = await connected();
    const frame = { topic: 'mine', type: 'pub', payload: 'p'.repeat(length) };
    const send = () => latest().onmessage({ data: JSON.stringify(frame) });
    for (let i = 0; i < count; i++) send();
    expect(onPayload).toHaveBeenCalledTimes(read);
    await jest.advanceTimersByTimeAsync(10_000);
    send();
    expect(onPayload).toHaveBeenCalledTimes(read + 1);
  },
);

test('a message that is so long that decrypting it would block a phone is not read', async () => {
  const { onPayload, onError } = await connected();
  const frame = { topic: 'mine', type: 'pub', payload: 'p'.repeat(2_500_000) };
  latest().onmessage({ data: JSON.stringify(frame) });
  expect(onError).toHaveBeenCalledWith(new Error('Failed to parse message'));
  expect(onPayload).not.toHaveBeenCalled();
});
