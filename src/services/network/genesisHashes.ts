import { zunGenesisHash } from '@/platform/environment';
import { NetworkId } from './networks';

/** In Base64. Every transaction contains its network's genesis hash. */
export const genesisHashes: Readonly<Record<NetworkId, string>> = {
  [NetworkId.ZUN_MAINNET]: zunGenesisHash,
  [NetworkId.ALGORAND_MAINNET]: 'wGHE2Pwdvd7S12BL5FaOP20EGYesN73ktiC1qzkkit8=',
};

/** Undefined for a network that the wallet doesn't support. */
export function networkOfGenesisHash(base64: string): NetworkId | undefined {
  return Object.values(NetworkId).find((id) => genesisHashes[id] === base64);
}

/** The CAIP-2 chain id, which contains the first 32 characters of the hash in Base64url. */
export const chainIdOfGenesisHash = (base64: string): string =>
  `algorand:${base64.slice(0, 32).replace(/\+/g, '-').replace(/\//g, '_')}`;

export const chainIdOf = (networkId: NetworkId): string =>
  chainIdOfGenesisHash(genesisHashes[networkId]);
