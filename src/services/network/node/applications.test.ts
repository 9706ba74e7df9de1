import { Algodv2, Indexer } from 'algosdk';

import { balanceBox } from '~/devnet/chain/contracts/arc200';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { person } from '~/devnet/people';
import { alice } from '~/devnet/seed/inhabitants';
import { giveManyAssets } from '~/devnet/seed/manyAssets';
import { tokenBalance, tokens } from '~/devnet/tokens';
import { readApplication, readBox, readLocalState } from './applications';

let devnet: Devnet;
beforeAll(async () => (devnet = await startDevnet()));
afterAll(() => devnet.close());

const clients = {
  getAlgodClient: () => new Algodv2('', `${devnet.url}/zun/algod`, new URL(devnet.url).port),
  getIndexerClient: () => new Indexer('', `${devnet.url}/zun/indexer`, new URL(devnet.url).port),
};

test("an ARC-200 token's supply and balances are read as numbers, and its name as text", async () => {
  const chain = devnet.world.chains.zun;
  const balanceOf = (id: number) => tokenBalance(chain, id, alice);
  const token = tokens(chain).find(({ contractId }) => balanceOf(contractId))!;
  const { globalState } = await readApplication(clients, token.contractId);
  expect(globalState.get('totalSupply')).toBe(token.totalSupply);
  expect(globalState.get('name')).toBe(token.name);
  const box = Buffer.from(balanceBox(alice), 'latin1');
  expect(await readBox(clients, token.contractId, box)).toBe(balanceOf(token.contractId));
});

test('what an application stores for an account is read, however many assets the account has', async () => {
  const { zun } = devnet.world.chains;
  const { address } = person('collector');
  giveManyAssets(devnet.world, zun, address, 1001);
  for (const [appId, count] of [
    [7, 1n],
    [8, 2n],
  ] as const)
    zun.ledger.optIns.of(address).set(appId, { optedInRound: 1, values: { visits: count } });
  expect(await readLocalState(clients, 8, address)).toEqual(new Map([['visits', 2n]]));
  expect(await readLocalState(clients, 9, address)).toBeUndefined();
});
