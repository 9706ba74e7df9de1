import { approveToken, createToken, mintToken } from '../contractActions.ts';
import { person } from '../people.ts';
import type { TokenInfo, World } from '../world.ts';

/** What the wallet's services add to the chains' people and tokens. Dave has no name. */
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
  seedAllowance(world);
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

/** Bob lets Alice take some of his tokens, which have as many decimals as tokens can have in practice. */
function seedAllowance({ chains: { zun } }: World): void {
  const [alice, bob] = [person('alice').address, person('bob').address];
  const whole = 10n ** 18n;
  const id = createToken(zun, { id: 40200001, name: 'Stardust', symbol: 'DUST', decimals: 18 });
  mintToken(zun, id, bob, 5_000_000n * whole);
  mintToken(zun, id, alice, 1_234_567_890_123_456_789_012_345n);
  approveToken(zun, id, bob, alice, 250_000n * whole);
}
