import type { NetworkId } from '@/services/network/networks';

/** What an amount is an amount of; the id of the native coin is 0. */
export interface Token {
  kind: 'native' | 'asa' | 'arc200';
  id: number;
}

export const nativeCoin: Token = { kind: 'native', id: 0 };

/** Base units. Whoever shows it finds out the token's symbol and decimals. */
export interface TokenAmount {
  amount: bigint;
  token: Token;
}

export interface Nft {
  contractId: number;
  /** Absent for all that the account has of the contract's. */
  tokenId?: bigint;
}

export interface Detail {
  label: string;
  value: string | TokenAmount | { address: string };
}

/** What its signer may regret. It is shown where nobody can miss it, the address in full. */
export interface Risk {
  title: string;
  explanation: string;
  amount?: TokenAmount;
  address?: string;
}

/** What is particular to a transaction's type. */
export interface Description {
  title: string;
  to?: string;
  /** What it moves, if anything. */
  amount?: TokenAmount;
  /** Who loses it, where that is not the sender. */
  takenFrom?: string;
  details?: Detail[];
  risks?: Risk[];
}

/** One transaction as a person reads it before signing. */
export interface TransactionSummaryItem extends Description {
  /** "pay", "appl" and so on. */
  type: string;
  from: string;
  details: Detail[];
  risks: Risk[];
  /** Base units of the native coin. */
  fee: bigint;
  note?: string;
  /** By the genesis hash that it names; nothing for a network that the wallet doesn't know. */
  networkId?: NetworkId;
  /** The account that reviews it is the sender, and is not asked to leave it unsigned. */
  isOwn: boolean;
  /** The account sends it too, in the group of one that it signs now: it was signed before, or will be. */
  isSignedApart?: boolean;
  /** Sent to itself at the end of a group, which fails as a whole unless the account has the amount by then. */
  isKept?: boolean;
}
