import { type Devnet, startDevnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { fetchBytes } from '@/platform/http/fetchBytes';

/** Requests must fail with the same errors in browsers and on phones. */
export function testFailingRequests() {
  let devnet: Devnet;
  beforeAll(async () => void (devnet = await startDevnet()));
  afterAll(() => devnet.close());

  const path = '/zun/algod/v2/status';
  const tooLarge = { name: expect.stringMatching(/^(ResponseTooLarge|RequestFailure)$/) };
  test.each<[string, Fault, object]>([
    ['the server is not reached', { path, kind: 'dropped' }, { reason: 'noConnection' }],
    ['there is no response in time', { path, kind: 'slow', ms: 2_000 }, { reason: 'timeout' }],
    ['the response is truncated', { path, kind: 'truncated' }, { reason: 'truncated' }],
    ['the response is endless', { path, kind: 'endless' }, tooLarge],
    ['the status is an error', { path, kind: 'status', status: 503 }, { ok: false, status: 503 }],
  ])('reports when %s', async (_, fault, outcome) => {
    const body = JSON.stringify({ ...fault, times: 1 });
    await fetch(`${devnet.url}/control/faults`, { method: 'POST', body });
    const timeout = { slow: 100, endless: 1_000 }[fault.kind as string] ?? 30_000;
    const response = fetchBytes({ url: devnet.url + path, timeout });
    expect(await response.catch((error) => error)).toMatchObject(outcome);
  });
}
