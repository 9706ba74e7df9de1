import type { NetworkId } from '@/services/network/networks';
import { MBR_PAYMENT } from '@/services/transactions/create/contractCalls';
import { usualFee } from '@/services/transactions/review/batchRisks';
import type { SigningRequest, TransferRequestType } from '@/services/transactions/types';
import { toBaseUnits } from '@/utils/numbers/decimalAmount';
import { formatCoins } from '@/utils/numbers/formatting';
import type { TransactionConfirmationRouteParams, TransferKind } from '@/navigation/routes';

type Transfer = TransactionConfirmationRouteParams;

const requestTypes: Record<TransferKind, TransferRequestType> = {
  zun: 'zun_transfer',
  asa: 'asa_transfer',
  arc200: 'arc200_transfer',
  arc72: 'arc72_transfer',
};

const NATIVE_DECIMALS = 6;

/** Base units; nothing when the text is no amount. An NFT is moved as a whole, and needs none. */
export function convertAmountToBaseUnits(transfer: Transfer): bigint | undefined {
  const { assetType, amount, assetDecimals } = transfer;
  if (assetType === 'arc72') return 0n;
  return toBaseUnits(amount, assetDecimals || (assetType === 'zun' ? NATIVE_DECIMALS : 0));
}

/** What leaves the account in the native coin. Other assets can't be added to their fee. */
export function writeTotal(transfer: Transfer): string | undefined {
  const amount = convertAmountToBaseUnits(transfer);
  if (transfer.assetType !== 'zun' || amount === undefined) return undefined;
  return formatCoins(amount + BigInt(transfer.estimatedFee));
}

/** A node may lie about its fee. What a contract needs for a new holder is none. */
export const isCostly = ({ contractId, estimatedFee }: Transfer): boolean =>
  BigInt(estimatedFee) > (contractId ? usualFee(2) + MBR_PAYMENT : usualFee(1));

/** Fails rather than sign another amount than the one on screen. */
export function toSigningRequest(transfer: Transfer, networkId: NetworkId): SigningRequest {
  const { fromAccount, recipient, assetId, assetType, contractId, tokenId, note } = transfer;
  const amount = convertAmountToBaseUnits(transfer);
  if (amount === undefined) throw new Error('Invalid amount');
  return {
    type: requestTypes[assetType],
    account: fromAccount,
    transferParams: {
      from: fromAccount.address,
      to: recipient.trim(),
      amount,
      assetId,
      assetType,
      contractId,
      tokenId: tokenId === undefined ? undefined : BigInt(tokenId),
      note: note || undefined,
      networkId,
      maxCost: BigInt(transfer.estimatedFee),
    },
  };
}
