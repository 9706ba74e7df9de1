/*
 * Turns the text of a scanned QR code into either a pairing payload or the title and message of a
 * refusal, so a caller gets a result to branch on and not an exception.
 */
import { isRemoteSignerPairing, type RemoteSignerPairing } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { isValidAddress } from '@/utils/codecs/address';

type Refusal = [title: string, message: string];
/**
 * One of the two is set. The `undefined` twin lets a caller test either one and have the type
 * checker narrow the other.
 */
type ScannedPairing =
  { pairing: RemoteSignerPairing; refusal?: undefined } | { pairing?: undefined; refusal: Refusal };

const refuse = (title: string, message: string): ScannedPairing => ({ refusal: [title, message] });

/** A signer's accounts in a scanned text, or what is wrong with it. */
export function readPairing(text: string): ScannedPairing {
  try {
    const payload = RemoteSignerService.decodePayload(text);
    if (!isRemoteSignerPairing(payload))
      return refuse('Invalid QR Code', 'This QR code is not an air-gapped signer pairing code.');
    const { accts } = payload;
    if (!accts?.length) return refuse('Invalid Pairing', 'No accounts found in the pairing data.');
    // Thrown into the `catch` below on purpose: a single bad address refuses the whole pairing,
    // with the same message as a text that can't be decoded.
    if (!accts.every(({ addr }) => isValidAddress(addr))) throw new Error('Invalid address');
    return { pairing: payload };
  } catch {
    return refuse(
      'Invalid QR Code',
      'Could not read the QR code. Make sure you are scanning an air-gapped signer pairing QR code.',
    );
  }
}
