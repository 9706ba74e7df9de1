import { isRemoteSignerPairing, type RemoteSignerPairing } from '@/services/signer/protocol';
import { RemoteSignerService } from '@/services/signer/RemoteSignerService';
import { isValidAddress } from '@/utils/codecs/address';
import { quoteUnlessName, sanitizeAccountLabel, sanitizeName } from '@/utils/sanitizeText';

type Refusal = [title: string, message: string];
type ScannedPairing =
  { pairing: RemoteSignerPairing; refusal?: undefined } | { pairing?: undefined; refusal: Refusal };

const refuse = (title: string, message: string): ScannedPairing => ({ refusal: [title, message] });

/** Reads the accounts of a signer from a scanned text, or returns what is wrong with it. */
export function readPairing(text: string): ScannedPairing {
  try {
    const payload = RemoteSignerService.decodePayload(text);
    if (!isRemoteSignerPairing(payload))
      return refuse('Invalid QR Code', 'This QR code is not an air-gapped signer pairing code.');
    const { accts } = payload;
    if (!accts?.length) return refuse('Invalid Pairing', 'No accounts found in the pairing data.');
    if (!isWellFormed(payload)) throw new Error('A field has the wrong type');
    return { pairing: sanitizePairing(payload) };
  } catch {
    return refuse(
      'Invalid QR Code',
      'Could not read the QR code. Make sure you are scanning an air-gapped signer pairing QR code.',
    );
  }
}

/** Removes repeated addresses and sanitises the names. */
function sanitizePairing(pairing: RemoteSignerPairing): RemoteSignerPairing {
  const byAddress = new Map(pairing.accts.map((account) => [account.addr, account]));
  const accts = [...byAddress.values()].map((account) => ({
    ...account,
    label: sanitizeAccountLabel(account.label),
  }));
  return {
    ...pairing,
    ...(pairing.name && { name: quoteUnlessName(sanitizeName(pairing.name)) }),
    accts,
  };
}

/** Checks the types of all fields, because the pairing is stored and shown from then on. */
function isWellFormed({ dev, name, accts }: RemoteSignerPairing): boolean {
  const isTextOrAbsent = (value: unknown) => value === undefined || typeof value === 'string';
  return (
    typeof dev === 'string' &&
    dev !== '' &&
    isTextOrAbsent(name) &&
    accts.every(
      ({ addr, pk, label }) =>
        typeof addr === 'string' && isValidAddress(addr) && [pk, label].every(isTextOrAbsent),
    )
  );
}
