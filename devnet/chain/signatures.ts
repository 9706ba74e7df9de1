import { createPublicKey, verify } from 'node:crypto';
import { LogicSigAccount } from 'algosdk';
import type { SignedTransaction } from 'algosdk';
import { Refusal } from './errors.ts';

const SPKI_ED25519 = Buffer.from('302a300506032b6570032100', 'hex');

export function isSignedBy(
  publicKey: Uint8Array,
  message: Uint8Array,
  signature: Uint8Array,
): boolean {
  try {
    const key = createPublicKey({
      key: Buffer.concat([SPKI_ED25519, publicKey]),
      format: 'der',
      type: 'spki',
    });
    return verify(null, message, key, signature);
  } catch {
    return false; // the public key is not a valid point on the curve
  }
}

/** A signature of only zeros means that there is none. */
export const isUnsigned = ({ sig, msig, lsig, pqsig }: SignedTransaction): boolean =>
  !msig && !lsig && !pqsig && !sig?.some((byte) => byte !== 0);

/** The only logic signature that the devnet supports. It approves everything. */
export const approvingProgram = new LogicSigAccount(Uint8Array.of(12, 0x81, 1));

/** Checks the signature against the signer that the transaction states. */
export function checkSignature(signed: SignedTransaction): void {
  const signer = signed.sgnr ?? signed.txn.sender;
  if (signed.lsig) {
    const { logic, sig, msig, lmsig } = signed.lsig;
    if (sig || msig || lmsig || !approvingProgram.lsig.logic.every((byte, i) => byte === logic[i]))
      throw new Refusal('rejected by logic: the devnet runs one program only');
    if (signer.equals(approvingProgram.address())) return;
    throw new Refusal('LogicNot signed and not a Logic-only account');
  }
  if (signed.msig || signed.pqsig) throw new Refusal('the devnet takes no multisignatures');
  if (!signed.sig || isUnsigned(signed)) throw new Refusal('signedtxn has no sig');
  if (!isSignedBy(signer.publicKey, signed.txn.bytesToSign(), signed.sig))
    throw new Refusal("At least one signature didn't pass verification");
}

/** Checks that the signer is the account's current auth address. */
export function checkAuthority(signed: SignedTransaction, authAddress: string): void {
  const signer = (signed.sgnr ?? signed.txn.sender).toString();
  if (signer !== authAddress)
    throw new Refusal(
      `should have been authorized by ${authAddress} but was actually authorized by ${signer}`,
    );
}
