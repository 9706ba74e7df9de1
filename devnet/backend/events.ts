/*
 * Translates a confirmed transaction into the events that the back end stores and notifies about.
 * A payment is examined for its note and its amount, then the contract logs are decoded as token
 * or NFT transfers. Events are yielded in that order, and one transaction can give several: a
 * payment of 2 units with a message note yields a message and then a payment.
 */
import { tokenTransferred } from '../chain/contracts/arc200.ts';
import { nftTransferred } from '../chain/contracts/arc72.ts';
import type { ConfirmedTransaction } from '../chain/types.ts';
import { logsOf } from '../tokens.ts';

/** What the back end records and notifies about. */
export type ChainEvent = { sender: string; receiver: string } & (
  | { type: 'message'; note: string; version: number }
  | { type: 'key_registration'; key: string }
  | { type: 'zun_payment'; amount: bigint }
  | { type: 'arc200_transfer'; contractId: number; amount: bigint }
  | { type: 'arc72_transfer'; contractId: number; tokenId: bigint }
);

const MESSAGE = /^zun-msg:v([12]):/;
/**
 * 43 characters plus '=' is the base64 form of 32 bytes.
 */
const REGISTRATION = /^zun-msg-key:v1:([A-Za-z0-9+/]{43}=)$/;

export function* eventsOf(transaction: ConfirmedTransaction): Generator<ChainEvent> {
  const { txn } = transaction;
  if (txn.payment) {
    const { amount } = txn.payment;
    const [sender, receiver] = [txn.sender.toString(), txn.payment.receiver.toString()];
    const note = Buffer.from(txn.note).toString();
    const version = MESSAGE.exec(note)?.[1];
    const key = REGISTRATION.exec(note)?.[1];
    if (version) yield { type: 'message', sender, receiver, note, version: Number(version) };
    // A key in a payment to another account is ignored, so a registration is tied to the account
    // that sent it.
    if (key && sender === receiver) yield { type: 'key_registration', sender, receiver, key };
    if (amount > 0n) yield { type: 'zun_payment', sender, receiver, amount };
  }
  type Transfer = [string, string, bigint] | undefined;
  for (const [contractId, log] of logsOf(transaction)) {
    const token = tokenTransferred.decode(log) as Transfer;
    const nft = nftTransferred.decode(log) as Transfer;
    const [sender, receiver, value] = token ?? nft ?? [];
    // The value is compared with undefined because 0n is falsy, and a transfer of amount 0 or
    // token id 0 still counts. Logs that decode as neither kind are skipped here.
    if (!sender || !receiver || value === undefined) continue;
    yield token
      ? { type: 'arc200_transfer', sender, receiver, contractId, amount: value }
      : { type: 'arc72_transfer', sender, receiver, contractId, tokenId: value };
  }
}
