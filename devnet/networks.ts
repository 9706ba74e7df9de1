export type NetworkKey = 'zun' | 'algorand';

export interface Network {
  key: NetworkKey;
  /** Symbol of the native coin */
  coin: string;
  genesisId: string;
  /** 32 bytes in base64 */
  genesisHash: string;
  firstRound: number;
  /** The first id for assets and applications that are created without a given id */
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
