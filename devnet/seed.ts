import { createAsset, fund, giveAsset } from './actions.ts';
import { createToken, mintToken } from './contractActions.ts';
import { person } from './people.ts';
import type { World } from './world.ts';

/** The people who live on the devnet; `GET /` lists them with their recovery phrases. */
export const people = ['alice', 'bob', 'carol', 'dave'].map(person);

const coins = 1_000_000n;

export function seedPeople(world: World): void {
  const { zun, algorand } = world.chains;
  for (const { address } of people) {
    fund(zun, address, 1_000n * coins, { note: 'Welcome' });
    fund(algorand, address, 250n * coins, { note: 'Welcome' });
  }
  const [alice, bob] = people as [(typeof people)[0], (typeof people)[0]];

  const usdc = createAsset(algorand, {
    id: 31566704,
    name: 'USDC',
    unitName: 'USDC',
    decimals: 6,
    total: 2n ** 63n,
  });
  const bridged = createAsset(zun, {
    id: 302190,
    name: 'Aramid USDC',
    unitName: 'aUSDC',
    decimals: 6,
    total: 2n ** 63n,
  });
  giveAsset(algorand, usdc, alice.address, 120_500_000n);
  giveAsset(zun, bridged, alice.address, 75_250_000n);
  giveAsset(zun, bridged, bob.address, 10_000_000n);

  const token = createToken(zun, { id: 395614, name: 'Aramid USDC', symbol: 'aUSDC', decimals: 6 });
  mintToken(zun, token, alice.address, 42_000_000n);
}
