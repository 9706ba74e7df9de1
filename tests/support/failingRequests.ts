import { type Devnet, startDevnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { fetchBytes } from '@/platform/http/fetchBytes';

/** Browsers and phones word a failed request differently, and have to tell the same. */
export function testFailingRequests() {
  let devnet: Devnet;
  beforeAll(async () => void (devnet = await startDevnet()));
  afterAll(() => devnet.close());

  const path = '/zun/algod/v2/status';
  const tooLong = { name: expect.stringMatching(/^(ResponseTooLarge|RequestFailure)$/) };
  test.each<[string, Fault, object]>([
    ['nobody is reached', { path, kind: 'dropped' }, { reason: 'noConnection' }],
    ['nobody answers in time', { path, kind: 'slow', ms: 2_000 }, { reason: 'timeout' }],
    ['the answer breaks off', { path, kind: 'truncated' }, { reason: 'truncated' }],
    ['the answer never ends', { path, kind: 'endless' }, tooLong],
    ['a server refuses', { path, kind: 'status', status: 503 }, { ok: false, status: 503 }],
  ])('says so when %s', async (_, fault, outcome) => {
    const body = JSON.stringify({ ...fault, times: 1 });
    await fetch(`${devnet.url}/control/faults`, { method: 'POST', body });
    const timeout = { slow: 100, endless: 1_000 }[fault.kind as string] ?? 30_000;
    const answer = fetchBytes({ url: devnet.url + path, timeout });
    expect(await answer.catch((error) => error)).toMatchObject(outcome);
  });
}
