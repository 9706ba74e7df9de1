// An independent implementation of the message format, with TweetNaCl and without the app's code and its libraries.
import nacl from 'tweetnacl';
import { pay } from '../../devnet/actions.ts';
import type { Chain } from '../../devnet/chain/Chain.ts';
import type { Person } from '../../devnet/people.ts';

export const base64 = (bytes: Uint8Array | string) => Buffer.from(bytes).toString('base64');
const bytesOf = (text: string | Uint8Array) => Uint8Array.from(Buffer.from(text));

export const hash32 = (...parts: (Uint8Array | string)[]) =>
  nacl.hash(bytesOf(Buffer.concat(parts.map(bytesOf)))).slice(0, 32);

export function messagingKeys({ address, secretKey: accountKey }: Person) {
  const challenge = bytesOf(`zun-wallet-messaging-v1:${address}`);
  const secretKey = hash32('zun-msg-decrypt', nacl.sign.detached(challenge, accountKey));
  secretKey[0]! &= 248;
  secretKey[31] = (secretKey[31]! & 127) | 64;
  return { secretKey, publicKey: nacl.scalarMult.base(secretKey) };
}

export function encryptNote(
  sender: Person,
  recipientKey: Uint8Array,
  text: string,
  { ephemeralSecret = nacl.randomBytes(32), nonce = nacl.randomBytes(24), t = Date.now() } = {},
): string {
  const epk = nacl.scalarMult.base(ephemeralSecret);
  const shared = nacl.scalarMult(ephemeralSecret, recipientKey);
  const key = hash32('zun-msg-shared', shared, epk, recipientKey);
  const from = base64(sender.secretKey.slice(32));
  const c = base64(nacl.secretbox(bytesOf(text), nonce, key));
  const json = `{"v":2,"from":"${from}","epk":"${base64(epk)}","n":"${base64(nonce)}","c":"${c}","t":${t}}`;
  return `zun-msg:v2:${base64(json)}`;
}

/** The note as another account can send it without being able to read it: as its own, and with a key that looks different. */
export function copyNote(note: string, thief: Person): string {
  const payload = JSON.parse(Buffer.from(note.slice(11), 'base64').toString());
  const digits = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/';
  const last = digits[digits.indexOf(payload.epk[42]) + 1]; // only changes bits that are not used
  const epk = `${payload.epk.slice(0, 42)}${last}=`;
  const json = JSON.stringify({ ...payload, epk, from: base64(thief.secretKey.slice(32)) });
  return `zun-msg:v2:${base64(json)}`;
}

export const registrationNote = (key: Uint8Array) => `zun-msg-key:v1:${base64(key)}`;

export const registerMessagingKey = (
  chain: Chain,
  who: Person,
  key = messagingKeys(who).publicKey,
) => pay(chain, who.address, who.address, 0n, { note: registrationNote(key) });

/** Sends each text in a separate round. */
export function sendMessages(chain: Chain, from: Person, to: Person, ...texts: string[]): void {
  const { publicKey } = messagingKeys(to);
  for (const text of texts)
    pay(chain, from.address, to.address, 0n, { note: encryptNote(from, publicKey, text) });
}

/** Decrypts all messages to the person on the chain, oldest first. */
export function decryptMessagesFor(chain: Chain, who: Person): string[] {
  const { secretKey, publicKey } = messagingKeys(who);
  return chain.history.all.flatMap(({ txn }) => {
    const note = Buffer.from(txn.note).toString();
    const isTheirs = txn.payment?.receiver.toString() === who.address;
    if (!isTheirs || !note.startsWith('zun-msg:v2:')) return [];
    const payload = JSON.parse(Buffer.from(note.slice(11), 'base64').toString());
    const field = (name: string) => bytesOf(Buffer.from(payload[name], 'base64'));
    const shared = nacl.scalarMult(secretKey, field('epk'));
    const key = hash32('zun-msg-shared', shared, field('epk'), publicKey);
    const text = nacl.secretbox.open(field('c'), field('n'), key);
    return text ? [Buffer.from(text).toString()] : [];
  });
}
