import { hasOwnKey } from '@/services/model/ownAccount';
import type { AccountRecord } from '@/services/model/types';
import {
  isRemoteSignerRequest,
  signingAddressOf,
  type RemoteSignerRequest,
} from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { isValidAddress } from '@/utils/codecs/address';
import { isArc0300AccountImportUri } from '@/utils/uris/arc0300';

type Refusal = [title: string, message: string];
type ScannedRequest =
  { request: RemoteSignerRequest; refusal?: undefined } | { request?: undefined; refusal: Refusal };

const refuse = (title: string, message: string): ScannedRequest => ({ refusal: [title, message] });
const LISTED_ADDRESSES = 3;
const UNREADABLE =
  'Could not read the QR code. Make sure you are scanning a transaction signing request.';
const KEY_CODE = `${UNREADABLE}\n\nThis one holds the key of an account. To import it, tap "Import from Wallet" on the home screen.`;

/**
 * The clock of an offline phone drifts, until all requests seem to be expired or from the future. Android sets full minutes,
 * and so a clock that may be too slow again. Being up to a minute fast does no harm: requests are accepted for five. Abroad, an
 * offline phone keeps its time zone: whoever sets only its time has two clocks that look the same and are hours apart.
 */
const clockAdvice =
  'Make the request again on your wallet. If that one is refused too, the clocks of the two phones differ: on this one, choose the time zone of the other, then set the date and time, a minute ahead.';
const repetitionAdvice =
  'This phone has answered it. If your wallet still waits for the signature, cancel there and make the request again.';
const adviceByError: [pattern: RegExp, advice: string][] = [
  [/expired|future/, clockAdvice],
  [/already been processed/, repetitionAdvice],
];

/** Reads the request from a scanned text, or returns why this phone can't sign it. */
export function readRequest(
  text: string,
  accounts: readonly AccountRecord[],
  validate: (request: RemoteSignerRequest) => { valid: boolean; error?: string },
): ScannedRequest {
  if (isArc0300AccountImportUri(text)) return refuse('Invalid QR Code', KEY_CODE);
  try {
    const payload = RemoteSignerService.decodePayload(text);
    if (!isRemoteSignerRequest(payload))
      return refuse('Invalid QR Code', 'This QR code is not a transaction signing request.');
    const { valid, error } = validate(payload);
    if (!valid) {
      const reason = error || 'Request validation failed';
      const advice = adviceByError.find(([pattern]) => pattern.test(reason))?.[1];
      return refuse('Invalid Request', advice ? `${reason}\n\n${advice}` : reason);
    }

    const keyHolders = payload.txns.map(signingAddressOf);
    if (!keyHolders.every(isValidAddress)) throw new Error('A signer has an invalid address');
    const ownKeys = new Set(accounts.filter(hasOwnKey).map(({ address }) => address));
    const missing = keyHolders.filter((address) => !ownKeys.has(address));
    if (missing.length > 0) return refuse('Missing Keys', listMissing(missing));
    RemoteSignerService.decodeRequestTransactions(payload); // throws if the review couldn't show them
    return { request: payload };
  } catch (error) {
    console.error('Failed to process QR data:', error);
    return refuse('Invalid QR Code', UNREADABLE);
  }
}

function listMissing(addresses: string[]): string {
  const others = addresses.length - LISTED_ADDRESSES;
  return [
    'This device does not have the signing keys for:',
    ...addresses.slice(0, LISTED_ADDRESSES),
    ...(others > 0 ? [`...and ${others} more`] : []),
    '',
    'Import them here with their recovery phrases, or sign with the phone that has them.',
  ].join('\n');
}
