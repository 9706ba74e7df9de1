/**
 * The two networks' identities. A wallet derives its chain ids from the genesis hashes:
 * "algorand:" and the first 32 characters of the hash in base64url.
 */
export type NetworkKey = 'zun' | 'algorand';

export interface Network {
  key: NetworkKey;
  /** Symbol of the native coin */
  coin: string;
  genesisId: string;
  /** 32 bytes in base64 */
  genesisHash: string;
  /** The first round that transactions can have */
  firstRound: number;
  /** The first id given to an asset or application made without a chosen id */
  firstId: number;
}

export const networks: Record<NetworkKey, Network> = {
  zun: {
    key: 'zun',
    coin: 'ZUN',
    genesisId: 'zunmain-v1.0',
    genesisHash: 'io4eR55+Nqe3vhIQnX+3Fs7fUgzb7yrOeekNy5LRSbI=',
    firstRound: 9_000_000,
    firstId: 41_000_000,
  },
  algorand: {
    key: 'algorand',
    coin: 'ALGO',
    genesisId: 'mainnet-v1.0',
    genesisHash: 'wGHE2Pwdvd7S12BL5FaOP20EGYesN73ktiC1qzkkit8=',
    firstRound: 52_000_000,
    firstId: 3_200_000_000,
  },
};
