import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import type { PairedSigner } from '@/stores/remoteSignerStore';
import { sanitizeName } from '@/utils/sanitizeText';

export interface PairedDevice {
  name: string;
  accountCount: number;
}

const UNKNOWN_NAME = 'Unknown Device';

/**
 * The signer phones that have the keys of the wallet's accounts. The device is unknown for keys that were transferred
 * from this phone, so these are counted together.
 */
export function pairedDevices(
  accounts: readonly AccountRecord[],
  signers: readonly PairedSigner[],
): PairedDevice[] {
  const devices = new Map<string, PairedDevice>();
  for (const own of accounts.map(ownAccount)) {
    if (own.type !== AccountType.REMOTE_SIGNER) continue;
    const { signerDeviceId, signerDeviceName } = own;
    const signer = signers.find(({ deviceId }) => deviceId === signerDeviceId);
    const name = sanitizeName(signer?.deviceName ?? signerDeviceName);
    const key = name ? signerDeviceId : '';
    const device = devices.get(key) ?? { name: name ?? UNKNOWN_NAME, accountCount: 0 };
    devices.set(key, { ...device, accountCount: device.accountCount + 1 });
  }
  return [...devices.values()];
}
