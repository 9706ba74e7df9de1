import { createAsset, giveAsset } from '../actions.ts';
import type { Chain } from '../chain/Chain.ts';
import type { World } from '../world.ts';

/** The ids of these assets start here. */
const FIRST_ID = 900_000_000;

const names = [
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

/** Gives an account many assets, with and without a price, and with 0 to 19 decimals. */
export function giveManyAssets(world: World, chain: Chain, address: string, count: number): void {
  for (let i = 0; i < count; i++) {
    const id = FIRST_ID + i;
    const decimals = [6, 0, 2, 8, 19][i % 5]!;
    if (!chain.ledger.assets.has(id)) {
      const name = `${names[i % names.length]} ${Math.floor(i / names.length) + 1}`;
      const unitName = `${name.slice(0, 3).toUpperCase()}${i}`;
      createAsset(chain, { id, name, unitName, decimals, total: 2n ** 64n - 1n });
      if (i % 3 === 0)
        world.tokens[chain.network.key].set(id, { price: (i + 1) / 100, verified: i % 2 === 0 });
    }
    giveAsset(chain, id, address, BigInt(i + 1) * 10n ** BigInt(Math.min(decimals, 14)));
  }
}
