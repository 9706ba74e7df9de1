import { ALGORAND_ZERO_ADDRESS_STRING, bytesToBase64, type Transaction } from 'algosdk';

import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { networkOfGenesisHash } from '@/services/network/genesisHashes';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { getCachedParameters } from '@/services/network/node/assetParameters';
import { disambiguateSymbol } from '@/services/network/tokens/lookalikeNames';
import { symbolOf } from '@/services/network/tokens/symbolOf';
import type { LedgerField } from '@/services/ledger/types';
import { toDecimalText } from '@/utils/numbers/decimalAmount';
import { formatExactAmount, formatExactCoins } from '@/utils/numbers/formatting';

/**
 * What the device must show of a transaction, in its own words. It calls the coin of every network ALGO, and shows most
 * assets in base units, but a few, such as USDC, as "USDC 1.5". Zeros, the address of zeros and the receiver of an opt-in are
 * left out, as the device may not show them.
 */
export function listShownFields(transaction: Transaction): LedgerField[] {
  const { payment, assetTransfer, assetConfig, assetFreeze, applicationCall } = transaction;
  const { keyreg, rekeyTo, sender, genesisHash } = transaction;
  const networkId = genesisHash && networkOfGenesisHash(bytesToBase64(genesisHash));
  const asset = assetTransfer ?? assetConfig ?? assetFreeze;
  const isOptIn = assetTransfer?.amount === 0n && assetTransfer.receiver.equals(sender);
  const fields: [label: string, value: unknown, meaning?: string][] = [
    ['Rekey to', rekeyTo && `WARNING: ${rekeyTo}`],
    ['Receiver', payment?.receiver],
    [
      'Amount',
      payment?.amount && `ALGO ${toDecimalText(payment.amount, 6).replace(/^\d+$/, '$&.0')}`,
      payment && coinsOf(payment.amount, networkId),
    ],
    ['Close to', payment?.closeRemainderTo],
    ['Asset ID', assetTransfer ? `#${assetTransfer.assetIndex}` : asset?.assetIndex],
    [
      'Amount',
      assetTransfer?.amount && `Base unit ${assetTransfer.amount}`,
      assetTransfer && assetsOf(assetTransfer.amount, Number(assetTransfer.assetIndex), networkId),
    ],
    ['Asset src', assetTransfer?.assetSender],
    ['Asset dst', !isOptIn && assetTransfer?.receiver],
    ['Asset close', assetTransfer?.closeRemainderTo],
    ['Vote PK', keyreg?.voteKey && bytesToBase64(keyreg.voteKey)],
    ['App ID', applicationCall?.appIndex],
  ];
  return fields.flatMap(([label, value, meaning]) =>
    value && String(value) !== ALGORAND_ZERO_ADDRESS_STRING
      ? { label, value: String(value), meaning }
      : [],
  );
}

const coinsOf = (amount: bigint, networkId?: NetworkId) =>
  networkId && getNetworkConfig(networkId).currency !== 'ALGO'
    ? formatCoinsWithSymbol(amount, networkId, formatExactCoins)
    : undefined;

/** Undefined if the wallet doesn't know the asset's decimals either. */
function assetsOf(amount: bigint, assetId: number, networkId?: NetworkId): string | undefined {
  const parameters = networkId && getCachedParameters(networkId, [assetId]).get(assetId);
  if (!parameters) return undefined;
  const symbol = disambiguateSymbol(symbolOf(parameters, `#${assetId}`), assetId, networkId);
  return `or ${formatExactAmount(amount, parameters.decimals)} ${symbol}`;
}
