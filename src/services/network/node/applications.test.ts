import { Algodv2, Indexer } from 'algosdk';

import { balanceBox } from '~/devnet/chain/contracts/arc200';
import { type Devnet, startDevnet } from '~/devnet/devnet';
import { alice } from '~/devnet/seed/inhabitants';
import { tokenBalance, tokens } from '~/devnet/tokens';
import { readApplication, readBox } from './applications';

let devnet: Devnet;
beforeAll(async () => (devnet = await startDevnet()));
afterAll(() => devnet.close());

test("an ARC-200 token's supply and balances are read as numbers, and its name as text", async () => {
  const chain = devnet.world.chains.zun;
  const balanceOf = (id: number) => tokenBalance(chain, id, alice);
  const token = tokens(chain).find(({ contractId }) => balanceOf(contractId))!;
  const clients = {
    getAlgodClient: () => new Algodv2('', `${devnet.url}/zun/algod`, new URL(devnet.url).port),
    getIndexerClient: () => new Indexer('', `${devnet.url}/zun/indexer`, new URL(devnet.url).port),
  };
  const { globalState } = await readApplication(clients, token.contractId);
  expect(globalState.get('totalSupply')).toBe(token.totalSupply);
  expect(globalState.get('name')).toBe(token.name);
  const box = Buffer.from(balanceBox(alice), 'latin1');
  expect(await readBox(clients, token.contractId, box)).toBe(balanceOf(token.contractId));
});
