/*
 * Checks that searchNotes still finds two genuine messages when a contract's payments to the same
 * address lie between them. Two funded senders write to one address on the devnet chain, then the
 * search runs once against it while its requests are counted.
 */
import { fund, pay } from '~/devnet/actions';
import { PAY_OFTEN } from '~/devnet/chain/contracts/scam';
import { call } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

const { running } = networkOnDevnet();

test('messages are found among more notes than fit into a response', async () => {
  const { searchNotes } = await import('./indexerNotes');
  const chain = running.devnet.world.chains.zun;
  const [me, friend, stranger] = ['me', 'friend', 'stranger'].map((name) => person(name).address);
  fund(chain, friend!, 1_000_000n);
  fund(chain, stranger!, 1_000_000n);
  const write = (note: string) => pay(chain, friend!, me!, 0n, { note });
  const contract = chain.deploy({ contract: 'scam', creator: stranger! });
  const spam = [me!, 0, 256, `test:${'x'.repeat(1000)}`];
  write('test:first');
  // These notes also begin with `test:`, so the prefix can't filter them out.
  for (let i = 0; i < 25; i++) call(chain, stranger!, contract, PAY_OFTEN, spam);
  write('test:last');

  const requests = jest.spyOn(globalThis, 'fetch');
  const { rows } = await searchNotes({ address: me!, prefix: 'test:', limit: 1000 });
  // Rows that can't be read have an empty note, which flatMap drops.
  expect(rows.flatMap(({ note }) => note || [])).toEqual(['test:last', 'test:first']);
  // Each response that is too large costs a phone many seconds
  expect(requests.mock.calls.length).toBeLessThan(15);
});
