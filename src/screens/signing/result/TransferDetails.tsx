import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { copyToClipboard } from '@/platform/sharing/copyToClipboard';
import { formatAddress } from '@/services/network/names/addressDisplay';
import { formatCoinsWithSymbol } from '@/services/network/formatCoinsWithSymbol';
import { DEFAULT_NETWORK_ID, getNetworkConfig } from '@/services/network/networks';
import { formatDecimalText } from '@/utils/numbers/decimalAmount';
import type { TransactionResultRouteParams } from '@/navigation/routes';
import { shortenId } from '@/utils/shortenId';

export function TransferDetails({ result }: { result: TransactionResultRouteParams }) {
  const { amount, assetSymbol, recipient, recipientName, fee, transactionId } = result;
  const { id, name } = getNetworkConfig(result.networkId ?? DEFAULT_NETWORK_ID);
  return (
    <DetailCard title="Transaction Details">
      <DetailRow
        label="Amount"
        value={`${formatDecimalText(amount)} ${assetSymbol}`}
        variant="strong"
      />
      <DetailRow label="To" value={recipientName || formatAddress(recipient)} />
      <DetailRow label="Address" value={recipient} variant="code" />
      <DetailRow label="Network" value={name} />
      {/* A payment that was refused costs nothing */}
      {fee > 0 && transactionId && <DetailRow label="Fee" value={formatCoinsWithSymbol(fee, id)} />}
      {transactionId && (
        <DetailRow
          label="Transaction ID"
          value={shortenId(transactionId)}
          variant="code"
          copyLabel={`Copy transaction ID ${transactionId}`}
          onCopy={() => copyToClipboard(transactionId, 'Transaction ID copied to clipboard')}
        />
      )}
    </DetailCard>
  );
}
