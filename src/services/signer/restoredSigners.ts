/*
 * Reads the signer configuration and the paired signers from a backup, whose values can have any
 * type. Each field is converted or checked on its own, and what can't be used becomes undefined or
 * is left out, so a damaged backup doesn't make the restore fail here.
 */
import { bytesToHex, randomBytes } from '@noble/hashes/utils.js';

import { isValidAddress } from '@/utils/codecs/address';
import { isObject, asArray, asObject, asNumber, asText } from '@/utils/json/untrustedJson';
import { sanitizeName } from '@/utils/sanitizeText';
import type { PairedSigner, SignerConfig } from './types';

/** Reads a backup's signer. It gets a new device id, as the phone that created the backup may still be in use. */
export function parseSignerConfig(value: unknown): SignerConfig | undefined {
  if (!isObject(value)) return undefined;
  return {
    deviceId: generateDeviceId(),
    deviceName: sanitizeName(value.deviceName) ?? 'Zun Signer',
    requirePinPerTxn: value.requirePinPerTxn === true,
  };
}

/**
 * Eight random bytes give 16 hex digits, of which the first 10 are kept. They tell apart ids that
 * were created in the same millisecond.
 */
const generateDeviceId = () =>
  `zun-signer-${Date.now().toString(36)}-${bytesToHex(randomBytes(8)).slice(0, 10)}`;

export function parsePairedSigners(value: unknown): PairedSigner[] | undefined {
  // An unusable entry becomes an empty array, which `flatMap` drops, so the other signers are
  // kept.
  const signers = asArray(value).flatMap((entry) => parsePairedSigner(entry) ?? []);
  return signers.length > 0 ? signers : undefined;
}

function parsePairedSigner(entry: unknown): PairedSigner | undefined {
  const signer = asObject(entry);
  const deviceId = asText(signer.deviceId);
  const pairedAt = asNumber(signer.pairedAt);
  // The cast only satisfies the compiler: an entry can be of any type until the filter has passed
  // it.
  const addresses = (asArray(signer.addresses) as string[]).filter(isValidAddress);
  // `pairedAt` is compared with undefined so that a time of 0 counts as present.
  if (!deviceId || pairedAt === undefined || addresses.length === 0) {
    console.warn('Skipping an incomplete paired signer of the backup');
    return undefined;
  }
  const deviceName = sanitizeName(signer.deviceName);
  return { deviceId, deviceName, pairedAt, addresses, lastActivity: asNumber(signer.lastActivity) };
}
