import { startDevnet } from '~/devnet/devnet';
import type { Fault } from '~/devnet/http/faults';
import { fetchBytes } from './fetchBytes';

test.each<[string, Fault, object]>([
  ['nobody is reached', { path: '*', kind: 'dropped' }, { reason: 'noConnection' }],
  ['nobody answers in time', { path: '*', kind: 'slow', ms: 2_000 }, { reason: 'noAnswer' }],
  ['the answer breaks off', { path: '*', kind: 'cut' }, { reason: 'cutShort' }],
  ['a server refuses', { path: '*', kind: 'status', status: 503 }, { ok: false, status: 503 }],
])('says so when %s', async (_, fault, outcome) => {
  const devnet = await startDevnet();
  await fetch(`${devnet.url}/control/faults`, { method: 'POST', body: JSON.stringify(fault) });
  const timeout = fault.kind === 'slow' ? 100 : 30_000;
  const answer = fetchBytes({ url: `${devnet.url}/zun/algod/v2/status`, timeout });
  expect(await answer.catch((error) => error)).toMatchObject(outcome);
  await devnet.close();
});
