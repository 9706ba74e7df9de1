import { Address, base64ToBytes, decodeSignedTransaction } from 'algosdk';

import { errorMessage } from '@/utils/errors/errorMessage';
import { getEd25519 } from '@/utils/codecs/ed25519';

export type Verification = { valid: true; error?: undefined } | { valid: false; error: string };

/**
 * Checks that a signed transaction in Base64 was sent and signed by the account. Callers must also check which
 * transaction it is, as all earlier ones of the account pass this check.
 */
export function verifySignedTransaction(signed: string, expectedSigner: string): Verification {
  try {
    const error = findError(signed, expectedSigner);
    return error ? { valid: false, error } : { valid: true };
  } catch (error) {
    return { valid: false, error: `Failed to verify signature: ${errorMessage(error)}` };
  }
}

function findError(signed: string, expectedSigner: string): string | undefined {
  const { txn, sig } = decodeSignedTransaction(base64ToBytes(signed));
  const sender = txn.sender.toString();
  if (!sig) return 'Transaction does not contain a standard signature';
  if (txn.rekeyTo) return 'Security error: Verification transaction must not contain a rekey field';
  if (sender !== expectedSigner.toUpperCase())
    return `Transaction sender ${sender} does not match expected signer ${expectedSigner}`;
  if (!getEd25519().verify(sig, txn.bytesToSign(), Address.fromString(sender).publicKey))
    return 'Signature verification failed - signature does not match the expected signer';
  return undefined;
}
