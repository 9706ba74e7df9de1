/*
 * Lays out an NFT's identifying data in a card of rows. The contract and token ids go through
 * CopyRow, which adds a copy button, while the other rows are plain. Rows for optional data are
 * left out if it is missing.
 */
import { DetailCard, DetailRow } from '@/components/ui/rows/DetailRow';
import { copyToClipboard } from '@/platform/sharing/copyToClipboard';
import type { NFTToken } from '@/services/nft/types';
import { formatNumber } from '@/utils/numbers/formatting';
import { quoteUnlessUrl } from '@/utils/sanitizeText';

/** More than fits on two lines. */
const MAX_URI_LENGTH = 200;

/** The ids, the origin and the owner of an NFT. */
export function TokenInformation({ nft }: { nft: NFTToken }) {
  // The mint round is compared with undefined, so a round of 0 still gets its row. The metadata
  // URI is tested for truth, so an empty string gets none.
  const { contractId, tokenId, mintRound, owner, metadataURI } = nft;
  return (
    <DetailCard title="Token Information">
      <CopyRow label="Contract ID:" value={String(contractId)} name="contract ID" />
      <CopyRow label="Token ID:" value={tokenId} name="token ID" />
      {mintRound !== undefined && (
        <DetailRow label="Mint Round:" value={`Round ${formatNumber(mintRound)}`} />
      )}
      <DetailRow label="Owner:" value={owner} variant="code" />
      {metadataURI ? (
        <DetailRow
          label="Metadata URI:"
          value={quoteUnlessUrl(metadataURI, MAX_URI_LENGTH)}
          variant="code"
          numberOfLines={2}
        />
      ) : null}
    </DetailCard>
  );
}

/**
 * The name is written as it stands inside a sentence, such as "token ID", because it is built into
 * the spoken label and the messages.
 */
function CopyRow({ label, value, name }: { label: string; value: string; name: string }) {
  return (
    <DetailRow
      label={label}
      value={value}
      variant="primary"
      numberOfLines={2}
      copyLabel={`Copy ${name}, ${value}`}
      onCopy={() => copyId(name, value)}
    />
  );
}

function copyId(name: string, value: string) {
  // Only the first letter is raised: "token ID" gives "Token ID copied to clipboard", while the
  // failure message keeps the name unchanged.
  const Name = name.charAt(0).toUpperCase() + name.slice(1);
  return copyToClipboard(value, `${Name} copied to clipboard`, {
    failure: `Failed to copy ${name}`,
  });
}
