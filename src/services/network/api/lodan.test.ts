import { sendToken } from '~/devnet/contractActions';
import { startDevnet, type Devnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { LodanApiError, LodanApiService } from './lodan';

const alice = person('alice').address;
const bob = person('bob').address;
const DUST = 40200001;

const lodan = LodanApiService.getInstance();

beforeEach(() => {
  jest.spyOn(console, 'warn').mockReturnValue();
  jest.spyOn(console, 'error').mockReturnValue();
});
afterEach(() => jest.restoreAllMocks());

describe('with the devnet', () => {
  let devnet: Devnet;

  beforeAll(async () => {
    devnet = await startDevnet();
    lodan.updateConfig({ baseUrl: `${devnet.url}/lodan` });
  });
  afterAll(() => devnet.close());

  test('reads large amounts of holdings, transfers and allowances exactly', async () => {
    const sent = 1_000_000_000_000_000_001n;
    const { zun } = devnet.world.chains;
    const { id } = sendToken(zun, DUST, alice, bob, sent, { note: 'for the boat' });

    const assets = await lodan.getAllAccountAssets(alice);
    expect(assets.find((asset) => asset.contractId === DUST)).toMatchObject({
      assetType: 'arc200',
      balance: '1234566890123456789012344',
      decimals: 18,
    });
    const { transfers, hasMore } = await lodan.getArc200Transfers(alice, DUST, 0, 1);
    expect(hasMore).toBe(true);
    expect(transfers).toMatchObject([
      { transactionId: id, sender: alice, receiver: bob, amount: `${sent}`, note: 'for the boat' },
    ]);
    const { approvals } = await lodan.getArc200ApprovalsForSpender(alice);
    expect(approvals.filter(({ contractId }) => contractId === DUST)).toMatchObject([
      { owner: bob, contractId: DUST, amount: `25${'0'.repeat(22)}` },
    ]);
  });

  test('reads token metadata and balances; a missing balance is "0"', async () => {
    const { tokens } = await lodan.getArc200TokensMetadata([DUST, 395614]);
    expect(tokens.map((token) => token.symbol)).toEqual(['DUST', 'aUSDC']);

    const fetch = jest.spyOn(globalThis, 'fetch');
    const balances = await lodan.batchGetArc200Balances([
      { contractId: 395614, owner: alice },
      { contractId: 395614, owner: bob },
      { contractId: 395614, owner: alice },
    ]);
    expect(Object.fromEntries(balances)).toEqual({
      [`395614_${alice}`]: '42000000',
      [`395614_${bob}`]: '0',
    });
    expect(fetch).toHaveBeenCalledTimes(2);
  });
});

describe('with simulated responses', () => {
  const responses: (() => Response | Promise<Response>)[] = [];
  const json = (body: unknown) => () => new Response(JSON.stringify(body));
  const connectionLost = () => Promise.reject(new Error('connection lost'));

  beforeEach(() => {
    jest.useFakeTimers();
    responses.length = 0;
    jest.spyOn(globalThis, 'fetch').mockImplementation(async () => responses.shift()!());
  });
  afterEach(() => jest.useRealTimers());

  test('thousands of allowances leave room for other requests', async () => {
    const open: (() => void)[] = [];
    jest.mocked(fetch).mockImplementation(async () => {
      await new Promise<void>((resolve) => open.push(resolve));
      return json({ balances: [{ accountId: bob, contractId: 1, balance: '5' }] })();
    });
    const pairs = Array.from({ length: 20 }, (_, contractId) => ({ contractId, owner: bob }));
    const request = lodan.batchGetArc200Balances(pairs);
    let most = 0;
    for (let answered = 0; answered < pairs.length;) {
      await jest.advanceTimersByTimeAsync(1);
      most = Math.max(most, open.length);
      answered += open.splice(0).map((answer) => answer()).length;
    }
    const balances = await request;
    expect(most).toBeLessThan(10);
    expect([balances.size, balances.get(`1_${bob}`)]).toEqual([20, '5']);
  });

  test('asks for the metadata of thousands of tokens with URLs that servers accept', async () => {
    jest.mocked(fetch).mockImplementation(async (url) => {
      if (String(url).length > 8_000) return new Response('', { status: 414 });
      const ids = new URL(String(url)).searchParams.get('contractId')!.split(',');
      return json({ tokens: ids.map((id) => ({ contractId: Number(id) })) })();
    });
    const ids = Array.from({ length: 1200 }, (_, index) => 40_000_000 + index);
    const { tokens } = await lodan.getArc200TokensMetadata(ids);
    expect(tokens.map(({ contractId }) => contractId)).toEqual(ids);
  });

  test('retries after 1 and then 2 seconds', async () => {
    responses.push(connectionLost, connectionLost, json({ balances: [] }));
    const assets = lodan.getAccountAssets(alice);
    await jest.advanceTimersByTimeAsync(2_999);
    expect(fetch).toHaveBeenCalledTimes(2);
    await jest.advanceTimersByTimeAsync(1);
    await expect(assets).resolves.toMatchObject({ balances: [] });
  });

  test('makes three attempts, each with a timeout of 10 seconds', async () => {
    jest.mocked(fetch).mockImplementation(
      (_url, options) =>
        new Promise((_resolve, reject) => {
          options!.signal!.addEventListener('abort', () => reject(new Error('too slow')));
        }),
    );
    const assets = lodan.getAccountAssets(alice);
    assets.catch(() => {});
    await jest.advanceTimersByTimeAsync(33_000);
    await expect(assets).rejects.toThrow('All 3 attempts failed. Last error: No answer in time');
    expect(fetch).toHaveBeenCalledTimes(3);
  });

  test.each([
    [
      'an error status',
      () => new Response('', { status: 404, statusText: 'Not Found' }),
      { message: 'Failed to fetch assets: Not Found', status: 404 },
    ],
    ['a response without rows', json({}), { message: 'Invalid response format from Lodan API' }],
    [
      'invalid JSON',
      () => new Response('<html>'),
      { message: expect.stringMatching(/^Network error: ./), cause: expect.any(SyntaxError) },
    ],
  ])('fails without a retry on %s', async (_name, response, failure) => {
    responses.push(response);
    const error = await lodan.getAllAccountAssets(alice).catch((reason) => reason);
    expect(error).toBeInstanceOf(LodanApiError);
    expect(error).toMatchObject(failure);
    expect(fetch).toHaveBeenCalledTimes(1);
  });

  test('leaves out only the invalid rows', async () => {
    const good = [{ balance: '5' }, { balance: 7 }, { balance: '' }, { balance: '9'.repeat(78) }];
    const bad = [
      { balance: '12.5' },
      { balance: -1.5 },
      { balance: {} },
      { balance: '9'.repeat(79) },
    ];
    const of = (rows: object[], contractId: unknown) => rows.map((row) => ({ ...row, contractId }));
    const strange = [0, -1, 1.5, '7', null, undefined].flatMap((id) => of(good, id)); // 0 is the coin
    responses.push(json({ balances: [...of(bad, 7), null, ...of(good, 7), 'x', ...strange] }));
    expect(await lodan.getAllAccountAssets(alice)).toEqual(of(good, 7));
  });

  test.each([
    { usdValue: '-7' },
    { usdValue: 'Infinity' },
    { imageUrl: `https://pictures.example/${'x'.repeat(4_000)}` },
    { name: ['USDC'] },
  ])('drops an invalid field: %#', async (field) => {
    const row = { contractId: 7, balance: '5', usdValue: '2', name: 'Seven' };
    responses.push(json({ balances: [{ ...row, ...field }] }));
    const [read] = await lodan.getAllAccountAssets(alice);
    expect({ ...read, ...field }).toEqual({ ...row, ...field });
    expect(read).not.toHaveProperty(Object.keys(field)[0]!);
  });

  test('leaves out transfers and allowances without their addresses, but only drops other invalid fields', async () => {
    const transfer = {
      transactionId: 'T',
      sender: alice,
      receiver: bob,
      amount: '1',
      timestamp: 5,
      contractId: 7,
    };
    responses.push(
      json({
        transfers: [
          { ...transfer, note: {} },
          { ...transfer, sender: undefined },
          { ...transfer, receiver: { address: bob } },
          { ...transfer, timestamp: 1e20 },
          { ...transfer, contractId: 0 },
        ],
      }),
    );
    expect((await lodan.getArc200Transfers(alice)).transfers).toEqual([transfer]);
    const approval = { owner: bob, spender: alice, contractId: 7, amount: '1' };
    responses.push(json({ approvals: [{ ...approval, owner: 5 }, approval, { amount: '1' }] }));
    expect((await lodan.getArc200ApprovalsForSpender(alice)).approvals).toEqual([approval]);
    responses.push(json({ tokens: [{ contractId: 7, symbol: { text: 'DUST' }, name: 'Dust' }] }));
    expect((await lodan.getArc200TokensMetadata([7])).tokens).toEqual([
      { contractId: 7, name: 'Dust' },
    ]);
  });

  test('stops after ten pages of assets', async () => {
    for (let page = 1; page <= 11; page++) {
      responses.push(json({ balances: [{ contractId: page }], 'next-token': `${page}` }));
    }
    expect(await lodan.getAllAccountAssets(alice)).toHaveLength(10);
    expect(console.warn).toHaveBeenCalledWith(
      'Lodan API pagination limit reached, some assets may be missing',
    );
  });
});
