import { decodeUnsignedTransaction } from 'algosdk';
import { sign } from 'node:crypto';
import { person, privateKeyOf } from '../people.ts';
import { reply, Status } from './apdu.ts';
import type { Command } from './apdu.ts';
import { reviewOf } from './review.ts';
import type { Screen } from './review.ts';

const CLASS = 0x80;
const GET_PUBLIC_KEY = 0x03;
const SIGN = 0x08;
const ON_DISPLAY = 0x80;
const FIRST_CHUNK = 0x00;
const FIRST_CHUNK_WITH_ACCOUNT = 0x01;
const NEXT_CHUNK = 0x80;
const MORE_CHUNKS_FOLLOW = 0x80;

/** Shows the screens, then asks the user to approve or reject. `approve` is the label for approval. */
export type Confirm = (screens: Screen[], approve: string) => Promise<boolean>;

export const ledgerAccount = (index: number) => person(`ledger ${index}`);

/** The commands of the Algorand app that wallets use. */
export class AlgorandApp {
  readonly name = 'Algorand';
  readonly version = '2.1.14';
  /** The account and the transaction of a signing request that arrives in several chunks */
  #account = 0;
  #message = Buffer.alloc(0);

  async handle(command: Command, confirm: Confirm): Promise<Uint8Array> {
    if (command.cla !== CLASS) return reply(Status.UNKNOWN_CLASS);
    if (command.ins === GET_PUBLIC_KEY) return this.#getPublicKey(command, confirm);
    if (command.ins === SIGN) return this.#receiveChunk(command, confirm);
    return reply(Status.UNKNOWN_INSTRUCTION);
  }

  async #getPublicKey({ p1, data }: Command, confirm: Confirm): Promise<Uint8Array> {
    if (data.length !== 4) return reply(Status.WRONG_LENGTH);
    const { address, secretKey } = ledgerAccount(readAccountIndex(data));
    if (p1 === ON_DISPLAY && !(await confirm([{ title: 'Address', text: address }], 'Approve')))
      return reply(Status.REFUSED);
    return reply(Status.OK, secretKey.slice(32));
  }

  async #receiveChunk({ p1, p2, data }: Command, confirm: Confirm): Promise<Uint8Array> {
    if (p1 === FIRST_CHUNK || p1 === FIRST_CHUNK_WITH_ACCOUNT) {
      const hasAccount = p1 === FIRST_CHUNK_WITH_ACCOUNT;
      if (hasAccount && data.length < 4) return reply(Status.WRONG_LENGTH);
      this.#account = hasAccount ? readAccountIndex(data) : 0;
      this.#message = Buffer.from(hasAccount ? data.subarray(4) : data);
    } else if (p1 === NEXT_CHUNK && this.#message.length > 0) {
      this.#message = Buffer.concat([this.#message, data]);
    } else {
      return reply(Status.WRONG_PARAMETERS);
    }
    if (p2 === MORE_CHUNKS_FOLLOW) return reply(Status.OK);
    const message = this.#message;
    this.#message = Buffer.alloc(0);
    return this.#sign(message, confirm);
  }

  async #sign(message: Buffer, confirm: Confirm): Promise<Uint8Array> {
    const screens = readTransaction(message);
    if (!screens) return reply(Status.INVALID_DATA);
    if (!(await confirm(screens, 'Sign transaction'))) return reply(Status.REFUSED);
    const { secretKey } = ledgerAccount(this.#account);
    // The device adds the prefix itself, so that it can only sign transactions
    const signature = sign(
      null,
      Buffer.concat([Buffer.from('TX'), message]),
      privateKeyOf(secretKey),
    );
    return reply(Status.OK, signature);
  }
}

/** The index is part of a derivation path, where the highest bit means "hardened". */
const readAccountIndex = (data: Uint8Array) => Buffer.from(data).readUInt32BE(0) & 0x7fffffff;

function readTransaction(message: Buffer): Screen[] | undefined {
  try {
    const transaction = decodeUnsignedTransaction(message);
    // The display must show everything that is signed
    return message.equals(transaction.toByte()) ? reviewOf(transaction) : undefined;
  } catch {
    return undefined;
  }
}
