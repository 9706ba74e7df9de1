import type { RemoteSignerPairing } from '@/services/signer/protocol';
import { useRemoteSignerStore } from '@/stores/remoteSignerStore';
import { useWalletStore } from '@/stores/walletStore';

/** Adds the chosen accounts in their order, then the signer. The first failure ends it. */
export async function importPairing(
  { dev, name, accts }: RemoteSignerPairing,
  chosen: ReadonlySet<string>,
): Promise<void> {
  // What came from this signer before stays its own
  const addresses = new Set(useRemoteSignerStore.getState().getSignerInfo(dev)?.addresses);
  for (const { addr, pk, label } of accts) {
    if (!chosen.has(addr)) continue;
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
