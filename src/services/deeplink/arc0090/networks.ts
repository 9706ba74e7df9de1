import { genesisHashes } from '@/services/network/genesisHashes';
import { AVAILABLE_NETWORKS, NetworkId } from '@/services/network/networks';
import type { Arc0090Authority, Arc0090Scheme } from './types';

const { ZUN_MAINNET, ALGORAND_MAINNET } = NetworkId;

const aliases = new Map<string, NetworkId>([
  ['mainnet', ZUN_MAINNET],
  ['zun-mainnet', ZUN_MAINNET],
  ['zunmain-v1.0', ZUN_MAINNET],
  ['zun', ZUN_MAINNET],
  ['algorand-mainnet', ALGORAND_MAINNET],
  ['algorand', ALGORAND_MAINNET],
]);

/** Nothing for a network that the wallet doesn't have. Such a link must not run on another. */
export function resolveNetworkFromAuthority(
  authority: Arc0090Authority,
  scheme: Arc0090Scheme,
): NetworkId | undefined {
  if (authority.type === 'none') return scheme === 'algorand' ? ALGORAND_MAINNET : ZUN_MAINNET;
  if (authority.type === 'network-alias') return aliases.get(authority.value.toLowerCase());
  return AVAILABLE_NETWORKS.find((id) => genesisTexts(id).includes(authority.value));
}

/** The whole hash, as the standard writes it, and the 32 characters that stand in a chain id. */
function genesisTexts(networkId: NetworkId): string[] {
  const whole = genesisHashes[networkId].slice(0, 43).replaceAll('+', '-').replaceAll('/', '_');
  return [whole, whole.slice(0, 32)];
}
