import type { RemoteSignerPairing } from '@/services/signer/protocol';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';

/** Adds the selected accounts one after another, and then the signer. Stops at the first failure. */
export async function importPairing(
  { dev, name, accts }: RemoteSignerPairing,
  selected: ReadonlySet<string>,
): Promise<void> {
  // Accounts that were imported from this signer earlier stay in its list
  const addresses = new Set(useRemoteSignerStore.getState().getSignerInfo(dev)?.addresses);
  for (const { addr, pk, label } of accts) {
    if (!selected.has(addr)) continue;
    await useWalletStore.getState().addRemoteSignerAccount({
      address: addr,
      publicKey: pk,
      signerDeviceId: dev,
      signerDeviceName: name,
      label,
    });
    addresses.add(addr);
  }
  await useRemoteSignerStore.getState().addPairedSigner({
    deviceId: dev,
    deviceName: name,
    pairedAt: Date.now(),
    addresses: [...addresses],
  });
}
