import { fund, rekey } from '~/devnet/actions';
import { decodeGroup } from '~/devnet/chain/wire';
import { person } from '~/devnet/people';
import { messagesOnDevnet } from '~/tests/support/messagesOnDevnet';
import {
  decryptMessagesFor,
  messagingKeys,
  registerMessagingKey,
  sendMessages,
} from '~/tests/support/referenceMessenger';
import { PIN } from '~/tests/support/walletOnDevnet';
import { deliveryStatus } from './localMessages';

afterEach(() => void Object.assign(chain(), { isCongested: false, indexerLag: 0 }));

const { app, chain, running, injectFault, restart, newPerson, newAccount } = messagesOnDevnet();

const ID = 'pending-1';
const messages = () => app.store().threads.get(app.friend.address)!.messages;
/** As the chat shows them. */
async function statuses() {
  await show();
  return messages().map(deliveryStatus);
}
const delivered = () => decryptMessagesFor(chain(), app.friend);
const deliver = () => app.store().deliverMessage(app.me.address, ID, PIN);
const openChat = () => app.store().fetchThreadMessages(app.me.address, app.friend.address, PIN);
const show = () => app.store().showAccount(app.me.address);

const compose = (content: string) =>
  app.store().addPendingMessage(app.me.address, {
    id: ID,
    threadId: app.friend.address,
    direction: 'sent',
    content,
    timestamp: Date.now(),
    status: 'pending',
    fee: 1000,
  });

const loseSubmissions = () =>
  injectFault({ kind: 'dropped', path: '*/algod/v2/transactions', method: 'POST' });
const answerAgain = () => fetch(`${running.devnet.url}/control/faults`, { method: 'DELETE' });

/** The node accepts the payment, but all its responses are lost. */
async function sendWithoutResponse(content: string): Promise<void> {
  await compose(content);
  await injectFault({ kind: 'responseLost', method: 'POST', path: '*/algod/v2/transactions' });
  await injectFault({ kind: 'dropped', path: '*/v2/transactions/pending/*' });
  await deliver();
  expect(await statuses()).toEqual(['unknown']);
  await answerAgain();
}

it('sends the longest text, and stores it although no chat was opened', async () => {
  const text = `${'🎉'.repeat(104)}end`;
  await compose(text);
  await deliver();
  expect(delivered()).toEqual([text]);
  await restart();
  await show();
  const { id } = chain().history.all.at(-1)!;
  expect(messages()).toMatchObject([{ id, content: text, status: 'confirmed' }]);
});

it('does not count towards the rate limit of payments', async () => {
  const { storage } = await import('@/platform/adapters');
  await app.store().registerMessagingKey(app.me.address, PIN);
  await compose('hello');
  await deliver();
  expect(await storage.getItem('zun_transaction_cache')).toBeNull();
  expect(await storage.getItem('zun_rate_limits')).toBeNull();
});

it('marks a message as failed if the app was closed while sending it', async () => {
  await compose('hello');
  await restart();
  await show();
  expect(messages()).toMatchObject([{ id: ID, content: 'hello', status: 'failed' }]);
});

it.each<[string, () => Promise<unknown>]>([
  ['at once', async () => {}],
  ['after a restart', restart],
  [
    'after its journal entry was deleted',
    async () => (await import('@/services/transactions/send/journal/journal')).journal.clear(),
  ],
])(
  'does not send a message twice when it is retried %s after a lost response',
  async (_, meanwhile) => {
    await sendWithoutResponse('once');
    await meanwhile();
    await deliver();
    await show();
    expect(delivered()).toEqual(['once']);
    expect(messages()).toMatchObject([{ id: chain().history.all.at(-1)!.id, status: 'confirmed' }]);
  },
);

it('sends a message once when two retries start at the same time', async () => {
  await compose('once');
  await Promise.all([deliver(), deliver()]);
  expect(delivered()).toEqual(['once']);
});

it('confirms a message with a lost response when the chat is opened', async () => {
  await sendWithoutResponse('once');
  await openChat();
  expect(messages()).toMatchObject([{ content: 'once', status: 'confirmed' }]);
});

it('says that a message waits for the network, until the chat finds it on the chain', async () => {
  const { NetworkService } = await import('@/services/network/NetworkService');
  jest
    .spyOn(NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  chain().isCongested = true;
  await compose('patience');
  await deliver();
  expect(await statuses()).toEqual(['unknown']);
  await app.store().updateMessageStatus(app.me.address, ID, 'pending');
  await restart(); // during a retry
  expect(await statuses()).toEqual(['unknown']);
  chain().isCongested = false;
  await openChat();
  expect(await statuses()).toEqual(['confirmed']);
  expect(delivered()).toEqual(['patience']);
});

it('marks a message as failed whose payment has expired, and sends it only when it is retried then', async () => {
  const deliverLate = async () => {
    await deliver().catch(() => undefined);
    return statuses();
  };
  await compose('I am at the door');
  await loseSubmissions();
  await deliver();
  expect(await statuses()).toEqual(['unknown']);
  await answerAgain();
  await openChat();
  expect(await statuses()).toEqual(['unknown']); // it can still be sent

  chain().advance(401);
  expect(await deliverLate()).toEqual(['failed']);
  expect(delivered()).toEqual([]);
  await loseSubmissions();
  expect(await deliverLate()).toEqual(['unknown']);
  await answerAgain();
  await openChat();
  expect(await statuses()).toEqual(['unknown']); // this retry can still be sent, too
  expect(await deliverLate()).toEqual(['confirmed']);
  expect(delivered()).toEqual(['I am at the door']);
});

it('finds out that a message has failed when the chat is opened', async () => {
  await compose('too late');
  await loseSubmissions();
  await deliver();
  await answerAgain();
  chain().advance(401);
  await openChat();
  expect(await statuses()).toEqual(['failed']);
});

it('does not call a message failed, nor write it again, because the indexer is behind', async () => {
  await sendWithoutResponse('once');
  const before = chain().history.all.length;
  chain().advance(1001);
  chain().indexerLag = 1100;
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 2 * 3_600_000);
  // A node forgets what it has confirmed
  await injectFault({ kind: 'status', status: 404, path: '*/v2/transactions/pending/*' });
  for (const look of [openChat, deliver, deliver]) {
    await look();
    expect(await statuses()).toEqual(['unknown']);
  }
  chain().indexerLag = 0;
  await deliver();
  expect(await statuses()).toEqual(['confirmed']);
  expect(chain().history.all.length).toBe(before);
});

it('shows a chat although nobody says what has become of a message', async () => {
  await compose('lost');
  await loseSubmissions();
  await deliver();
  await answerAgain();
  const lookup = jest.spyOn(
    await import('@/services/transactions/send/lookUp/readStatus'),
    'readStatus',
  );
  lookup.mockReturnValue(new Promise(() => {}));
  sendMessages(chain(), app.friend, app.me, 'hello');
  await openChat();
  expect(messages().map(({ content }) => content)).toContain('hello');
});

it('does not call a message failed that may have been sent, because a retry fails for another reason', async () => {
  await sendWithoutResponse('once');
  await injectFault({ kind: 'status', status: 400, path: '*' });
  await deliver();
  expect(await statuses()).toEqual(['unknown']);
});

it('encrypts a message anew for the friend’s present key, but only once its first payment can’t arrive any more', async () => {
  const [before, oldKey] = [chain().history.all.length, messagingKeys(person('old')).publicKey];
  const sent = () => chain().history.all.length - before - 2; // without the friend's registrations
  registerMessagingKey(chain(), app.friend, oldKey);
  await compose('for you');
  await loseSubmissions();
  await deliver();
  await answerAgain();
  registerMessagingKey(chain(), app.friend);
  await show();
  const { attempt } = messages()[0]!;
  const { readStatus } = await import('@/services/transactions/send/lookUp/readStatus');
  const { NetworkService } = await import('@/services/network/NetworkService');
  const statusOfFirst = () =>
    readStatus(attempt!.txId, BigInt(attempt!.lastValid!), NetworkService.getInstance());
  chain().advance(401);
  expect(await statusOfFirst()).toBe('expired');
  jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 20 * 60_000); // the old key is no longer cached
  await expect(deliver()).rejects.toThrow('expired');
  expect([await statuses(), sent()]).toEqual([['failed'], 0]);
  await deliver();
  expect([delivered(), sent()]).toEqual([['for you'], 1]);
});

it('does not forget the payment of a retry because a look-up of the first one is slow', async () => {
  await compose('twice');
  await loseSubmissions();
  await deliver();
  chain().advance(401);
  const lookup = jest.spyOn(
    await import('@/services/transactions/send/lookUp/readStatus'),
    'readStatus',
  );
  lookup.mockImplementationOnce(async () => {
    await expect(deliver()).rejects.toThrow('expired');
    await deliver();
    return 'expired';
  });
  await openChat();
  expect(await statuses()).toEqual(['unknown']);
});

it('can send a message of an earlier version again, which has not stored when its payment expires', async () => {
  const message = { id: ID, threadId: app.friend.address, content: 'old', timestamp: 1, fee: 1000 };
  const attempt = { txId: 'A'.repeat(52) };
  const sent = { ...message, direction: 'sent', status: 'failed', attempt } as const;
  await app.store().addMessage(app.me.address, sent);
  await openChat();
  expect(await statuses()).toEqual(['failed']);
  await deliver();
  expect(delivered()).toEqual(['old']);
});

it('sends a refused message when it is retried', async () => {
  await compose('again');
  const refusal = { status: 400, message: 'overspend', method: 'POST', times: 3 };
  await injectFault({ kind: 'status', path: '*/algod/v2/transactions', ...refusal });
  await expect(deliver()).rejects.toThrow('not enough');
  expect(await statuses()).toEqual(['failed']);
  await answerAgain();
  await deliver();
  expect(delivered()).toEqual(['again']);
});

it('stores nothing for an account that is deleted while it sends a message', async () => {
  const { MessagingService } = await import('@/services/messaging/MessagingService');
  const { runExclusive } = await import('@/services/messaging/storage/messageStorage');
  const service = MessagingService.getInstance();
  const send = service.sendMessage.bind(service);
  jest.spyOn(service, 'sendMessage').mockImplementation(async (...args) => {
    const sent = await send(...args);
    await app.accounts.deleteAccount((await app.accounts.getAllAccounts()).at(-1)!.id);
    return sent;
  });
  await compose('farewell');
  await deliver();
  await app.store().updateMessageStatus(app.me.address, ID, 'failed'); // like a screen that is still open
  await runExclusive(async () => {});
  const keys = (await app.generalStorage.getAllKeys()).filter((key) =>
    key.includes(app.me.address),
  );
  expect([delivered(), keys]).toEqual([['farewell'], []]);
});

it('does not send a message that can’t be stored', async () => {
  jest.spyOn(app.generalStorage, 'multiSet').mockRejectedValue(new Error('Disk full'));
  await compose('lost otherwise');
  await expect(deliver()).rejects.toThrow('could not be stored');
  expect(await statuses()).toEqual(['failed']);
  expect(delivered()).toEqual([]);
});

it('sorts sent messages by the time of their block, not by this phone’s clock', async () => {
  sendMessages(chain(), app.friend, app.me, 'question');
  await compose('answer');
  await deliver();
  const { timestamp } = chain().history.all.at(-1)!;
  sendMessages(chain(), app.friend, app.me, 'thanks');
  await openChat();
  expect(messages().map(({ content }) => content)).toEqual(['question', 'answer', 'thanks']);
  expect(messages()[1]!.timestamp).toBe(timestamp * 1000);
});

it.each<[string, string, () => Promise<unknown> | unknown]>([
  ['x'.repeat(420), 'too long', () => {}],
  ['hi', 'Recipient has not registered', () => (app.friend = person('dave'))],
  [
    'hi',
    'You must register',
    async () => {
      app.me = person('newcomer');
      fund(chain(), app.me.address, 1_000_000n);
      await app.accounts.importStandardAccount({ mnemonic: app.me.mnemonic });
    },
  ],
])(
  'rejects an invalid message without using the private key, case %#',
  async (text, reason, arrange) => {
    await arrange();
    const released = jest.spyOn(app.keyStore, 'getPrivateKey');
    await compose(text);
    await show();
    await expect(deliver()).rejects.toThrow(reason);
    expect(messages()).toMatchObject([{ content: text, status: 'failed' }]);
    expect(released).not.toHaveBeenCalled();
  },
);

it('says how many coins are needed to register or to send', async () => {
  running.devnet.world.welcome = false; // the devnet gives new addresses no coins
  app.me = person('penniless');
  await app.accounts.importStandardAccount({ mnemonic: app.me.mnemonic });
  const register = () => app.store().registerMessagingKey(app.me.address, PIN);
  await expect(register()).rejects.toThrow('lacks 0.101 ZUN for this');
  fund(chain(), app.me.address, 101_000n);
  await register();
  await compose('hello');
  await expect(deliver()).rejects.toThrow('lacks 0.001 ZUN for this');
  running.devnet.world.welcome = true;
});

async function ability(address: string) {
  const { findMessagingAbility } = await import('@/services/messaging/ability');
  const { accounts } = (await app.accounts.getCurrentWallet())!;
  return findMessagingAbility(accounts.find((account) => account.address === address)!);
}

it('asks for no PIN when the key is missing, as after a move to a new phone', async () => {
  const { AccountSecureStorage } = await import('@/services/keyStore/AccountSecureStorage');
  const { address } = await newAccount();
  const { id } = (await app.accounts.findAccountByAddress(address))!;
  const reading = jest.spyOn(AccountSecureStorage, 'readSecret');
  reading.mockRejectedValue(new Error('The phone is locked'));
  expect(await ability(address)).toMatchObject({ canRead: true });
  reading.mockRestore();
  await AccountSecureStorage.deleteAccount(id);
  expect(await ability(address)).toMatchObject({
    canRead: false,
    canWrite: false,
    refusal: expect.stringMatching(/is missing on this phone. Import its recovery phrase/),
  });
});

describe('an account that is rekeyed', () => {
  it('can send when its signer is on this phone', async () => {
    rekey(chain(), app.me.address, (await newAccount()).address);
    await compose('still me');
    await deliver();
    expect(delivered()).toEqual(['still me']);
  });

  it('can only read when its signer is on another device', async () => {
    rekey(chain(), app.me.address, app.friend.address);
    expect(await ability(app.me.address)).toMatchObject({ canRead: true, canWrite: false });
  });

  it('can’t register without its own key', async () => {
    const { address } = newPerson();
    rekey(chain(), address, app.me.address);
    await app.accounts.addWatchAccount({ address });
    expect(await ability(address)).toMatchObject({ canRead: false, canWrite: false });
    await expect(app.store().registerMessagingKey(address, PIN)).rejects.toThrow(
      'Only standard accounts',
    );
  });
});

/** Returns what a node does that has taken the payment after all. */
async function sendRefused(content: string): Promise<() => void> {
  const posted = jest.spyOn(globalThis, 'fetch');
  await compose(content);
  const refusal = {
    kind: 'status',
    status: 400,
    message: 'fee too small',
    method: 'POST',
  } as const;
  await injectFault({ ...refusal, path: '*/algod/v2/transactions', times: 3 });
  await expect(deliver()).rejects.toThrow();
  const [, options] = posted.mock.calls.find(([url]) => String(url).endsWith('/v2/transactions'))!;
  return () => void chain().submit(decodeGroup(new Uint8Array(options!.body as Uint8Array)));
}

it('knows a message on the chain that was refused and arrives after a retry', async () => {
  const arrive = await sendRefused('once');
  await injectFault({
    path: '*/algod/v2/transactions',
    method: 'POST',
    kind: 'status',
    status: 503,
  });
  await deliver().catch(() => undefined);
  arrive();
  await openChat();
  expect(messages()).toMatchObject([{ content: 'once', status: 'confirmed' }]);
});

it('leaves it to the chat to say that a refused message has arrived after all', async () => {
  const { transactionHooks } = await import('@/services/transactions/transactionHooks');
  const { followPayments } = await import('@/services/transactions/send/tell/followPayments');
  const { journal } = await import('@/services/transactions/send/journal/journal');
  await journal.clear(); // or those of other tests would be followed until they expire
  const arrive = await sendRefused('after all');
  arrive();
  const reportCorrection = (transactionHooks.reportCorrection = jest.fn(async () => {}));
  await followPayments();
  transactionHooks.reportCorrection = undefined;
  expect(reportCorrection).not.toHaveBeenCalled();
  await openChat();
  expect(await statuses()).toEqual(['confirmed']);
});

it('no longer calls a refused message failed once a retry finds that it is on its way', async () => {
  const { NetworkService } = await import('@/services/network/NetworkService');
  const arrive = await sendRefused('on its way');
  expect(await statuses()).toEqual(['failed']);
  jest
    .spyOn(NetworkService.prototype, 'waitForConfirmation')
    .mockRejectedValue(new Error('Transaction not confirmed after 10 rounds'));
  chain().isCongested = true;
  arrive();
  await deliver();
  expect(await statuses()).toEqual(['unknown']);
});
