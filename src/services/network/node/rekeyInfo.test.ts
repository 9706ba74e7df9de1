import { fund, rekey as rekeyTo, transaction } from '~/devnet/actions';
import { person } from '~/devnet/people';
import { makePaymentTxnWithSuggestedParamsFromObject, TransactionType } from 'algosdk';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

const { running, injectFault } = networkOnDevnet();
const network = () => running.NetworkService.getInstance('zun-mainnet');
const me = person('a rekeyed person').address;
const signer = person('bob').address;
const rekeyedToSigner = { isRekeyed: true, authAddress: signer };

let now = Date.now();
let rekeyedAt: number;

/** Returns the time of the rekeying. */
function rekey(address: string): number {
  const chain = running.devnet.world.chains.zun;
  fund(chain, address, 5_000_000n);
  const rekeying = transaction(chain, {
    type: TransactionType.pay,
    sender: address,
    rekeyTo: signer,
    paymentParams: { receiver: address, amount: 0 },
  });
  return chain.apply([rekeying])[0]!.timestamp * 1000;
}

beforeAll(() => {
  rekeyedAt = rekey(me);
});
beforeEach(() => {
  jest.spyOn(Date, 'now').mockImplementation(() => now);
  now += 60_000; // expires what earlier tests have cached
});

test('rekey info is cached for ten seconds', async () => {
  const outage = { path: `/zun/algod/v2/accounts/${me}`, kind: 'status', status: 500 } as const;
  const read = () => network().getAccountRekeyInfo(me, true);
  await expect(read()).resolves.toMatchObject(rekeyedToSigner);
  await injectFault(outage);
  now += 9_000;
  await expect(read()).resolves.toMatchObject(rekeyedToSigner);
  now += 2_000;
  await expect(read()).rejects.toThrow(/^Failed to check rekey status: .*500/);
});

test('the time of the rekeying is looked up, and later returned from the cache', async () => {
  const info = { ...rekeyedToSigner, rekeyedAt };
  await expect(network().getAccountRekeyInfo(me)).resolves.toEqual(info);
  now += 60_000;
  await expect(network().getAccountRekeyInfo(me, true)).resolves.toEqual(info);
});

test('a balance contains the rekey info although the indexer is down', async () => {
  await injectFault({ path: '/zun/indexer/*', kind: 'status', status: 500 });
  const { rekeyInfo } = await network().getAccountBalance(me);
  expect(rekeyInfo).toMatchObject(rekeyedToSigner);
});

test('for an unreadable account the last known info is returned, or none', async () => {
  await network().getAccountRekeyInfo(me);
  now += 60_000;
  await injectFault({ path: `/zun/algod/v2/accounts/*`, kind: 'dropped' });
  await expect(network().getMultipleAccountRekeyInfo([me, signer])).resolves.toEqual({
    [me]: { ...rekeyedToSigner, rekeyedAt },
  });
});

/** `search` resolves when the indexer is asked, which then waits for `answer`. */
function holdBackIndexer() {
  const [search, answer] = [Promise.withResolvers<void>(), Promise.withResolvers<void>()];
  const send = fetch;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (url, init) => {
    if (String(url).includes('/zun/indexer/')) {
      search.resolve();
      await answer.promise;
    }
    return send(url, init);
  });
  return { search, answer };
}

test('a balance contains the rekey info although a payment is refused meanwhile', async () => {
  const { address, secretKey } = person('a person without the new key');
  rekey(address);
  const payment = makePaymentTxnWithSuggestedParamsFromObject({
    sender: address,
    receiver: signer,
    amount: 1,
    suggestedParams: await network().getSuggestedParams(),
  });
  const { search, answer } = holdBackIndexer();
  const loading = network().getAccountBalance(address);
  await search.promise;
  await expect(network().sendRawTransaction(payment.signTxn(secretKey))).rejects.toThrow(
    'authorized',
  );
  answer.resolve();
  expect((await loading).rekeyInfo).toMatchObject(rekeyedToSigner);
});

test('coins are shown although the search for the time of a rekeying gets no answer', async () => {
  jest.useFakeTimers({ doNotFake: ['Date', 'nextTick', 'setImmediate', 'queueMicrotask'] });
  const { address } = person('a person whose indexer is silent');
  rekey(address);
  const { search, answer } = holdBackIndexer();
  const loading = network().getCoinBalance(address);
  await search.promise;
  await jest.advanceTimersByTimeAsync(3_000);
  jest.useRealTimers();
  expect(await loading).toMatchObject({ amount: 4_999_000n, rekeyInfo: rekeyedToSigner });
  answer.resolve();
});

test('a slow search for the time does not overwrite newer rekey info', async () => {
  const other = person('another rekeyed person').address;
  rekey(other);
  const { search, answer } = holdBackIndexer();
  const reading = network().getAccountRekeyInfo(other);
  await search.promise;
  const reversal = makePaymentTxnWithSuggestedParamsFromObject({
    sender: other,
    receiver: other,
    amount: 0,
    rekeyTo: other,
    suggestedParams: await network().getSuggestedParams(),
  });
  await network().submitTransaction(reversal.signTxn(person('bob').secretKey));
  answer.resolve();
  await expect(reading).resolves.toMatchObject(rekeyedToSigner);
  await expect(network().getAccountRekeyInfo(other, true)).resolves.toEqual({ isRekeyed: false });
});

/** A rekeying of a new account to Bob's key. */
async function signRekeying(name: string) {
  const { address, secretKey } = person(name);
  fund(running.devnet.world.chains.zun, address, 5_000_000n);
  const rekeying = makePaymentTxnWithSuggestedParamsFromObject({
    sender: address,
    receiver: address,
    amount: 0,
    rekeyTo: signer,
    suggestedParams: await network().getSuggestedParams(),
  });
  const read = () => network().getAccountRekeyInfo(address, true);
  return { address, read, id: rekeying.txID(), signed: rekeying.signTxn(secretKey) };
}

test('a rekeying counts as soon as it is confirmed, also if a look-up is answered with the state before', async () => {
  const chain = running.devnet.world.chains.zun;
  const { address, read, id, signed } = await signRekeying('a person in a hurry');
  chain.isCongested = true;
  await network().sendRawTransaction(signed);
  await expect(read()).resolves.toEqual({ isRekeyed: false });
  const url = `/zun/algod/v2/accounts/${address}`;
  const earlier = await (await fetch(running.devnet.url + url)).text();

  chain.isCongested = false;
  await expect(read()).resolves.toMatchObject(rekeyedToSigner);
  await network().waitForConfirmation(id);
  const send = fetch;
  jest
    .spyOn(globalThis, 'fetch')
    .mockImplementation(async (request, init) =>
      String(request).includes(url) ? new Response(earlier) : send(request, init),
    );
  await expect(read()).resolves.toMatchObject(rekeyedToSigner);
});

test('a rekeying that was reversed since does not count when its confirmation is looked up', async () => {
  const { address, read, id, signed } = await signRekeying('an undecided person');
  const body = Uint8Array.from(signed);
  await fetch(`${running.devnet.url}/zun/algod/v2/transactions`, { method: 'POST', body });
  rekeyTo(running.devnet.world.chains.zun, address, address);
  await expect(network().getPendingTransaction(id)).resolves.toHaveProperty('confirmedRound');
  await expect(read()).resolves.toEqual({ isRekeyed: false });
});

test('an old rekeying that is looked up does not replace what is known of later rounds', async () => {
  const { address, read, id, signed } = await signRekeying('a person with a past');
  const body = Uint8Array.from(signed);
  await fetch(`${running.devnet.url}/zun/algod/v2/transactions`, { method: 'POST', body });
  rekeyTo(running.devnet.world.chains.zun, address, address);
  await expect(read()).resolves.toEqual({ isRekeyed: false });
  now += 60_000;
  await network().getPendingTransaction(id);
  await injectFault({ path: `/zun/algod/v2/accounts/*`, kind: 'dropped' });
  await expect(network().getMultipleAccountRekeyInfo([address])).resolves.toEqual({
    [address]: { isRekeyed: false },
  });
});

test('a payment that a node behind the others refuses does not bring the old signer back', async () => {
  const { address, read, id, signed } = await signRekeying('a person at a slow node');
  const url = `/zun/algod/v2/accounts/${address}`;
  const earlier = await (await fetch(running.devnet.url + url)).text();
  await network().sendRawTransaction(signed);
  await network().waitForConfirmation(id);
  const payment = makePaymentTxnWithSuggestedParamsFromObject({
    sender: address,
    receiver: signer,
    amount: 1,
    suggestedParams: await network().getSuggestedParams(),
  });
  const send = fetch;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (request, init) => {
    if (String(request).includes(url)) return new Response(earlier);
    if (init?.method === 'POST')
      return new Response('{"message":"not authorized"}', { status: 400 });
    return send(request, init);
  });
  const paying = network().sendRawTransaction(payment.signTxn(person('bob').secretKey));
  await expect(paying).rejects.toThrow('authorized');
  await expect(read()).resolves.toMatchObject(rekeyedToSigner);
});
