import { ownAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType } from '@/services/model/types';
import type { PairedSigner } from '@/stores/remoteSignerStore';
import { sanitizeName } from '@/utils/sanitizeText';

export interface PairedDevice {
  name: string;
  accountCount: number;
}

/**
 * The paired signer phones, as long as the wallet has accounts from them. Keys that were transferred from this phone don't
 * count, as the wallet doesn't know to which phone: it may be one of these.
 */
export function pairedDevices(
  accounts: readonly AccountRecord[],
  signers: readonly PairedSigner[],
): PairedDevice[] {
  const devicesOfKeys = accounts.map((account) => {
    const own = ownAccount(account);
    return own.type === AccountType.REMOTE_SIGNER ? own.signerDeviceId : undefined;
  });
  return signers
    .map(({ deviceId, deviceName }) => ({
      name: sanitizeName(deviceName) ?? 'Unknown Device',
      accountCount: devicesOfKeys.filter((id) => id === deviceId).length,
    }))
    .filter(({ accountCount }) => accountCount > 0);
}
