import { mintCoins, TREASURY } from './actions.ts';
import { Backend } from './backend/Backend.ts';
import { Chain } from './chain/Chain.ts';
import { SimulatedLedger } from './ledger/SimulatedLedger.ts';
import { networks } from './networks.ts';
import type { NetworkKey } from './networks.ts';
import { Updates } from './Updates.ts';

/** A name of the name service and the profile behind it. */
export interface NameRecord {
  name: string;
  address: string;
  /** Texts by key, such as avatar, bio, location, twitter */
  metadata: Record<string, string>;
}

/** What services add to the data on the chain. */
export interface TokenInfo {
  imageUrl?: string;
  /** USD for one whole token */
  price?: number;
  verified?: boolean;
}

/** The content of an NFT's metadata file: name, description, image, properties and so on. */
export type NftMetadata = Record<string, unknown>;

/** The state that every service of the devnet reads and writes. */
export interface World {
  chains: Record<NetworkKey, Chain>;
  /** Names by their full text in lower case */
  names: Map<string, NameRecord>;
  /** By asset or contract id; 0 is the native coin */
  tokens: Record<NetworkKey, Map<number, TokenInfo>>;
  /** Metadata files by the URI in the NFT's contract */
  nftMetadata: Map<string, NftMetadata>;
  backend: Backend;
  ledger: SimulatedLedger;
  updates: Updates;
  /** Whether new accounts get some coins when a client first reads them */
  welcome: boolean;
}

export function createWorld(): World {
  const chains = { zun: new Chain(networks.zun), algorand: new Chain(networks.algorand) };
  for (const chain of Object.values(chains)) mintCoins(chain, TREASURY, 10n ** 16n);
  return {
    chains,
    names: new Map(),
    tokens: { zun: new Map(), algorand: new Map() },
    nftMetadata: new Map(),
    backend: new Backend(chains.zun),
    ledger: new SimulatedLedger(),
    updates: new Updates(),
    welcome: true,
  };
}
