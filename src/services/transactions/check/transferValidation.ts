import { isValidAddress } from '@/utils/codecs/address';
import type { AccountRecord } from '@/services/model/types';
import { getNetworkConfig } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { NodeAccount } from '@/services/network/node/accounts';
import { findSigner } from '@/services/secure/signers';
import { Arc200TransactionService } from '@/services/transactions/create/Arc200TransactionService';
import { Arc72TransactionService } from '@/services/transactions/create/Arc72TransactionService';
import { encodeNote } from '@/services/transactions/create/building';
import { getCauseChain } from '@/utils/errors/errorCauses';
import { withErrorContext } from '@/utils/errors/withErrorContext';
import { RequestFailure } from '@/utils/errors/RequestFailure';
import { isOverloaded } from '@/services/network/api/failures';
import { explainMissingCoins } from '@/services/transactions/refusals';
import { isHolding } from './accountState';
import { explainFailure } from '@/services/transactions/explainFailure';
import {
  SECURITY_CONFIG,
  SECURITY_MESSAGES,
  TransactionTracker,
} from '@/services/transactions/paymentLimits';
import { ANY_COST, costOf, UnusualFeeError } from '@/services/transactions/create/fees';
import {
  buildTransfer,
  determineAssetType,
  getTransactionCacheKey,
} from '@/services/transactions/create/transfers';
import { findEarlier, isReplaceable } from '@/services/transactions/send/prepare/earlier';
import { journal } from '@/services/transactions/send/journal/journal';
import { isOpen } from '@/services/transactions/send/journal/transactionStatus';
import type {
  ContractTransferEstimate,
  TransactionCostEstimate,
  TransactionRequest,
  TransferAssetType,
} from '@/services/transactions/types';

/**
 * Returns error messages for the user, empty if the transfer is possible. Rejects if it can't read which payments were
 * already made.
 */
export async function validateTransfer(
  request: TransactionRequest,
  account: AccountRecord,
): Promise<string[]> {
  const { from, to, amount, networkId } = request;
  // An equal payment may have reduced the balance, and nobody knows. No checks then, so that it can be finished instead
  const identity = { key: getTransactionCacheKey(request) };
  const earlier = findEarlier(await journal.findAll(), identity);
  if (earlier.some((entry) => isOpen(entry) && !isReplaceable(entry, identity))) return [];
  const [limits, balance, authority] = await Promise.all([
    TransactionTracker.validateNewTransaction(from, to, amount),
    validateBalance(request),
    validateAuthority(account, networkId),
  ]);
  return [
    ...limits,
    ...(isValidAddress(from) ? [] : ['Invalid sender address']),
    ...(isValidAddress(to) ? [] : ['Invalid recipient address']),
    ...validateAmount(request),
    ...validateNote(request.note),
    ...balance,
    ...authority,
  ];
}

function validateAmount(request: TransactionRequest): string[] {
  const { amount, assetType, assetId, networkId } = request;
  const messages: string[] = [];
  if (assetType !== 'arc72' && assetType !== 'zun' && amount <= 0n)
    messages.push('Amount must be greater than 0');
  if (amount < 0n) messages.push('Amount cannot be negative');
  if (assetId) {
    const minimum = SECURITY_CONFIG.MIN_ASSET_TRANSACTION;
    if (amount < minimum) messages.push(`Minimum asset transaction amount is ${minimum} units`);
  } else if (
    determineAssetType(request) === 'zun' &&
    amount < SECURITY_CONFIG.MIN_ZUN_TRANSACTION
  ) {
    messages.push(
      SECURITY_MESSAGES.DUST_ATTACK(NetworkService.getInstance(networkId).getCurrentNetworkId()),
    );
  }
  return messages;
}

/** Nodes accept 1024 bytes, and the note of a payment before a contract call starts with a few words of our own. */
const MAX_NOTE_BYTES = 1000;

function validateNote(note?: string): string[] {
  const length = encodeNote(note)?.length ?? 0;
  return length > MAX_NOTE_BYTES
    ? [`Note is too long: ${length} bytes, and at most ${MAX_NOTE_BYTES} are possible`]
    : [];
}

async function validateBalance(request: TransactionRequest): Promise<string[]> {
  try {
    const network = NetworkService.getInstance(request.networkId).pinned();
    const type = determineAssetType(request);
    const account = await network.getNodeAccount(request.from, { holdings: type === 'asa' });
    const check = balanceChecks[type] ?? balanceChecks.zun;
    return await check(request, account, network);
  } catch (error) {
    console.warn('[TransactionService] Failed to validate a balance:', error);
    return [explainCheckFailure(error, 'Your balance could not be checked. Try again later.')];
  }
}

/** Names problems with the network as such, so that the user isn't worried about the balance. */
function explainCheckFailure(error: unknown, otherwise: string): string {
  const known = getCauseChain(error).find(
    (cause) =>
      cause instanceof UnusualFeeError || cause instanceof RequestFailure || isOverloaded(cause),
  );
  return known ? explainFailure(known) : otherwise;
}

type BalanceCheck = (
  request: TransactionRequest,
  account: NodeAccount,
  network: NetworkService,
) => Promise<string[]>;

const balanceChecks: Record<TransferAssetType, BalanceCheck> = {
  async zun(request, account, network) {
    const { total } = await estimateTransferCost(request);
    return [
      ...(account.amount < total ? [`Insufficient ${coinOf(network)} balance`] : []),
      ...refuseIfMissing(
        account,
        total,
        network,
        'Transaction would violate minimum balance requirement',
      ),
    ];
  },

  async asa(request, account, network) {
    const { amount, assetId } = request;
    const holding = account.holdings.find((held) => held.assetId === assetId);
    return [
      ...(!holding ? ['ASA not found in account'] : []),
      ...(holding && holding.amount < amount ? ['Insufficient ASA balance'] : []),
      ...(assetId ? await validateOptIn(request.to, assetId, network) : []),
      ...refuseIfMissing(
        account,
        (await estimateTransferCost(request)).fee,
        network,
        `Insufficient ${coinOf(network)} balance for transaction fee`,
      ),
    ];
  },

  async arc200({ from, to, amount, contractId = 0, note, networkId }, account, network) {
    if (!contractId) return ['Contract ID is required for ARC-200 transfers'];
    const balance = await Arc200TransactionService.balanceOf(from, contractId, network);
    if (balance === undefined) return ['Your token balance could not be checked. Try again later.'];
    return [
      ...(balance === 0n ? ['ARC-200 token not found in account'] : []),
      ...(balance > 0n && balance < amount ? ['Insufficient ARC-200 token balance'] : []),
      ...(await validateContractCost(
        'ARC-200',
        account,
        network,
        Arc200TransactionService.estimateArc200TransferCost({ to, contractId, note, networkId }),
      )),
    ];
  },

  async arc72({ from, contractId, tokenId, note, networkId }, account, network) {
    if (!contractId) return ['Contract ID is required for ARC-72 transfers'];
    if (tokenId === undefined) return ['Token ID is required for ARC-72 transfers'];
    const owner = await Arc72TransactionService.findOwner(contractId, tokenId, from, network);
    if (owner && owner !== from) return ['This NFT belongs to another account'];
    const estimate = Arc72TransactionService.estimateArc72TransferCost({ note, networkId });
    return validateContractCost('ARC-72', account, network, estimate);
  },
};

const coinOf = (network: NetworkService) =>
  getNetworkConfig(network.getCurrentNetworkId()).nativeToken;

/** An account can't spend its minimum balance, so the user may seem to have enough. */
function refuseIfMissing(
  account: NodeAccount,
  cost: bigint,
  network: NetworkService,
  message: string,
): string[] {
  const missing = explainMissingCoins(account, cost, network.getCurrentNetworkId());
  return missing ? [message, missing] : [];
}

async function validateContractCost(
  kind: string,
  account: NodeAccount,
  network: NetworkService,
  estimate: Promise<ContractTransferEstimate>,
): Promise<string[]> {
  try {
    const { total } = await estimate;
    const message = `Insufficient ZUN balance for ${kind} transfer fees and MBR`;
    return refuseIfMissing(account, total, network, message);
  } catch (error) {
    return [explainCheckFailure(error, `Failed to estimate ${kind} transfer cost`)];
  }
}

async function validateOptIn(
  recipient: string,
  assetId: number,
  network: NetworkService,
): Promise<string[]> {
  try {
    if (await isHolding(recipient, assetId, network.getCurrentNetworkId())) return [];
  } catch (error) {
    console.warn("[TransactionService] Failed to read the recipient's balance:", error);
    return [];
  }
  const asset = await describeAsset(assetId, network);
  return [
    `Recipient must opt-in to receive ${asset}. The recipient needs to add this asset to their account before they can receive it.`,
  ];
}

async function describeAsset(assetId: number, network: NetworkService): Promise<string> {
  const asset = (await network.getAssetParameters([assetId])).get(assetId);
  const name = asset?.name || asset?.unitName;
  return name ? `${name} (Asset ID: ${assetId})` : `Asset ID ${assetId}`;
}

async function validateAuthority(
  { address }: AccountRecord,
  networkId?: TransactionRequest['networkId'],
): Promise<string[]> {
  const { cannotSignReason } = await findSigner(address, networkId);
  return cannotSignReason
    ? [`You do not have the necessary signing authority for this account. ${cannotSignReason}`]
    : [];
}

export function estimateTransferCost(
  request: TransactionRequest,
): Promise<TransactionCostEstimate> {
  return withErrorContext('Cost estimation failed', async () => {
    const { contractId, tokenId, ...transfer } = request;
    switch (determineAssetType(request)) {
      case 'arc72': {
        if (!contractId || tokenId === undefined)
          throw new Error('Contract ID and Token ID are required for ARC-72 cost estimation');
        const { total } = await Arc72TransactionService.estimateArc72TransferCost(transfer);
        return { fee: total, total };
      }
      case 'arc200':
        if (!contractId) throw new Error('Contract ID is required for ARC-200 cost estimation');
        return Arc200TransactionService.estimateArc200TransferCost({ ...transfer, contractId });
      default:
        return estimateNativeTransferCost(transfer);
    }
  });
}

/** The largest amount that a transaction can contain. A larger one is reported by the balance check. */
const MAX_AMOUNT = 2n ** 64n - 1n;

/**
 * The cost of a payment or an ASA transfer. The transaction is built for this, as on a busy network the fee depends on
 * its size. The recipient may not be known yet.
 */
async function estimateNativeTransferCost(
  request: TransactionRequest,
): Promise<TransactionCostEstimate> {
  const { from, to, amount, assetId } = request;
  const positiveAmount = amount > 0n ? amount : 1n;
  const built = await buildTransfer({
    ...request,
    assetType: assetId ? 'asa' : 'zun',
    to: isValidAddress(to) ? to : from,
    amount: positiveAmount < MAX_AMOUNT ? positiveAmount : MAX_AMOUNT,
    maxCost: ANY_COST,
  });
  const fee = costOf(built);
  return { fee, total: assetId ? fee : amount + fee };
}
