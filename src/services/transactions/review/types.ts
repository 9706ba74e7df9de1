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

export interface Detail {
  label: string;
  value: string | TokenAmount | { address: string };
}

/** A warning for the signer. It is shown prominently, with the full address. */
export interface Risk {
  title: string;
  explanation: string;
  amount?: TokenAmount;
  address?: string;
}

/** The part of a summary that depends on the transaction's type. */
export interface Description {
  title: string;
  to?: string;
  amount?: TokenAmount;
  /** The account that loses the amount, if it isn't the sender. */
  takenFrom?: string;
  details?: Detail[];
  risks?: Risk[];
}

/** The summary of a transaction that the user reads before signing. */
export interface TransactionSummaryItem extends Description {
  /** "pay", "appl" and so on. */
  type: string;
  from: string;
  details: Detail[];
  risks: Risk[];
  /** Base units of the native coin. */
  fee: bigint;
  note?: string;
  /** Determined by the genesis hash. Absent if the wallet doesn't know the network. */
  networkId?: NetworkId;
  /** The reviewing account is the sender and is asked to sign it. */
  isOwn: boolean;
  /**
   * The account is the sender, but signs it in another request. It belongs to the group of a transaction signed now.
   */
  isSignedSeparately?: boolean;
  /** A transfer to itself at the end of a group. The group fails if the account has less than the amount by then. */
  isBalanceGuard?: boolean;
}
