import { LodanApiService } from '@/services/network/api/lodan';
import { isValidAddress } from '@/utils/codecs/address';

/** The contract ids of all ARC-200 tokens that the address holds. Empty if they can't be read. */
export async function readHeldTokens(address: string): Promise<ReadonlySet<number>> {
  if (!isValidAddress(address)) return new Set();
  try {
    const assets = await LodanApiService.getInstance().getAllAccountAssets(address);
    const held = assets.filter(
      ({ assetType, balance }) => assetType === 'arc200' && BigInt(balance) > 0n,
    );
    return new Set(held.map(({ contractId }) => contractId));
  } catch {
    return new Set();
  }
}
