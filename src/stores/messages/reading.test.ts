import { TransactionType } from 'algosdk';

import { noteBytes, pay, transaction } from '~/devnet/actions';
import { messagesOnDevnet } from '~/tests/support/messagesOnDevnet';
import { messagingKeys, register, sealNote, write } from '~/tests/support/otherMessenger';
import { PIN } from '~/tests/support/walletOnDevnet';

const { now, chain, running, injectFault, restart, newPerson, newAccount } = messagesOnDevnet();

const numbered = (count: number, from = 0) =>
  Array.from({ length: count }, (_, i) => `${from + i}`);
const thread = () => now.store().threads.get(now.friend.address);
const texts = () =>
  thread()?.messages.flatMap(({ content, isElsewhere }) => (isElsewhere ? [] : content));
const openChat = () => now.store().fetchThreadMessages(now.me.address, now.friend.address, PIN);
const openInbox = () => now.store().fetchAllThreads(now.me.address, PIN);
const storedText = ({ address } = now.me) => now.appStorage.getItem(`@messages/${address}`);

async function readToTheEnd(): Promise<void> {
  let older = await openChat();
  while (older.hasMore) {
    const { me, friend, store } = now;
    older = await store().fetchOlderMessages(me.address, friend.address, older.beforeRound!);
  }
}

function writeInOneRound(all: string[]): void {
  const { me, friend } = now;
  const { publicKey } = messagingKeys(me);
  const payments = all.map((text, place) =>
    transaction(chain(), {
      type: TransactionType.pay,
      sender: friend.address,
      note: noteBytes(sealNote(friend, publicKey, text, { t: 1 + place })),
      paymentParams: { receiver: me.address, amount: 0 },
    }),
  );
  chain().apply(payments);
}

it.each(['back end', 'indexer'])(
  'reaches each message once and in order by the %s',
  async (source) => {
    const { me, friend } = now;
    const stranger = newPerson();
    write(chain(), friend, me, ...numbered(5));
    writeInOneRound(numbered(55, 5)); // more than a page
    write(chain(), me, friend, ...numbered(50)); // a page of which nothing opens
    write(chain(), stranger, me, 'elsewhere');
    writeInOneRound(numbered(10, 60)); // the first page ends inside it
    pay(chain(), friend.address, me.address, 0n, { note: 'zun-msg:v2:nonsense' });
    write(chain(), friend, me, ...numbered(45, 70));
    if (source === 'indexer') await injectFault({ kind: 'dropped', path: '/backend/*' });

    await readToTheEnd();
    expect(texts()).toEqual(numbered(115));
    expect(now.store().threads.has(stranger.address)).toBe(false);
  },
);

it('leaves no gap after a long absence', async () => {
  write(chain(), now.friend, now.me, '0');
  await openChat();
  write(chain(), now.friend, now.me, ...numbered(104, 1));
  await openInbox(); // which brings the newest hundred
  await openChat();
  expect(texts()).toEqual(numbered(105));
});

it('finds what was written before the newest hundred, and reads that far only once', async () => {
  const { me, friend } = now;
  const chatty = newPerson();
  write(chain(), friend, me, ...numbered(60));
  await openChat(); // which loads a page, and marks all as read
  write(chain(), chatty, me, ...numbered(149));
  chain().advance(1000);
  write(chain(), chatty, me, 'last');
  const read = jest.spyOn(
    (await import('@/services/messaging/MessagingService')).MessagingService.prototype,
    'fetchAllConversations',
  );
  await openInbox();
  expect(texts()).toEqual(numbered(60));
  const unread = [friend, chatty].map((one) => now.store().threads.get(one.address)!.unreadCount);
  expect(unread).toEqual([0, 150]);
  const pages = read.mock.calls.length;
  await openInbox();
  expect(read).toHaveBeenCalledTimes(pages + 1);
});

it('asks only for what may have come since, and misses nothing that the back end has late', async () => {
  const { me, friend } = now;
  const { backend } = running.devnet.world;
  write(chain(), friend, me, ...numbered(60));
  await openInbox();
  await openChat();
  write(chain(), friend, me, 'late');
  const late = backend.rows.messages.splice(-1, 1);
  chain().advance(1000);
  write(chain(), friend, me, 'new');

  let received = 0;
  const ask = globalThis.fetch;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const answer = await ask(...request);
    received += (await answer.clone().text()).length;
    return answer;
  });
  await openInbox();
  received = 0;
  await openInbox();
  await now.store().catchUp(me.address);
  expect(received).toBeLessThan(5000);
  backend.rows.messages.push(...late);
  await openInbox();
  expect(texts()!.slice(60)).toEqual(['late', 'new']);
  expect(thread()!.unreadCount).toBe(2);
});

it('loses nothing while the indexer is far behind, however much is written meanwhile', async () => {
  jest.spyOn(await import('@/utils/async/wait'), 'wait').mockResolvedValue();
  write(chain(), now.friend, now.me, 'before');
  await openInbox();
  const { lastRound } = chain();
  const ask = globalThis.fetch;
  const behind = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    const answer = await ask(url, options);
    if (!String(url).includes('note-prefix')) return answer;
    const page = (await answer.json()) as { transactions: { 'confirmed-round': number }[] };
    const has = (row: { 'confirmed-round': number }) => row['confirmed-round'] <= lastRound;
    const transactions = page.transactions.filter(has);
    return Response.json({ ...page, transactions, 'current-round': lastRound });
  });
  write(chain(), now.friend, now.me, 'first');
  await openInbox();
  chain().advance(1000);
  write(chain(), now.friend, now.me, 'second');
  await openInbox();
  await openChat();
  expect(texts()).toEqual(['before']);

  behind.mockRestore();
  await openInbox();
  expect(texts()).toEqual(['before', 'first', 'second']);
  expect(thread()!.unreadCount).toBe(2);
});

it('marks the place of what the account wrote on another phone', async () => {
  const { me, friend } = now;
  write(chain(), friend, me, 'Shall I sell it?');
  write(chain(), me, friend, 'No, sorry, never.');
  write(chain(), friend, me, 'Then I will.');
  await openChat();
  await openInbox();
  const told = thread()!.messages.map(({ content, isElsewhere }) => isElsewhere ?? content);
  expect(told).toEqual(['Shall I sell it?', true, 'Then I will.']);
});

it('drops a note that somebody copied', async () => {
  const { me, friend } = now;
  const note = sealNote(friend, messagingKeys(me).publicKey, 'Pay the bearer');
  pay(chain(), newPerson().address, me.address, 0n, { note });
  pay(chain(), friend.address, me.address, 0n, { note });
  await openInbox();
  expect([...now.store().threads.keys()]).toEqual([friend.address]);
  expect(texts()).toEqual(['Pay the bearer']);
});

describe('a row of the back end', () => {
  const searches = (fetched: jest.SpyInstance) =>
    fetched.mock.calls.filter(([url]) => String(url).includes('note-prefix'));

  it('is no message unless the chain has it from that sender, with that note', async () => {
    const { me, friend } = now;
    const stranger = newPerson();
    const { rows } = running.devnet.world.backend;
    const forged = {
      sender: friend.address,
      note: sealNote(friend, messagingKeys(me).publicKey, 'I have a new address'),
    };
    write(chain(), friend, me, 'true', 'altered');
    Object.assign(rows.messages.at(-1)!, forged);
    write(chain(), stranger, me, 'from a stranger');
    const last = Object.assign(rows.messages.at(-1)!, forged);
    rows.messages.push({ ...last, txid: 'A'.repeat(52) }, { ...last, txid: 'B', round: 1e30 });

    await openChat();
    expect(texts()).toEqual(['true', 'altered']);
    expect(now.store().threads.size).toBe(1);
  });

  it('that names a round to come hides nothing of what is written until then', async () => {
    const { rows } = running.devnet.world.backend;
    write(chain(), now.friend, now.me, 'early');
    rows.messages.push({ ...rows.messages.at(-1)!, txid: 'C'.repeat(52), round: 4_000_000_000 });
    await openInbox();
    await openChat();
    write(chain(), now.friend, now.me, 'late');
    await openInbox();
    expect([texts(), thread()!.unreadCount]).toEqual([['early', 'late'], 1]);
    write(chain(), now.friend, now.me, 'later');
    await now.store().catchUp(now.me.address);
    expect(texts()).toEqual(['early', 'late', 'later']);
  });

  it('is checked with all others in one request, and only once', async () => {
    write(chain(), now.friend, now.me, ...numbered(20));
    pay(chain(), now.friend.address, now.me.address, 0n, { note: 'zun-msg:v2:nonsense' });
    const fetched = jest.spyOn(globalThis, 'fetch');
    await openInbox();
    await openInbox();
    expect(texts()).toEqual(numbered(20));
    expect(searches(fetched)).toHaveLength(1);
  });

  it('waits for an indexer that is down', async () => {
    write(chain(), now.friend, now.me, 'later');
    await injectFault({ kind: 'status', status: 503, path: '*/v2/transactions', times: 1 });
    await openChat();
    expect(texts()).toBeUndefined();
    expect(now.store().lastError?.message).toMatch('503');
    await openChat();
    expect(texts()).toEqual(['later']);
  });
});

it('puts no unchecked address into a filter', async () => {
  write(chain(), now.friend, now.me, 'private');
  await openInbox();
  const fetched = jest.spyOn(globalThis, 'fetch');
  await now.store().fetchThreadMessages(now.me.address, 'x),round.gt.0,and(round.eq.0');
  expect(fetched.mock.calls.filter(([url]) => String(url).includes('round'))).toEqual([]);
});

it('counts and opens a message once, with fetches side by side and after a restart', async () => {
  const watchOpening = async () =>
    jest.spyOn(await import('@/services/messaging/notes/messageNotes'), 'verifySender');
  write(chain(), now.friend, now.me, 'one', 'two');
  const opened = await watchOpening();
  await Promise.all([openInbox(), openInbox()]);
  expect(opened).toHaveBeenCalledTimes(2);
  await now.store().hideThread(now.me.address, now.friend.address);

  await restart();
  const openedAgain = await watchOpening();
  await openInbox();
  expect(openedAgain).not.toHaveBeenCalled();
  expect(texts()).toEqual(['one', 'two']);
  expect([...now.store().hiddenThreads]).toEqual([now.friend.address]);
  expect((await import('./unreadCount')).unreadCount.getState()).toBe(2);
});

it('files a late answer under the account that asked', async () => {
  const other = await newAccount();
  write(chain(), now.friend, now.me, 'for me');
  const late = openInbox();
  await now.store().showAccount(other.address);
  await late;
  expect(now.store()).toMatchObject({
    currentUserAddress: other.address,
    isKeyRegistered: undefined,
  });
  expect(now.store().threads.size).toBe(0);
  expect(await storedText(other)).toBeNull();
  await now.store().showAccount(now.me.address);
  expect(texts()).toEqual(['for me']);
});

it.each(['{"cut', '[1]', 'null', '{"A":{"messages":7}}'])('never writes over %s', async (text) => {
  await now.appStorage.setItem(`@messages/${now.me.address}`, text);
  write(chain(), now.friend, now.me, 'new');
  await openInbox();
  expect(now.store().lastError?.message).toMatch('cannot be read');
  await expect(now.store().hideThread(now.me.address, now.friend.address)).rejects.toThrow();
  expect(await storedText()).toBe(text);
});

it('stores no text in clear, and opens them without a PIN unless the phone was restored', async () => {
  const { me, friend } = now;
  const kept = {
    id: 'A',
    threadId: friend.address,
    direction: 'sent',
    status: 'confirmed',
    fee: 1,
  };
  const messages = [{ ...kept, content: 'By an earlier version', timestamp: 1 }];
  const earlier = { [friend.address]: { friendAddress: friend.address, messages, unreadCount: 0 } };
  await now.appStorage.setItem(`@messages/${me.address}`, JSON.stringify(earlier));
  write(chain(), friend, me, 'Private 🤫');
  await openInbox();
  const all = ['By an earlier version', 'Private 🤫'];
  expect(texts()).toEqual(all);
  expect(await storedText()).not.toMatch(/earlier|Private/);

  await restart();
  await now.store().showAccount(me.address);
  expect(texts()).toEqual(all);

  await restart();
  const { secureStorage } = await import('@/platform/adapters');
  await secureStorage.deleteItem(`zun_message_texts_${me.address}`);
  await now.store().showAccount(me.address);
  expect(texts()).toBeUndefined();
  expect(now.store().lastError?.message).toMatch('PIN');
  await openInbox();
  expect(texts()).toEqual(all);
});

it('takes a registration with another key for none, and registers anew', async () => {
  register(chain(), now.me, messagingKeys(now.friend).publicKey);
  await openInbox();
  expect(now.store().isKeyRegistered).toBe(false);
  running.devnet.world.backend.setDelayed(true);
  await now.store().registerMessagingKey(now.me.address, PIN);
  expect(await now.store().checkKeyRegistration(now.me.address)).toBe(true);
  running.devnet.world.backend.setDelayed(false);
});

it('does not poll while the app is locked', async () => {
  const { authStore } = await import('@/stores/auth/lockState');
  const every = jest.spyOn(globalThis, 'setInterval');
  now.store().startPolling(now.me.address);
  const poll = every.mock.lastCall![0] as () => void;
  now.store().stopPolling();
  await openInbox();
  authStore.setState({ isLocked: true });
  poll();
  expect(now.store().isLoading).toBe(false);
  authStore.setState({ isLocked: false });
  poll();
  expect(now.store().isLoading).toBe(true);
  await openInbox();
});

it('raises no prompt for a finger by itself, and what comes in by itself is unread', async () => {
  const { clearCachedKey } = await import('@/services/keyStore/messagingKeys');
  const { me, friend } = now;
  await openChat();
  write(chain(), friend, me, 'new');
  await now.store().catchUp(me.address);
  expect(thread()).toMatchObject({ unreadCount: 1, messages: [{ content: 'new' }] });

  clearCachedKey();
  const release = jest.spyOn(now.keyStore, 'getPrivateKey');
  const every = jest.spyOn(globalThis, 'setInterval');
  now.store().startPolling(me.address);
  (every.mock.lastCall![0] as () => void)();
  now.store().stopPolling();
  await now.store().catchUp(me.address);
  expect(release).not.toHaveBeenCalled();
  expect(now.store().lastError).toMatchObject({ code: 'AUTHENTICATION_REQUIRED' });
});

it.each(['deleted', 'reset', 'not in a restored backup'] as const)(
  'keeps nothing once the account is %s',
  async (how) => {
    const { getCachedKeyPair } = await import('@/services/keyStore/messagingKeys');
    const { MessagingService } = await import('@/services/messaging/MessagingService');
    const { resetWallet } = await import('@/services/reset/resetWallet');
    const { id } = (await now.accounts.getCurrentWallet())!.accounts.at(-1)!;
    const backup = await import('@/services/backup/restore/fullRestore');
    const accounts = [{ type: 'standard', id: 'other', mnemonic: now.friend.mnemonic }];
    const endings = {
      deleted: () => now.accounts.deleteAccount(id),
      reset: resetWallet,
      'not in a restored backup': () =>
        backup.withCheckedBackup({ version: 1, accounts }, backup.performFullRestore),
    };
    write(chain(), now.friend, now.me, 'early');
    await openInbox();
    const { secretKey } = getCachedKeyPair(now.me.address)!;

    // It goes while an answer is on its way
    write(chain(), now.friend, now.me, 'late');
    const service = MessagingService.getInstance();
    const fetchAll = service.fetchAllConversations.bind(service);
    jest.spyOn(service, 'fetchAllConversations').mockImplementation(async (...args) => {
      const page = await fetchAll(...args);
      await endings[how]();
      return page;
    });
    await openInbox();

    expect(secretKey).toEqual(new Uint8Array(32));
    expect(now.store().threads.size).toBe(0);
    expect((await import('./unreadCount')).unreadCount.getState()).toBe(0);
    expect(await storedText()).toBeNull();
  },
);
