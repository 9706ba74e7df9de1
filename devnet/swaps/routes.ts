import { HttpError } from '../http/routes.ts';
import type { Routes } from '../http/routes.ts';
import type { NetworkKey } from '../networks.ts';
import type { World } from '../world.ts';
import { deflexRoutes } from './deflex.ts';
import { movePrice } from './pools.ts';
import { snowballRoutes } from './snowball.ts';
import { attackNames } from './attacks.ts';
import type { Provider, AttackName } from './attacks.ts';
import { openWrappedPool } from './wrapping.ts';

/** Both networks' swap providers, and the controls for prices and attacks. */
export function swapRoutes(world: World): Routes {
  const providers: Record<NetworkKey, Provider> = {
    zun: { world, chain: world.chains.zun },
    algorand: { world, chain: world.chains.algorand },
  };
  function providerOf(network: NetworkKey = 'zun'): Provider {
    if (!providers[network]) throw new HttpError(400, `There is no network ${network}`);
    return providers[network];
  }
  return {
    ...snowballRoutes(providers.zun),
    ...deflexRoutes(providers.algorand),
    'POST /control/pools'(request) {
      const { network, token, factor } = request.json<{
        network?: NetworkKey;
        token: number;
        factor: number;
      }>();
      if (!(factor > 0)) throw new HttpError(400, 'The factor must be above 0');
      movePrice(providerOf(network).chain, token, factor);
    },
    'POST /control/swaps'(request) {
      const { network, attack, wrapsCoin, padsGroups } = request.json<{
        network?: NetworkKey;
        attack?: AttackName;
        wrapsCoin?: boolean;
        padsGroups?: boolean;
      }>();
      if (attack && !attackNames.includes(attack))
        throw new HttpError(400, `There is no attack ${attack}`);
      const provider = providerOf(network);
      if (wrapsCoin) openWrappedPool(provider.chain, 302190);
      Object.assign(provider, { attack, wrapsCoin, padsGroups });
    },
  };
}
