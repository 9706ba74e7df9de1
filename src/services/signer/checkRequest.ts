import { sanitizeText } from '@/utils/sanitizeText';
import { REMOTE_SIGNER_CONSTANTS, type RemoteSignerRequest } from './protocol';

const MAX_VERSION_LENGTH = 10;
const { PROTOCOL_VERSION, MAX_REQUEST_AGE_MS } = REMOTE_SIGNER_CONSTANTS;
/** The clocks of the two phones may differ. */
const MAX_CLOCK_SKEW_MS = 30_000;

/** Returns why the signer can't accept a scanned request, or undefined if it can be reviewed. */
export function findRequestProblem(
  { v, t, id, ts, txns }: RemoteSignerRequest,
  processedIds: ReadonlySet<string>,
): string | undefined {
  if (v !== PROTOCOL_VERSION)
    return `Unsupported protocol version: ${sanitizeText(String(v), MAX_VERSION_LENGTH)}`;
  if (t !== 'req') return 'Invalid payload type - expected signing request';
  if (!Number.isFinite(ts)) return 'Request has no valid time';
  const age = Date.now() - ts;
  if (age > MAX_REQUEST_AGE_MS) return 'Request has expired (older than 5 minutes)';
  if (age < -MAX_CLOCK_SKEW_MS) return 'Request timestamp is in the future';
  if (processedIds.has(id)) return 'Request has already been processed';
  if (!txns?.length) return 'No transactions in request';
  return undefined;
}
