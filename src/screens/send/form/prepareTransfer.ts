import { TransactionService } from '@/services/transactions/TransactionService';
import type { TransactionRequest } from '@/services/transactions/types';
import { toDecimalText } from '@/utils/numbers/decimalAmount';
import { NetworkService } from '@/services/network/NetworkService';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import type { TransactionConfirmationRouteParams } from '@/navigation/routes';
import { transferKind } from './assetOptions';
import { type Draft, estimateFee, toRequest } from './draft';

/** Why a payment can't be made, with the texts of its dialog. */
export class InvalidPaymentError extends Error {
  constructor(
    message: string,
    readonly title = 'Error',
  ) {
    super(message);
  }
}

/** Validates a payment and returns the parameters of its confirmation screen. Throws `InvalidPaymentError`. */
export async function prepareTransfer(draft: Draft): Promise<TransactionConfirmationRouteParams> {
  const { account, recipient, nft, note, fee } = draft;
  if (!account) throw new InvalidPaymentError('Wallet not loaded');
  if (!draft.canSend) {
    throw new InvalidPaymentError(
      'Watch accounts are read-only and cannot send transactions. Switch to a standard account to send funds.',
      'Cannot Send from Watch Account',
    );
  }
  if (!recipient.text) throw new InvalidPaymentError('Please enter recipient address or name');
  if (recipient.isResolving)
    throw new InvalidPaymentError('Resolving recipient name...', 'Please wait');
  if (!recipient.address) {
    throw new InvalidPaymentError(recipient.error ?? 'Invalid recipient address or name');
  }
  const asset = nft ? nftParams(nft) : tokenParams(draft);

  const request = toRequest(draft)!;
  const [problems, estimate, decimals] = await Promise.all([
    TransactionService.validateTransaction(request, account),
    estimateFee(request),
    request.assetType === 'arc72' ? 0 : readDecimals(request),
  ]);
  if (problems.length > 0) throw new InvalidPaymentError(problems.join('\n'), 'Transaction Error');
  if (decimals !== asset.assetDecimals) {
    const message = `How ${asset.assetSymbol} is divided could not be made sure, and another amount could leave than you typed. Look at the amount and try again.`;
    throw new InvalidPaymentError(message, 'Transaction Error');
  }
  return {
    recipient: recipient.address,
    recipientName: recipient.name ?? recipient.label,
    note: note || undefined,
    notice: draft.notice,
    estimatedFee: Number(estimate.fee ?? fee),
    fromAccount: account,
    ...asset,
  };
}

const readDecimals = ({ from, assetId = 0, contractId, networkId }: TransactionRequest) =>
  NetworkService.getInstance(networkId).getDecimals(contractId ?? assetId, from);

type AssetParams = Omit<
  TransactionConfirmationRouteParams,
  'recipient' | 'recipientName' | 'note' | 'notice' | 'estimatedFee' | 'fromAccount'
>;

function nftParams(nft: NFTToken): AssetParams {
  const { contractId, tokenId, networkId, imageUrl } = nft;
  if (!networkId) throw new InvalidPaymentError('NFT is missing network information');
  return {
    amount: '1',
    assetSymbol: NFTService.getDisplayName(nft),
    assetType: 'arc72',
    assetDecimals: 0,
    contractId,
    tokenId,
    nftToken: nft,
    networkId,
    assetImageUrl: imageUrl,
  };
}

function tokenParams({ amount, amountError, option, mappingId }: Draft): AssetParams {
  if (!amount) throw new InvalidPaymentError(amountError ?? 'Please enter a valid amount');
  if (!option) throw new InvalidPaymentError('Asset not selected');
  const { assetId, contractId, decimals, symbol, networkId, imageUrl } = option;
  return {
    amount: toDecimalText(amount, decimals),
    assetSymbol: symbol,
    assetType: transferKind(option),
    assetDecimals: decimals,
    assetId: assetId || undefined,
    contractId,
    networkId,
    assetImageUrl: imageUrl,
    mappingId,
  };
}
