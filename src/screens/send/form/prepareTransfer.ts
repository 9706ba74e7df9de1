import { TransactionService } from '@/services/transactions/TransactionService';
import type { TransactionRequest } from '@/services/transactions/types';
import { toDecimalText } from '@/utils/numbers/decimalAmount';
import { NetworkService } from '@/services/network/NetworkService';
import { NFTService } from '@/services/nft/NFTService';
import type { NFTToken } from '@/services/nft/types';
import type { TransactionConfirmationRouteParams } from '@/navigation/routes';
import { kindOf } from './assetOptions';
import { type Draft, estimateFee, toRequest } from './draft';

/** What stands in the way of a payment, as a dialog says it. */
export class Refusal extends Error {
  constructor(
    message: string,
    readonly title = 'Error',
  ) {
    super(message);
  }
}

/** Checks a payment and gives what its confirmation needs to know; fails with a `Refusal`. */
export async function prepareTransfer(draft: Draft): Promise<TransactionConfirmationRouteParams> {
  const { account, recipient, nft, note, fee } = draft;
  if (!account) throw new Refusal('Wallet not loaded');
  if (!draft.maySend) {
    throw new Refusal(
      'Watch accounts are read-only and cannot send transactions. Switch to a standard account to send funds.',
      'Cannot Send from Watch Account',
    );
  }
  if (!recipient.text) throw new Refusal('Please enter recipient address or name');
  if (recipient.isResolving) throw new Refusal('Resolving recipient name...', 'Please wait');
  if (!recipient.address) {
    throw new Refusal(recipient.error ?? 'Invalid recipient address or name');
  }
  const content = nft ? describeNft(nft) : describeTokens(draft);

  const request = toRequest(draft)!;
  const [problems, estimate, decimals] = await Promise.all([
    TransactionService.validateTransaction(request, account),
    estimateFee(request),
    request.assetType === 'arc72' ? 0 : readDecimals(request),
  ]);
  if (problems.length > 0) throw new Refusal(problems.join('\n'), 'Transaction Error');
  if (decimals !== content.assetDecimals) {
    const message = `How ${content.assetSymbol} is divided could not be made sure, and another amount could leave than you typed. Look at the amount and try again.`;
    throw new Refusal(message, 'Transaction Error');
  }
  return {
    recipient: recipient.address,
    recipientName: recipient.name ?? recipient.label,
    note: note || undefined,
    estimatedFee: Number(estimate.fee ?? fee),
    fromAccount: account,
    ...content,
  };
}

const readDecimals = ({ from, assetId = 0, contractId, networkId }: TransactionRequest) =>
  NetworkService.getInstance(networkId).getDecimals(contractId ?? assetId, from);

type Content = Omit<
  TransactionConfirmationRouteParams,
  'recipient' | 'recipientName' | 'note' | 'estimatedFee' | 'fromAccount'
>;

function describeNft(nft: NFTToken): Content {
  const { contractId, tokenId, networkId, imageUrl } = nft;
  if (!networkId) throw new Refusal('NFT is missing network information');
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

function describeTokens({ amount, amountError, option, mappingId }: Draft): Content {
  if (!amount) throw new Refusal(amountError ?? 'Please enter a valid amount');
  if (!option) throw new Refusal('Asset not selected');
  const { assetId, contractId, decimals, symbol, networkId, imageUrl } = option;
  return {
    amount: toDecimalText(amount, decimals),
    assetSymbol: symbol,
    assetType: kindOf(option),
    assetDecimals: decimals,
    assetId: assetId || undefined,
    contractId,
    networkId,
    assetImageUrl: imageUrl,
    mappingId,
  };
}
