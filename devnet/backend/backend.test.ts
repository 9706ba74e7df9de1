/*
 * Exercises the back end from the outside, with a real client library and a devnet started anew
 * for each test. Transactions are made directly on the chain, their effects are read through the
 * REST API or from the back end's own tables, and the control endpoint sets up delays and false
 * rows. The three groups cover rows derived from notes, what a device may access, and which push
 * notifications a subscription yields.
 */
import { createClient } from '@supabase/supabase-js';
import { fund, pay } from '../actions.ts';
import { createCollection, createToken, mintNft, mintToken } from '../contractActions.ts';
import { startDevnet } from '../devnet.ts';
import type { Devnet } from '../devnet.ts';
import { person } from '../people.ts';
import { ANON_KEY } from './Backend.ts';

const [ann, ben, cat] = ['ann', 'ben', 'cat'].map((name) => person(name).address) as [
  string,
  string,
  string,
];
/**
 * 32 bytes encode to 43 base64 characters and one '=', the length that a key registration
 * requires.
 */
const KEY = Buffer.alloc(32, 7).toString('base64');

let devnet: Devnet;
beforeEach(async () => {
  devnet = await startDevnet({ seed: 'empty' });
  // Funding comes before any test stores a subscription, so it adds nothing to the sent
  // notifications.
  for (const address of [ann, ben, cat]) fund(chain(), address, 100_000_000n);
});
afterEach(() => devnet.close());

/**
 * A function, because devnet is replaced before each test and a constant would be read before the
 * first one exists.
 */
const chain = () => devnet.world.chains.zun;
/**
 * The amount is zero, so a note comes without a payment event.
 */
const sendNote = (from: string, to: string, note: string) => pay(chain(), from, to, 0n, { note });
const control = (body: object) =>
  fetch(`${devnet.url}/control/backend`, { method: 'POST', body: JSON.stringify(body) });

/**
 * The x-device-id header tells the back end whose rows the client may touch.
 */
const device = (id: string, key = ANON_KEY) =>
  createClient(`${devnet.url}/backend`, key, {
    auth: { persistSession: false, autoRefreshToken: false },
    db: { schema: 'zunwallet', retry: false },
    global: { headers: { 'x-device-id': id } },
  });
type Client = ReturnType<typeof device>;

const now = new Date().toISOString();
const pushToken = (id: string) => ({
  device_id: id,
  push_token: `token of ${id}`,
  platform: 'web',
  last_active_at: now,
});
const subscription = (id: string, changes = {}) => ({
  device_id: id,
  account_address: ann,
  notify_messages: true,
  notify_zun_payments: true,
  notify_arc200_transfers: true,
  notify_arc72_transfers: true,
  notify_outgoing_confirmations: false,
  notify_price_alerts: false,
  min_zun_amount: 0,
  min_arc200_amount: 0,
  price_alert_threshold_percent: 5,
  updated_at: now,
  ...changes,
});

describe('data from the chain', () => {
  it('pages through a conversation, newest first', async () => {
    // Rounds must rise from one note to the next, since both the order and the page boundary below
    // rest on them.
    const sent = [sendNote(ann, ben, 'zun-msg:v2:a'), sendNote(ben, ann, 'zun-msg:v1:b')];
    sendNote(ann, cat, 'zun-msg:v2:for another');
    sendNote(ann, ben, 'no message');
    const last = sendNote(ann, ben, 'zun-msg:v2:c');
    const conversation = () =>
      device('')
        .from('messages')
        .select('*')
        .or(`and(sender.eq.${ann},receiver.eq.${ben}),and(sender.eq.${ben},receiver.eq.${ann})`)
        .order('round', { ascending: false })
        .limit(2);

    // Five notes are sent, but the one to cat fails the address filter and 'no message' creates no
    // row. Of the remaining a, b and c, the limit of 2 keeps c and b.
    expect((await conversation()).data).toMatchObject([
      { txid: last.id, sender: ann, receiver: ben, note: 'zun-msg:v2:c', version: 2 },
      { txid: sent[1]!.id, round: sent[1]!.round, timestamp: sent[1]!.timestamp, version: 1 },
    ]);
    // The next page starts below the round of the last row seen, which leaves a.
    expect((await conversation().lt('round', sent[1]!.round)).data).toMatchObject([
      { txid: sent[0]!.id },
    ]);
  });

  it('accepts a key only in a payment of an account to itself', async () => {
    // Neither of the first two notes may register a key: this one goes to another account, and the
    // next holds 8 characters instead of 44.
    sendNote(ben, ann, `zun-msg-key:v1:${KEY}`);
    sendNote(ann, ann, 'zun-msg-key:v1:c2hvcnQ=');
    const { id } = sendNote(ann, ann, `zun-msg-key:v1:${KEY}`);
    const { data } = await device('')
      .from('message_keys')
      .select('txid,address,messaging_public_key');
    expect(data).toEqual([{ txid: id, address: ann, messaging_public_key: KEY }]);
  });

  it('can be delayed and given false rows', async () => {
    const ids = async () =>
      (await device('').from('messages').select('txid')).data!.map(({ txid }) => txid);
    await control({ delayed: true });
    const { id } = sendNote(ann, ben, 'zun-msg:v2:a');
    expect(await ids()).toEqual([]);
    await control({ delayed: false });
    expect(await ids()).toEqual([id]);
    // One request removes the real row and inserts a false one that has no transaction behind it.
    await control({
      remove: { messages: { txid: id } },
      insert: { messages: [{ txid: 'made up' }] },
    });
    expect(await ids()).toEqual(['made up']);
  });
});

describe('access', () => {
  // Returning the query makes the hook await it, and the client sends a query only when it is
  // awaited.
  beforeEach(() => device('mine').from('account_subscriptions').insert(subscription('mine')));

  it('a device can only access its own rows', async () => {
    for (const other of [device('other'), device('')]) {
      const rows = () => other.from('account_subscriptions');
      expect((await rows().select()).data).toEqual([]);
      // Whatever these two requests answer, the row must survive them, which the check after the
      // loop proves.
      await rows().update({ notify_messages: false }).eq('device_id', 'mine');
      await rows().delete().eq('device_id', 'mine');
      expect((await rows().upsert(subscription('mine', { min_zun_amount: 9 }))).status).toBe(401);
    }
    expect((await device('mine').from('account_subscriptions').select()).data).toEqual([
      subscription('mine'),
    ]);
  });

  const own = (client: Client) => client.from('account_subscriptions');
  // Each case gives a name, the expected status and a request, which is handed a client of the
  // device that owns the stored row. The table name 'constructor' is also a property that plain
  // objects inherit, so it catches a lookup that does not test for own keys.
  it.each<[string, number, (client: Client) => PromiseLike<{ status: number }>]>([
    ['a wrong key', 401, () => own(device('mine', 'a.b.c')).select()],
    ['another schema', 406, (client) => client.schema('public').from('messages').select()],
    ['an unknown table', 404, (client) => client.from('constructor').select()],
    ['a forged key', 401, (client) => client.from('message_keys').insert({ address: ann })],
    ['a deleted message', 401, (client) => client.from('messages').delete().eq('sender', ann)],
    [
      'changing the owner of a row',
      401,
      (client) => own(client).update({ device_id: 'x' }).eq('device_id', 'mine'),
    ],
    ['a duplicate row', 409, (client) => own(client).insert(subscription('mine'))],
    [
      'another conflict target',
      400,
      (client) => own(client).upsert(subscription('mine'), { onConflict: 'device_id' }),
    ],
    [
      'too large a number',
      400,
      (client) => own(client).upsert(subscription('mine', { min_zun_amount: 1e30 })),
    ],
    ['an unknown column', 400, (client) => own(client).select().eq('address', ann)],
    ['an unknown operator', 400, (client) => own(client).delete().like('device_id', '%')],
    ['an incomplete list', 400, (client) => own(client).select().or('and(device_id.eq.a')],
    [
      'a single row that does not exist',
      406,
      (client) => own(client).select().eq('account_address', ben).single(),
    ],
  ])('refuses %s', async (_, status, send) => {
    expect((await send(device('mine'))).status).toBe(status);
    // A refused request must also leave the stored row as it was.
    expect(devnet.world.backend.rows.account_subscriptions).toEqual([subscription('mine')]);
  });
});

describe('push notifications', () => {
  const payment = () => pay(chain(), ben, ann, 2_500_000n);
  const message = () => sendNote(ben, ann, 'zun-msg:v2:secret');
  const tokens = () =>
    mintToken(chain(), createToken(chain(), { name: 'T', symbol: 'TOK', decimals: 0 }), ann, 150n);
  const nft = () => mintNft(devnet.world, createCollection(chain(), { name: 'C' }), ann, {});
  const outgoing = () => pay(chain(), ann, ben, 10_000_000n);

  // The preferences change the default subscription, and undefined means that nothing may be sent.
  // The first two rows test the minimum on both sides: 2500000 equals the payment and passes,
  // 2500001 is one unit above it. A message has amount 0 and ignores the payment minimum.
  it.each<[object, () => unknown, string | undefined]>([
    [{ min_zun_amount: 2_500_000 }, payment, '2.5 ZUN from'],
    [{ min_zun_amount: 2_500_001 }, payment, undefined],
    [{ notify_zun_payments: false }, payment, undefined],
    [{ account_address: cat }, payment, undefined],
    [{ min_zun_amount: 5 }, message, 'From'],
    [{ notify_messages: false }, message, undefined],
    [{}, tokens, '150 TOK from'],
    [{ min_arc200_amount: 151 }, tokens, undefined],
    [{ notify_arc200_transfers: false }, tokens, undefined],
    [{}, nft, 'NFT #1 from'],
    [{ notify_arc72_transfers: false }, nft, undefined],
    [{}, outgoing, undefined],
    [{ notify_outgoing_confirmations: true }, outgoing, '10 ZUN to'],
  ])('with %j, %p sends %s', async (preferences, trigger, text) => {
    // The second device has a token but no subscription, so a notification sent to it would fail
    // the match below.
    for (const id of ['mine', 'other']) await device(id).from('push_tokens').insert(pushToken(id));
    await device('mine').from('account_subscriptions').insert(subscription('mine', preferences));
    trigger();
    const { sent } = devnet.world.backend.push;
    // Matching an array also checks its length, so exactly one notification is expected, or none.
    expect(sent).toMatchObject(
      text ? [{ token: 'token of mine', body: expect.stringContaining(text) }] : [],
    );
    expect(JSON.stringify(sent)).not.toContain('secret');
  });
});
