import { sanitizeText } from '@/utils/sanitizeText';
import { REMOTE_SIGNER_CONSTANTS, type RemoteSignerRequest } from './protocol';

const LONGEST_VERSION = 10;
const { PROTOCOL_VERSION, MAX_REQUEST_AGE_MS } = REMOTE_SIGNER_CONSTANTS;
/** The clocks of two phones never quite agree. */
const LARGEST_LEAD_MS = 30_000;

/** Why a signer must not even show a scanned request for review; nothing when it may. */
export function findRequestProblem(
  { v, t, id, ts, txns }: RemoteSignerRequest,
  processedIds: ReadonlySet<string>,
): string | undefined {
  if (v !== PROTOCOL_VERSION)
    return `Unsupported protocol version: ${sanitizeText(String(v), LONGEST_VERSION)}`;
  if (t !== 'req') return 'Invalid payload type - expected signing request';
  if (!Number.isFinite(ts)) return 'Request has no valid time';
  const age = Date.now() - ts;
  if (age > MAX_REQUEST_AGE_MS) return 'Request has expired (older than 5 minutes)';
  if (age < -LARGEST_LEAD_MS) return 'Request timestamp is in the future';
  if (processedIds.has(id)) return 'Request has already been processed';
  if (!txns?.length) return 'No transactions in request';
  return undefined;
}
