import * as ciphers from '@noble/ciphers/salsa.js';

import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { generalStorage } from '@/platform/storage/generalStorage';
import type { LocalMessage } from './localMessages';
import { Mailbox } from './Mailbox';
import { addMessages } from './threads';

const OWNER = 'ME';
const THREADS = `@messages/${OWNER}`;

let stores: CrashingStores;
let mailbox: Mailbox;
const restart = () => (mailbox = new Mailbox(OWNER, () => {}));

beforeEach(() => {
  jest.spyOn(console, 'error').mockReturnValue();
  stores = crashingStores();
  stores.secure.set(`zun_message_texts_${OWNER}`, btoa('k'.repeat(32)));
  restart();
});
afterEach(() => jest.restoreAllMocks());

const message = (round: number, threadId = 'SPAMMER'): LocalMessage => ({
  id: `${threadId} ${round}`,
  threadId,
  direction: 'received',
  content: `Text ${round}`,
  timestamp: round * 1000,
  status: 'confirmed',
  confirmedRound: round,
  fee: 1000,
});
const createMessages = (count: number, firstRound = 1) =>
  Array.from({ length: count }, (_, i) => message(firstRound + i));
const add = (...messages: LocalMessage[]) =>
  mailbox.changeThreads((threads) => addMessages(threads, messages, true));
const readThread = async (friend = 'SPAMMER') => (await mailbox.read()).threads.get(friend)!;

test('thousands of messages don’t make later writes larger, and are all there after a restart', async () => {
  for (const from of [1, 2001]) {
    await add(...createMessages(2000, from));
    await add(message(from, 'FRIEND'));
    const written = String(jest.mocked(generalStorage.multiSet).mock.lastCall);
    expect(written.length).toBeLessThan(100_000);
  }
  restart();
  expect(await readThread()).toMatchObject({ unreadCount: 4000, lastMessageTimestamp: 4_000_000 });
  expect((await readThread()).messages.map(({ content }) => content)).toEqual(
    createMessages(4000).map(({ content }) => content),
  );
});

test('of thousands of stored messages, only the texts that are needed are decrypted', async () => {
  await add(...createMessages(4000));
  restart();
  const decrypted = jest.spyOn(ciphers, 'xsalsa20poly1305');
  expect((await readThread()).lastMessage!.content).toBe('Text 4000');
  expect(decrypted.mock.calls.length).toBeLessThan(400);
});

test('stored messages that another key has encrypted are reported when they are read, not when they are shown', async () => {
  await add(...createMessages(400));
  stores.secure.set(`zun_message_texts_${OWNER}`, btoa('x'.repeat(32)));
  restart();
  await expect(mailbox.read()).rejects.toThrow('cannot be read');
});

test('migrates the messages of an earlier version, even if the app is killed between two writes', async () => {
  const messages = createMessages(1000);
  const thread = { friendAddress: 'SPAMMER', messages, unreadCount: 3, lastMessageTimestamp: 1 };
  stores.app.set(THREADS, JSON.stringify({ SPAMMER: thread }));
  await stores.interruptEachWrite(
    () => add(message(1001)),
    async () => {
      const { messages, unreadCount } = await readThread();
      const isAdded = messages.length === 1001;
      expect(messages.slice(0, 1000).map(({ id }) => id)).toEqual(
        createMessages(1000).map(({ id }) => id),
      );
      expect(unreadCount).toBe(isAdded ? 4 : 3);
    },
    { restart },
  );
  expect(stores.app.get(THREADS)!.length).toBeLessThan(100_000);
});
