import { mintCoins, TREASURY } from './actions.ts';
import { Backend } from './backend/Backend.ts';
import { Chain } from './chain/Chain.ts';
import { SoftwareLedger } from './ledger/SoftwareLedger.ts';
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

/** What services say of a token beside what the chain knows. */
export interface TokenInfo {
  imageUrl?: string;
  /** USD for one whole token */
  price?: number;
  verified?: boolean;
}

/** What an NFT's metadata file says: name, description, image, properties and whatever else. */
export type NftMetadata = Record<string, unknown>;

/** The state that every service of the devnet reads and writes. */
export interface World {
  chains: Record<NetworkKey, Chain>;
  /** Names by their full text in lower case */
  names: Map<string, NameRecord>;
  /** By asset or contract id; 0 is the native coin */
  tokens: Record<NetworkKey, Map<number, TokenInfo>>;
  /** Metadata files by the address that the NFT's contract gives */
  nftMetadata: Map<string, NftMetadata>;
  /** Messages, push subscriptions, and what has been pushed */
  backend: Backend;
  /** A hardware wallet on the desk */
  ledger: SoftwareLedger;
  /** What has been published over the air, listed and revoked */
  updates: Updates;
  /** New accounts get some money when a client first reads them */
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
    ledger: new SoftwareLedger(),
    updates: new Updates(),
    welcome: true,
  };
}
