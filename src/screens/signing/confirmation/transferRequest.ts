import type { NetworkId } from '@/services/network/networks';
import { previewRequest } from '@/services/transactions/create/previewRequest';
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

/** Returns base units, or undefined if the text is not a valid amount. For NFTs the amount is always 0. */
export function convertAmountToBaseUnits(transfer: Transfer): bigint | undefined {
  const { assetType, amount, assetDecimals } = transfer;
  if (assetType === 'arc72') return 0n;
  return toBaseUnits(amount, assetDecimals || (assetType === 'zun' ? NATIVE_DECIMALS : 0));
}

/** The amount plus the fee. Only for the native coin, because other assets have another unit than the fee. */
export function formatTotal(transfer: Transfer): string | undefined {
  const amount = convertAmountToBaseUnits(transfer);
  if (transfer.assetType !== 'zun' || amount === undefined) return undefined;
  return formatCoins(amount + BigInt(transfer.estimatedFee));
}

/** Throws if the amount is invalid, so that no other amount than the shown one is signed. */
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

/** The transactions that will be signed, for their review. None if the amount is invalid. */
export const previewTransfer = (transfer: Transfer, networkId: NetworkId): string[] =>
  convertAmountToBaseUnits(transfer) === undefined
    ? []
    : previewRequest(
        toSigningRequest(transfer, networkId),
        networkId,
        BigInt(transfer.estimatedFee),
      );
