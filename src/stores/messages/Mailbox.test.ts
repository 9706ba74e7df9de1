import { type CrashingStores, crashingStores } from '~/tests/support/crashingStores';
import { appStorage } from '@/platform/storage/appStorage';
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

const message = (place: number, threadId = 'FLOODER'): LocalMessage => ({
  id: `${threadId} ${place}`,
  threadId,
  direction: 'received',
  content: `Text ${place}`,
  timestamp: place * 1000,
  status: 'confirmed',
  confirmedRound: place,
  fee: 1000,
});
const many = (count: number, from = 1) =>
  Array.from({ length: count }, (_, place) => message(from + place));
const add = (...messages: LocalMessage[]) =>
  mailbox.changeThreads((threads) => addMessages(threads, messages, true));
const held = async (friend = 'FLOODER') => (await mailbox.read()).threads.get(friend)!;

test('a flood makes no later write larger, and stays whole over a restart', async () => {
  for (const from of [1, 2001]) {
    await add(...many(2000, from));
    await add(message(from, 'FRIEND'));
    const written = String(jest.mocked(appStorage.multiSet).mock.lastCall);
    expect(written.length).toBeLessThan(100_000);
  }
  restart();
  expect(await held()).toMatchObject({ unreadCount: 4000, lastMessageTimestamp: 4_000_000 });
  expect((await held()).messages.map(({ content }) => content)).toEqual(
    many(4000).map(({ content }) => content),
  );
});

test('what an earlier version kept in one text is taken over, wherever the app ends', async () => {
  const messages = many(1000);
  const thread = { friendAddress: 'FLOODER', messages, unreadCount: 3, lastMessageTimestamp: 1 };
  stores.app.set(THREADS, JSON.stringify({ FLOODER: thread }));
  await stores.interruptEachWrite(
    () => add(message(1001)),
    async () => {
      const { messages, unreadCount } = await held();
      const isAdded = messages.length === 1001;
      expect(messages.slice(0, 1000).map(({ id }) => id)).toEqual(many(1000).map(({ id }) => id));
      expect(unreadCount).toBe(isAdded ? 4 : 3);
    },
    { restart },
  );
  expect(stores.app.get(THREADS)!.length).toBeLessThan(100_000);
});
