import { createAsset, giveAsset } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import type { World } from '../world.ts';

/** Assets that exist only for accounts with many; ids follow each other from here. */
const FIRST_ID = 900_000_000;

const things = [
  'Anchor',
  'Basil',
  'Comet',
  'Dune',
  'Ember',
  'Fjord',
  'Grove',
  'Harp',
  'Iris',
  'Jade',
];

/** Fills an account with assets of all kinds: with and without price, from 0 to 19 decimals. */
export function giveManyAssets(world: World, chain: Chain, address: string, count: number): void {
  for (let i = 0; i < count; i++) {
    const id = FIRST_ID + i;
    const decimals = [6, 0, 2, 8, 19][i % 5]!;
    if (!chain.ledger.assets.has(id)) {
      const name = `${things[i % things.length]} ${Math.floor(i / things.length) + 1}`;
      const unitName = `${name.slice(0, 3).toUpperCase()}${i}`;
      createAsset(chain, { id, name, unitName, decimals, total: 2n ** 64n - 1n });
      if (i % 3 === 0)
        world.tokens[chain.network.key].set(id, { price: (i + 1) / 100, verified: i % 2 === 0 });
    }
    giveAsset(chain, id, address, BigInt(i + 1) * 10n ** BigInt(Math.min(decimals, 14)));
  }
}
