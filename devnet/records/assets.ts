import type { Asset, Holding } from '../chain/types.ts';
import { base64 } from '../http/json.ts';

const encoded = (text: string | undefined) =>
  text === undefined ? undefined : base64(Buffer.from(text));

export const assetRecord = (asset: Asset) => ({
  index: asset.id,
  params: {
    creator: asset.creator,
    decimals: asset.decimals,
    'default-frozen': asset.defaultFrozen,
    total: asset.total,
    name: asset.name,
    'name-b64': encoded(asset.name),
    'unit-name': asset.unitName,
    'unit-name-b64': encoded(asset.unitName),
    url: asset.url,
    'url-b64': encoded(asset.url),
    'metadata-hash': asset.metadataHash && base64(asset.metadataHash),
    manager: asset.manager,
    reserve: asset.reserve,
    freeze: asset.freeze,
    clawback: asset.clawback,
  },
});

export const holdingRecord = (assetId: number, holding: Holding) => ({
  amount: holding.amount,
  'asset-id': assetId,
  'is-frozen': holding.frozen,
});
