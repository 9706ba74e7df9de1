import { Address, decodeAddress } from 'algosdk';

/** Box names and state keys are stored as Latin-1 texts, with one character for each byte. */
export const toKey = (bytes: Uint8Array): string => Buffer.from(bytes).toString('latin1');
export const fromKey = (key: string): Uint8Array => new Uint8Array(Buffer.from(key, 'latin1'));

export const addressKey = (address: string): string => toKey(decodeAddress(address).publicKey);
export const addressOf = (publicKey: Uint8Array): string => new Address(publicKey).toString();

export const uint256 = (value: bigint): Uint8Array =>
  new Uint8Array(Buffer.from(value.toString(16).padStart(64, '0'), 'hex'));

export const toBigInt = (bytes: Uint8Array | undefined): bigint =>
  bytes?.length ? BigInt(`0x${Buffer.from(bytes).toString('hex')}`) : 0n;
