import { TransactionType } from 'algosdk';

import { noteBytes, pay, transaction } from '~/devnet/actions';
import { messagesOnDevnet } from '~/tests/support/messagesOnDevnet';
import {
  copyNote,
  messagingKeys,
  registerMessagingKey,
  encryptNote,
  sendMessages,
} from '~/tests/support/referenceMessenger';
import { PIN } from '~/tests/support/walletOnDevnet';
import { findCopies } from './threads';

const { app, chain, running, injectFault, restart, newPerson, newAccount } = messagesOnDevnet();

const numbered = (count: number, from = 0) =>
  Array.from({ length: count }, (_, i) => `${from + i}`);
const thread = () => app.store().threads.get(app.friend.address);
const texts = () =>
  thread()?.messages.flatMap(({ content, isElsewhere }) => (isElsewhere ? [] : content));
const openChat = () => app.store().fetchThreadMessages(app.me.address, app.friend.address, PIN);
const openInbox = () => app.store().fetchAllThreads(app.me.address, PIN);
const storedText = ({ address } = app.me) => app.generalStorage.getItem(`@messages/${address}`);

async function readToTheEnd(): Promise<void> {
  let older = await openChat();
  while (older.hasMore) {
    const { me, friend, store } = app;
    older = await store().fetchOlderMessages(me.address, friend.address, older.beforeRound!);
  }
}

const payment = (sender: string, note: string, amount = 0) =>
  transaction(chain(), {
    type: TransactionType.pay,
    sender,
    note: noteBytes(note),
    paymentParams: { receiver: app.me.address, amount },
  });

function writeInOneRound(all: string[]): void {
  const { me, friend } = app;
  const { publicKey } = messagingKeys(me);
  const notes = all.map((text, index) => encryptNote(friend, publicKey, text, { t: 1 + index }));
  chain().apply(notes.map((note) => payment(friend.address, note)));
}

it.each(['back end', 'indexer'])(
  'loads each message once and in order through the %s',
  async (source) => {
    const { me, friend } = app;
    const stranger = newPerson();
    sendMessages(chain(), friend, me, ...numbered(5));
    writeInOneRound(numbered(55, 5)); // more than a page
    sendMessages(chain(), me, friend, ...numbered(50)); // a page without a message that can be decrypted
    sendMessages(chain(), stranger, me, 'elsewhere');
    writeInOneRound(numbered(10, 60)); // the first page ends within this round
    pay(chain(), friend.address, me.address, 0n, { note: 'zun-msg:v2:nonsense' });
    sendMessages(chain(), friend, me, ...numbered(45, 70));
    if (source === 'indexer') await injectFault({ kind: 'dropped', path: '/backend/*' });

    await readToTheEnd();
    expect(texts()).toEqual(numbered(115));
    expect(app.store().threads.has(stranger.address)).toBe(false);
  },
);

it('tells messages from their copies, which a stranger sends as his own, also after a restart', async () => {
  const { me, friend } = app;
  const stranger = newPerson();
  const write = () => encryptNote(friend, messagingKeys(me).publicKey, 'Send it to this address');
  const send = (from: typeof me, note: string) =>
    pay(chain(), from.address, me.address, 0n, { note });
  const [old, seen] = [write(), write()];
  for (let i = 0; i < 12; i++) send(friend, old);
  send(stranger, copyNote(old, stranger));
  // He can see a payment before it is confirmed
  send(stranger, copyNote(seen, stranger));
  send(friend, seen);
  await openInbox();
  await restart();
  await app.store().showAccount(me.address);
  const { threads } = app.store();
  function copiesFrom({ address }: typeof me) {
    const thread = threads.get(address)!;
    return thread.messages.map(({ id }) => findCopies(thread, threads).has(id));
  }
  expect(copiesFrom(stranger)).toEqual([true, true]);
  expect(copiesFrom(friend).slice(0, 2)).toEqual([false, false]);
  expect(copiesFrom(friend).at(-1)).toBe(true);
});

it('does not take a connection for lost, and then for new, because the back end is down', async () => {
  await openInbox();
  await injectFault({ kind: 'dropped', path: '/backend/*' });
  const { countReconnections } = await import('@/platform/http/reconnections');
  const count = countReconnections();
  const later = Date.now() + 10_000;
  jest.spyOn(Date, 'now').mockReturnValue(later);
  sendMessages(chain(), app.friend, app.me, 'Hi');
  await openInbox();
  expect(texts()).toEqual(['Hi']);
  expect(countReconnections()).toBe(count);
});

it('has no gap when more than a page was sent since the last time', async () => {
  sendMessages(chain(), app.friend, app.me, '0');
  await openChat();
  sendMessages(chain(), app.friend, app.me, ...numbered(104, 1));
  await openInbox();
  await openChat();
  expect(texts()).toEqual(numbered(105));
});

it('finds messages on all pages, and the next time requests only one page', async () => {
  const { me, friend } = app;
  const otherFriend = newPerson();
  sendMessages(chain(), friend, me, ...numbered(60));
  await openChat(); // loads one page and marks all messages as read
  sendMessages(chain(), otherFriend, me, ...numbered(149));
  chain().advance(1000);
  sendMessages(chain(), otherFriend, me, 'last');
  const read = jest.spyOn(
    (await import('@/services/messaging/MessagingService')).MessagingService.prototype,
    'fetchAllConversations',
  );
  await openInbox();
  expect(texts()).toEqual(numbered(60));
  const unread = [friend, otherFriend].map(
    (one) => app.store().threads.get(one.address)!.unreadCount,
  );
  expect(unread).toEqual([0, 150]);
  const pages = read.mock.calls.length;
  await openInbox();
  expect(read).toHaveBeenCalledTimes(pages + 1);
});

it('goes on where it was interrupted, even after a restart, as a stranger may have sent thousands of unreadable notes', async () => {
  const { me, friend } = app;
  const stranger = newPerson();
  sendMessages(chain(), friend, me, 'old');
  const { publicKey } = messagingKeys(friend);
  for (let t = 1; t <= 110; t++)
    pay(chain(), stranger.address, me.address, 0n, {
      note: encryptNote(stranger, publicKey, 'for somebody else', { t }),
    });
  const { MessagingService } = await import('@/services/messaging/MessagingService');
  const service = MessagingService.getInstance();
  const fetchAll = service.fetchAllConversations.bind(service);
  const pages = jest.spyOn(service, 'fetchAllConversations').mockImplementation((...query) => {
    if (pages.mock.calls.length > 1) throw new Error('The app was closed');
    return fetchAll(...query);
  });
  await openInbox();
  expect(texts()).toBeUndefined();

  await restart();
  sendMessages(chain(), friend, me, 'new');
  const messageNotes = await import('@/services/messaging/notes/messageNotes');
  const decrypted = jest.spyOn(messageNotes, 'verifySender');
  await openInbox();
  expect(texts()).toEqual(['old', 'new']);
  expect(decrypted.mock.calls.length).toBeLessThan(50);
});

it('finds a message whose round a stranger has filled with notes, while the back end is down', async () => {
  const { me, friend } = app;
  const stranger = newPerson().address;
  const spam = Array.from({ length: 1000 }, (_, i) => payment(stranger, 'zun-msg:v2:nonsense', i));
  const note = encryptNote(friend, messagingKeys(me).publicKey, 'Hi');
  chain().apply([payment(friend.address, note), ...spam]);
  await injectFault({ kind: 'dropped', path: '/backend/*' });
  await openInbox();
  expect(texts()).toEqual(['Hi']);
});

it('requests only new rounds, and still finds a message that the back end returns late', async () => {
  const { me, friend } = app;
  const { backend } = running.devnet.world;
  sendMessages(chain(), friend, me, ...numbered(60));
  await openInbox();
  await openChat();
  sendMessages(chain(), friend, me, 'late');
  const late = backend.rows.messages.splice(-1, 1);
  chain().advance(1000);
  sendMessages(chain(), friend, me, 'new');

  let received = 0;
  const { fetch } = globalThis;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (...request) => {
    const response = await fetch(...request);
    received += (await response.clone().text()).length;
    return response;
  });
  await openInbox();
  received = 0;
  await openInbox();
  await app.store().fetchNewMessages(me.address);
  expect(received).toBeLessThan(5000);
  backend.rows.messages.push(...late);
  await openInbox();
  expect(texts()!.slice(60)).toEqual(['late', 'new']);
  expect(thread()!.unreadCount).toBe(2);
});

it('finds a message that the back end doesn’t have, if the user refreshes the inbox', async () => {
  sendMessages(chain(), app.friend, app.me, 'before');
  await openInbox();
  running.devnet.world.backend.setDelayed(true);
  sendMessages(chain(), app.friend, app.me, 'after');
  await openInbox();
  expect(texts()).toEqual(['before']);
  await app.store().fetchAllThreads(app.me.address, PIN, true);
  expect(texts()).toEqual(['before', 'after']);
  running.devnet.world.backend.setDelayed(false);
  await openInbox();
  expect(texts()).toEqual(['before', 'after']);
});

it('misses no message while the indexer is far behind', async () => {
  jest.spyOn(await import('@/utils/async/wait'), 'wait').mockResolvedValue();
  sendMessages(chain(), app.friend, app.me, 'before');
  await openInbox();
  const { lastRound } = chain();
  const { fetch } = globalThis;
  const behind = jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, options) => {
    const response = await fetch(url, options);
    if (!String(url).includes('note-prefix')) return response;
    const page = (await response.json()) as { transactions: { 'confirmed-round': number }[] };
    const has = (row: { 'confirmed-round': number }) => row['confirmed-round'] <= lastRound;
    const transactions = page.transactions.filter(has);
    return Response.json({ ...page, transactions, 'current-round': lastRound });
  });
  sendMessages(chain(), app.friend, app.me, 'first');
  await openInbox();
  chain().advance(1000);
  sendMessages(chain(), app.friend, app.me, 'second');
  await openInbox();
  await openChat();
  expect(texts()).toEqual(['before']);

  behind.mockRestore();
  await openInbox();
  expect(texts()).toEqual(['before', 'first', 'second']);
  expect(thread()!.unreadCount).toBe(2);
});

it('has an entry for a message that the account sent from another phone', async () => {
  const { me, friend } = app;
  sendMessages(chain(), friend, me, 'Shall I sell it?');
  sendMessages(chain(), me, friend, 'No, sorry, never.');
  sendMessages(chain(), friend, me, 'Then I will.');
  await openChat();
  await openInbox();
  const entries = thread()!.messages.map(({ content, isElsewhere }) => isElsewhere ?? content);
  expect(entries).toEqual(['Shall I sell it?', true, 'Then I will.']);
});

it('ignores a note that another account has copied', async () => {
  const { me, friend } = app;
  const note = encryptNote(friend, messagingKeys(me).publicKey, 'Pay the bearer');
  pay(chain(), newPerson().address, me.address, 0n, { note });
  pay(chain(), friend.address, me.address, 0n, { note });
  await openInbox();
  expect([...app.store().threads.keys()]).toEqual([friend.address]);
  expect(texts()).toEqual(['Pay the bearer']);
});

describe('a row of the back end', () => {
  const searches = (fetched: jest.SpyInstance) =>
    fetched.mock.calls.filter(([url]) => String(url).includes('note-prefix'));

  it('is ignored unless the chain has a transaction with its sender and note', async () => {
    const { me, friend } = app;
    const stranger = newPerson();
    const { rows } = running.devnet.world.backend;
    const forged = {
      sender: friend.address,
      note: encryptNote(friend, messagingKeys(me).publicKey, 'I have a new address'),
    };
    sendMessages(chain(), friend, me, 'true', 'altered');
    Object.assign(rows.messages.at(-1)!, forged);
    sendMessages(chain(), stranger, me, 'from a stranger');
    const last = Object.assign(rows.messages.at(-1)!, forged);
    rows.messages.push({ ...last, txid: 'A'.repeat(52) }, { ...last, txid: 'B', round: 1e30 });

    await openChat();
    expect(texts()).toEqual(['true', 'altered']);
    expect(app.store().threads.size).toBe(1);
  });

  it('with a future round hides no later messages', async () => {
    const { rows } = running.devnet.world.backend;
    sendMessages(chain(), app.friend, app.me, 'early');
    rows.messages.push({ ...rows.messages.at(-1)!, txid: 'C'.repeat(52), round: 4_000_000_000 });
    await openInbox();
    await openChat();
    sendMessages(chain(), app.friend, app.me, 'late');
    await openInbox();
    expect([texts(), thread()!.unreadCount]).toEqual([['early', 'late'], 1]);
    sendMessages(chain(), app.friend, app.me, 'later');
    await app.store().fetchNewMessages(app.me.address);
    expect(texts()).toEqual(['early', 'late', 'later']);
  });

  it('is checked with all others in one request, and only once', async () => {
    sendMessages(chain(), app.friend, app.me, ...numbered(20));
    pay(chain(), app.friend.address, app.me.address, 0n, { note: 'zun-msg:v2:nonsense' });
    const fetched = jest.spyOn(globalThis, 'fetch');
    await openInbox();
    await openInbox();
    expect(texts()).toEqual(numbered(20));
    expect(searches(fetched)).toHaveLength(1);
  });

  it('is shown only after the indexer is available again', async () => {
    sendMessages(chain(), app.friend, app.me, 'later');
    await injectFault({ kind: 'status', status: 503, path: '*/v2/transactions', times: 1 });
    await openChat();
    expect(texts()).toBeUndefined();
    expect(app.store().lastError?.message).toMatch('503');
    await openChat();
    expect(texts()).toEqual(['later']);
  });
});

it('inserts no invalid address into a filter', async () => {
  sendMessages(chain(), app.friend, app.me, 'private');
  await openInbox();
  const fetched = jest.spyOn(globalThis, 'fetch');
  await app.store().fetchThreadMessages(app.me.address, 'x),round.gt.0,and(round.eq.0');
  expect(fetched.mock.calls.filter(([url]) => String(url).includes('round'))).toEqual([]);
});

it('counts and decrypts a message once, despite simultaneous fetches and a restart', async () => {
  const spyOnDecryption = async () =>
    jest.spyOn(await import('@/services/messaging/notes/messageNotes'), 'verifySender');
  sendMessages(chain(), app.friend, app.me, 'one', 'two');
  const decrypted = await spyOnDecryption();
  await Promise.all([openInbox(), openInbox()]);
  expect(decrypted).toHaveBeenCalledTimes(2);
  await app.store().hideThread(app.me.address, app.friend.address);

  await restart();
  const decryptedAgain = await spyOnDecryption();
  await openInbox();
  expect(decryptedAgain).not.toHaveBeenCalled();
  expect(texts()).toEqual(['one', 'two']);
  expect([...app.store().hiddenThreads]).toEqual([app.friend.address]);
  expect((await import('./unreadCount')).unreadCount.getState()).toBe(2);
});

it('stores a late response for the account that requested it', async () => {
  const other = await newAccount();
  sendMessages(chain(), app.friend, app.me, 'for me');
  const request = openInbox();
  await app.store().showAccount(other.address);
  await request;
  expect(app.store()).toMatchObject({
    currentUserAddress: other.address,
    isKeyRegistered: undefined,
  });
  expect(app.store().threads.size).toBe(0);
  expect(await storedText(other)).toBeNull();
  await app.store().showAccount(app.me.address);
  expect(texts()).toEqual(['for me']);
});

it.each(['{"cut', '[1]', 'null', '{"A":{"messages":7}}'])(
  'does not overwrite the damaged record %s',
  async (text) => {
    await app.generalStorage.setItem(`@messages/${app.me.address}`, text);
    sendMessages(chain(), app.friend, app.me, 'new');
    await openInbox();
    expect(app.store().lastError?.message).toMatch('cannot be read');
    await expect(app.store().hideThread(app.me.address, app.friend.address)).rejects.toThrow();
    expect(await storedText()).toBe(text);
  },
);

it('stores texts encrypted, and shows them without a PIN unless the phone was restored', async () => {
  const { me, friend } = app;
  const kept = {
    id: 'A',
    threadId: friend.address,
    direction: 'sent',
    status: 'confirmed',
    fee: 1,
  };
  const messages = [{ ...kept, content: 'By an earlier version', timestamp: 1 }];
  const earlier = { [friend.address]: { friendAddress: friend.address, messages, unreadCount: 0 } };
  await app.generalStorage.setItem(`@messages/${me.address}`, JSON.stringify(earlier));
  sendMessages(chain(), friend, me, 'Private 🤫');
  await openInbox();
  const all = ['By an earlier version', 'Private 🤫'];
  expect(texts()).toEqual(all);
  expect(await storedText()).not.toMatch(/earlier|Private/);

  await restart();
  await app.store().showAccount(me.address);
  expect(texts()).toEqual(all);

  await restart();
  const { secureStorage } = await import('@/platform/adapters');
  await secureStorage.deleteItem(`zun_message_texts_${me.address}`);
  await app.store().showAccount(me.address);
  expect(texts()).toBeUndefined();
  expect(app.store().lastError?.message).toMatch('PIN');
  await openInbox();
  expect(texts()).toEqual(all);
});

it('treats an account with another registered key as not registered', async () => {
  registerMessagingKey(chain(), app.me, messagingKeys(app.friend).publicKey);
  await openInbox();
  expect(app.store().isKeyRegistered).toBe(false);
  running.devnet.world.backend.setDelayed(true);
  await app.store().registerMessagingKey(app.me.address, PIN);
  expect(await app.store().checkKeyRegistration(app.me.address)).toBe(true);
  running.devnet.world.backend.setDelayed(false);
});

it('registers its key again only after another one was registered', async () => {
  const register = () => app.store().registerMessagingKey(app.me.address, PIN);
  const registerOther = () =>
    registerMessagingKey(chain(), app.me, messagingKeys(app.friend).publicKey).id;
  const ids = [registerOther()];
  await injectFault({ kind: 'responseLost', method: 'POST', path: '*/v2/transactions', times: 1 });
  await injectFault({ kind: 'status', status: 503, method: 'POST', path: '*/v2/transactions' });
  await injectFault({ kind: 'dropped', path: '*/v2/transactions/pending/*' });
  await expect(register()).rejects.toThrow('cannot be sent twice');
  await fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });
  ids.push(await register(), registerOther(), await register());
  expect(chain().history.of(app.me.address).slice(-4)).toMatchObject(ids.map((id) => ({ id })));
});

it('does not poll while the app is locked', async () => {
  const { authStore } = await import('@/stores/auth/lockState');
  const every = jest.spyOn(globalThis, 'setInterval');
  app.store().startPolling(app.me.address);
  const poll = every.mock.lastCall![0] as () => void;
  app.store().stopPolling();
  await openInbox();
  authStore.setState({ isLocked: true });
  poll();
  expect(app.store().isLoading).toBe(false);
  authStore.setState({ isLocked: false });
  poll();
  expect(app.store().isLoading).toBe(true);
  await openInbox();
});

it('shows no biometric prompt when polling, and counts new messages as unread', async () => {
  const { clearCachedKey } = await import('@/services/keyStore/messagingKeys');
  const { me, friend } = app;
  await openChat();
  sendMessages(chain(), friend, me, 'new');
  await app.store().fetchNewMessages(me.address);
  expect(thread()).toMatchObject({ unreadCount: 1, messages: [{ content: 'new' }] });

  clearCachedKey();
  const release = jest.spyOn(app.keyStore, 'getPrivateKey');
  const every = jest.spyOn(globalThis, 'setInterval');
  app.store().startPolling(me.address);
  (every.mock.lastCall![0] as () => void)();
  app.store().stopPolling();
  await app.store().fetchNewMessages(me.address);
  expect(release).not.toHaveBeenCalled();
  expect(app.store().lastError).toMatchObject({ code: 'AUTHENTICATION_REQUIRED' });
});

it.each(['deleted', 'reset', 'not in a restored backup'] as const)(
  'keeps nothing in memory or storage after the account is %s',
  async (how) => {
    const { getCachedKeyPair } = await import('@/services/keyStore/messagingKeys');
    const { MessagingService } = await import('@/services/messaging/MessagingService');
    const { resetWallet } = await import('@/services/reset/resetWallet');
    const { id } = (await app.accounts.getCurrentWallet())!.accounts.at(-1)!;
    const backup = await import('@/services/backup/restore/fullRestore');
    const accounts = [{ type: 'standard', id: 'other', mnemonic: app.friend.mnemonic }];
    const removals = {
      deleted: () => app.accounts.deleteAccount(id),
      reset: resetWallet,
      'not in a restored backup': () =>
        backup.withCheckedBackup({ version: 1, accounts }, backup.performFullRestore),
    };
    sendMessages(chain(), app.friend, app.me, 'early');
    await openInbox();
    const { secretKey } = getCachedKeyPair(app.me.address)!;

    // The account is removed while a request is running
    sendMessages(chain(), app.friend, app.me, 'late');
    const service = MessagingService.getInstance();
    const fetchAll = service.fetchAllConversations.bind(service);
    jest.spyOn(service, 'fetchAllConversations').mockImplementation(async (...args) => {
      const page = await fetchAll(...args);
      await removals[how]();
      return page;
    });
    await openInbox();

    expect(secretKey).toEqual(new Uint8Array(32));
    expect(app.store().threads.size).toBe(0);
    expect((await import('./unreadCount')).unreadCount.getState()).toBe(0);
    expect(await storedText()).toBeNull();
  },
);
