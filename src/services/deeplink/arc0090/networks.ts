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

/** Undefined for a network that the wallet doesn't support. Such a link must not be used on another network. */
export function resolveNetworkFromAuthority(
  authority: Arc0090Authority,
  scheme: Arc0090Scheme,
): NetworkId | undefined {
  if (authority.type === 'none') return scheme === 'algorand' ? ALGORAND_MAINNET : ZUN_MAINNET;
  if (authority.type === 'network-alias') return aliases.get(authority.value.toLowerCase());
  return AVAILABLE_NETWORKS.find((id) => genesisHashForms(id).includes(authority.value));
}

/**
 * The genesis hash in both accepted forms: the whole hash in base64url, and its first 32 characters as in a chain id.
 */
function genesisHashForms(networkId: NetworkId): string[] {
  const hash = genesisHashes[networkId].slice(0, 43).replaceAll('+', '-').replaceAll('/', '_');
  return [hash, hash.slice(0, 32)];
}
