import { bytesToHex, randomBytes } from '@noble/hashes/utils.js';

import { isValidAddress } from '@/utils/codecs/address';
import { isObject, listOf, membersOf, numberOf, textOf } from '@/utils/json/members';
import { outsideName } from '@/utils/tidyText';
import type { PairedSigner, SignerConfig } from './types';

/** A signer of a backup gets a new identity: the phone that made the backup may still be in use. */
export function checkedSignerConfig(value: unknown): SignerConfig | undefined {
  if (!isObject(value)) return undefined;
  return {
    deviceId: generateDeviceId(),
    deviceName: outsideName(value.deviceName) ?? 'Zun Signer',
    requirePinPerTxn: value.requirePinPerTxn === true,
  };
}

const generateDeviceId = () =>
  `zun-signer-${Date.now().toString(36)}-${bytesToHex(randomBytes(8)).slice(0, 10)}`;

export function checkedPairedSigners(value: unknown): PairedSigner[] | undefined {
  const signers = listOf(value).flatMap((entry) => readPairedSigner(entry) ?? []);
  return signers.length > 0 ? signers : undefined;
}

function readPairedSigner(entry: unknown): PairedSigner | undefined {
  const signer = membersOf(entry);
  const deviceId = textOf(signer.deviceId);
  const pairedAt = numberOf(signer.pairedAt);
  const addresses = (listOf(signer.addresses) as string[]).filter(isValidAddress);
  if (!deviceId || pairedAt === undefined || addresses.length === 0) {
    console.warn('Skipping an incomplete paired signer of the backup');
    return undefined;
  }
  const deviceName = outsideName(signer.deviceName);
  return { deviceId, deviceName, pairedAt, addresses, lastActivity: numberOf(signer.lastActivity) };
}
