import { fund, transaction } from '~/devnet/actions';
import { PAY_OFTEN } from '~/devnet/chain/contracts/scam';
import { call } from '~/devnet/contractActions';
import { person } from '~/devnet/people';
import { payment } from '~/tests/support/devnetTransactions';
import { networkOnDevnet } from '~/tests/support/networkOnDevnet';

const { running } = networkOnDevnet();

test('an equal transaction is found although a stranger has filled the account with huge ones', async () => {
  const { findWithSameLease } = await import('./findWithSameLease');
  const chain = running.devnet.world.chains.zun;
  const me = person('me');
  const [sender, friend, stranger] = [me, person('friend'), person('stranger')].map(
    ({ address }) => address,
  ) as [string, string, string];
  for (const address of [sender, stranger]) fund(chain, address, 1_000_000n);
  const fields = { sender, ...payment(friend, 200_000n), lease: new Uint8Array(32).fill(1) };
  const [sent] = chain.apply([transaction(chain, fields)]);
  const contract = chain.deploy({ contract: 'scam', creator: stranger });
  const spam = [sender, 0, 256, 'x'.repeat(1000)];
  for (let i = 0; i < 25; i++) call(chain, stranger, contract, PAY_OFTEN, spam);

  const network = running.NetworkService.getInstance('zun-mainnet');
  await expect(findWithSameLease([transaction(chain, fields)], network)).resolves.toMatchObject({
    transactionId: sent!.id,
  });
});
