export interface TransactionVerificationProps {
  fromAddress: string;
  /** The address whose key signs; shown only when it is another than the sender. */
  signingAddress?: string;
  recipient: string;
  recipientLabel?: string;
  /** Whole units, as text. */
  amount: string;
  assetSymbol: string;
  assetId?: number;
  /** Base units of the native coin. */
  fee: number | bigint;
  /** Whole units of the native coin. */
  total?: string;
  note?: string;
  networkToken?: string;
  isZunTransaction?: boolean;
  isLedgerSigner?: boolean;
  canSign: boolean;
  isNftTransfer?: boolean;
  nftToken?: { tokenId: string; imageUrl?: string; metadata?: { name?: string } };
  assetImageUrl?: string;
  networkName?: string;
  networkColor?: string;
}

export function TransactionVerification(props: TransactionVerificationProps) {
  return null;
}
