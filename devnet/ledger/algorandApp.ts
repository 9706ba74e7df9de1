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
const FIRST_PART = 0x00;
const FIRST_PART_AFTER_ACCOUNT = 0x01;
const NEXT_PART = 0x80;
const MORE_TO_COME = 0x80;

/** Shows the screens, then the choice to approve under this name or to reject. */
export type Ask = (screens: Screen[], approve: string) => Promise<boolean>;

/** The account that the device holds the key of. */
export const ledgerAccount = (index: number) => person(`ledger ${index}`);

/** The part of the Algorand app that wallets use, command by command. */
export class AlgorandApp {
  readonly name = 'Algorand';
  readonly version = '2.1.14';
  /** Which account signs what, while a transaction comes in parts */
  #account = 0;
  #message = Buffer.alloc(0);

  async handle(command: Command, ask: Ask): Promise<Uint8Array> {
    if (command.cla !== CLASS) return reply(Status.UNKNOWN_CLASS);
    if (command.ins === GET_PUBLIC_KEY) return this.#getPublicKey(command, ask);
    if (command.ins === SIGN) return this.#takePart(command, ask);
    return reply(Status.UNKNOWN_INSTRUCTION);
  }

  async #getPublicKey({ p1, data }: Command, ask: Ask): Promise<Uint8Array> {
    if (data.length !== 4) return reply(Status.WRONG_LENGTH);
    const { address, secretKey } = ledgerAccount(indexIn(data));
    if (p1 === ON_DISPLAY && !(await ask([{ title: 'Address', text: address }], 'Approve')))
      return reply(Status.REFUSED);
    return reply(Status.OK, secretKey.slice(32));
  }

  async #takePart({ p1, p2, data }: Command, ask: Ask): Promise<Uint8Array> {
    if (p1 === FIRST_PART || p1 === FIRST_PART_AFTER_ACCOUNT) {
      const hasAccount = p1 === FIRST_PART_AFTER_ACCOUNT;
      if (hasAccount && data.length < 4) return reply(Status.WRONG_LENGTH);
      this.#account = hasAccount ? indexIn(data) : 0;
      this.#message = Buffer.from(hasAccount ? data.subarray(4) : data);
    } else if (p1 === NEXT_PART && this.#message.length > 0) {
      this.#message = Buffer.concat([this.#message, data]);
    } else {
      return reply(Status.WRONG_PARAMETERS);
    }
    if (p2 === MORE_TO_COME) return reply(Status.OK);
    const message = this.#message;
    this.#message = Buffer.alloc(0);
    return this.#sign(message, ask);
  }

  async #sign(message: Buffer, ask: Ask): Promise<Uint8Array> {
    const screens = readTransaction(message);
    if (!screens) return reply(Status.INVALID_DATA);
    if (!(await ask(screens, 'Sign transaction'))) return reply(Status.REFUSED);
    const { secretKey } = ledgerAccount(this.#account);
    // The domain is the device's own: nothing else than a transaction can be signed with it
    const signature = sign(
      null,
      Buffer.concat([Buffer.from('TX'), message]),
      privateKeyOf(secretKey),
    );
    return reply(Status.OK, signature);
  }
}

/** Wallets send the index as a part of a path, where the highest bit says "hardened". */
const indexIn = (data: Uint8Array) => Buffer.from(data).readUInt32BE(0) & 0x7fffffff;

function readTransaction(message: Buffer): Screen[] | undefined {
  try {
    const transaction = decodeUnsignedTransaction(message);
    // What is shown has to be all that is signed
    return message.equals(transaction.toByte()) ? reviewOf(transaction) : undefined;
  } catch {
    return undefined;
  }
}
