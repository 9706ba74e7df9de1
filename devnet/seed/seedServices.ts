import { approveToken, createToken, mintToken } from '../contractActions.ts';
import { person } from '../people.ts';
import type { TokenInfo, World } from '../world.ts';
import { alice, bob, carol } from './inhabitants.ts';

/** Adds names, prices, pictures and allowances. Dave has no name. */
export function seedServices(world: World): void {
  for (const [id, info] of Object.entries(zunTokens)) world.tokens.zun.set(Number(id), info);
  for (const [id, info] of Object.entries(algorandTokens))
    world.tokens.algorand.set(Number(id), info);
  for (const [name, metadata] of Object.entries(profiles))
    world.names.set(`${name}.zun`, {
      name: `${name}.zun`,
      address: person(name).address,
      metadata: { avatar: `/pictures/${name}`, ...metadata },
    });
  seedAllowances(world);
}

const token = (name: string, price: number, verified = true): TokenInfo => ({
  imageUrl: `/marks/${name}`,
  price,
  verified,
});

const zunTokens: Record<number, TokenInfo> = {
  0: { price: 0.0042 },
  302189: token('algo', 0.21),
  413153: token('algo', 0.21),
  302190: token('usdc', 1),
  395614: token('usdc', 1),
  302193: token('eth', 2600),
  40266690: token('unit', 0.85),
  420069: token('unit', 0.85),
  40200001: token('stardust', 0.000031, false),
  40200077: token('pearl', 0.5),
};

const algorandTokens: Record<number, TokenInfo> = {
  0: { price: 0.21 },
  31566704: { price: 1 },
  230946361: { price: 0.00044 },
  2144886520: { price: 0.0042 },
  2591862562: { price: 0.85 },
};

const profiles: Record<string, Record<string, string>> = {
  alice: { bio: 'Paints with light', twitter: '@alice', website: 'alice.example' },
  bob: { bio: 'Builds boats', location: 'Harbour', 'com.github': 'bob' },
  carol: {},
};

/**
 * What Alice can claim: Stardust (18 decimals) from Bob, Pearls, of which she has none yet, from Bob and Carol, and
 * UNIT from Carol, who has less than she approved.
 */
function seedAllowances({ chains: { zun } }: World): void {
  const whole = 10n ** 18n;
  const id = createToken(zun, { id: 40200001, name: 'Stardust', symbol: 'DUST', decimals: 18 });
  mintToken(zun, id, bob, 5_000_000n * whole);
  mintToken(zun, id, alice, 1_234_567_890_123_456_789_012_345n);
  approveToken(zun, id, bob, alice, 250_000n * whole);

  const pearl = createToken(zun, { id: 40200077, name: 'Pearl', symbol: 'PEARL', decimals: 6 });
  for (const owner of [bob, carol]) mintToken(zun, pearl, owner, 100_000_000n);
  approveToken(zun, pearl, bob, alice, 40_000_000n);
  approveToken(zun, pearl, carol, alice, 12_345_678n);
  approveToken(zun, 420069, carol, alice, 500_000_000n);
}
