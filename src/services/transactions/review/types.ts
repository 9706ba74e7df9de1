import type { NetworkId } from '@/services/network/networks';

/** The id of the native coin is 0. */
export interface Token {
  kind: 'native' | 'asa' | 'arc200';
  id: number;
}

export const nativeCoin: Token = { kind: 'native', id: 0 };

/** In base units. The symbol and the decimals are read when it is shown (`readTokenLabels`). */
export interface TokenAmount {
  amount: bigint;
  token: Token;
}

export interface Nft {
  contractId: number;
  /** If absent, all the account's NFTs in this contract are meant. */
  tokenId?: bigint;
}

/** A field of a transaction. An amount is shown in base units where all fields are shown exactly. */
export interface Detail {
  label: string;
  value: string | TokenAmount | { address: string } | { quoted: string };
  /** Nobody can judge it, and it can't change what the transaction does. Shown only among the full details. */
  isTechnical?: boolean;
}

/** A warning for the signer. It is shown prominently, with the full address. */
export interface Risk {
  title: string;
  explanation: string;
  amount?: TokenAmount;
  address?: string;
  /** What the signer may lose. Absent for smaller risks, which are listed last. */
  threatens?: 'account' | 'assets';
}

/** The part of a summary that depends on the transaction's type. */
export interface Description {
  title: string;
  to?: string;
  amount?: TokenAmount;
  nft?: Nft;
  /** The account that loses the amount or the NFT, if it isn't the sender. */
  takenFrom?: string;
  /** The contract of a call that can't be interpreted. */
  calledContract?: number;
  details?: Detail[];
  risks?: Risk[];
}

/** What the user reads about a transaction before signing it. */
export interface TransactionSummaryItem extends Description {
  /** "pay", "appl" and so on. */
  type: string;
  from: string;
  /** Everything that the transaction contains. Each review shows the whole list, but most leave out technical details. */
  details: Detail[];
  risks: Risk[];
  /** Base units of the native coin. */
  fee: bigint;
  /** Determined by the genesis hash. Absent if the wallet doesn't know the network. */
  networkId?: NetworkId;
  /** The reviewing account is the sender and is asked to sign it. */
  isOwn: boolean;
  /**
   * The account is the sender, but signs it in another request. It belongs to the group of a transaction signed now.
   */
  isSignedSeparately?: boolean;
  /** The other accounts of the wallet that it pays. */
  paidAccounts?: string[];
  /** A transfer to itself at the end of a group. The group fails if the account has less than the amount by then. */
  isBalanceGuard?: boolean;
}
