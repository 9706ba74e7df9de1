/*
 * Turns the ledger's state into plain objects with the field names of the REST interfaces.
 * `accountRecord` looks up what belongs to an address and builds its holdings, created assets and
 * created apps with the other functions. Bytes become base64, but bigint amounts stay bigint,
 * which a plain JSON.stringify refuses, so whatever writes the answer must handle them.
 */
import type { Chain } from '../chain/Chain.ts';
import type { App, Asset, Holding, StateValue } from '../chain/types.ts';
import { fromKey } from '../contracts/bytes.ts';
import { base64 } from '../http/json.ts';

/** The records that node and indexer share, as their REST interfaces write them. */

const text = (value: string | undefined) =>
  value === undefined ? undefined : base64(Buffer.from(value));

/**
 * Names and the URL appear twice, as text and as base64 of their bytes: 'ZUN' also gives 'WlVO'.
 * What the asset lacks stays undefined in both forms.
 */
export const assetRecord = (asset: Asset) => ({
  index: asset.id,
  params: {
    creator: asset.creator,
    decimals: asset.decimals,
    'default-frozen': asset.defaultFrozen,
    total: asset.total,
    name: asset.name,
    'name-b64': text(asset.name),
    'unit-name': asset.unitName,
    'unit-name-b64': text(asset.unitName),
    url: asset.url,
    'url-b64': text(asset.url),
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

/**
 * The type tells which of the two members counts, and the other gets a filler: 5n becomes type 2
 * with uint 5n and empty bytes.
 */
const stateValue = (value: StateValue) =>
  typeof value === 'bigint'
    ? { type: 2, uint: value, bytes: '' }
    : { type: 1, uint: 0, bytes: base64(value) };

/** A program that approves everything: contracts run in the devnet itself. */
const PROGRAM = base64(Uint8Array.of(10, 0x81, 1));

/**
 * The schema is counted from the values held now: three values, two of them bigint, give 2 and 1.
 * It changes when a key is added.
 */
export function appRecord(chain: Chain, app: App) {
  const globals = chain.ledger.globals.of(app.id).entries();
  const numbers = globals.filter(([, value]) => typeof value === 'bigint').length;
  return {
    id: app.id,
    params: {
      creator: app.creator,
      'approval-program': PROGRAM,
      'clear-state-program': PROGRAM,
      'global-state': globals.map(([key, value]) => ({
        key: base64(fromKey(key)),
        value: stateValue(value),
      })),
      'global-state-schema': {
        'num-uint': numbers,
        'num-byte-slice': globals.length - numbers,
      },
      'local-state-schema': { 'num-uint': 0, 'num-byte-slice': 0 },
    },
  };
}

/**
 * A part that is false or left out is undefined in the record, but its total is still given.
 */
export interface AccountParts {
  assets?: boolean;
  createdAssets?: boolean;
  apps?: boolean;
  createdApps?: boolean;
}

/**
 * Applies only when no parts are passed at all: an empty object selects none.
 */
const ALL: AccountParts = { assets: true, createdAssets: true, apps: true, createdApps: true };

/**
 * Each created id must still be in `ledger.assets` or `ledger.apps`, as the lookups below rely on
 * finding it. Holdings are sorted by asset id, so their order doesn't depend on when they were
 * added.
 */
export function accountRecord(chain: Chain, address: string, parts: AccountParts = ALL) {
  const { ledger } = chain;
  // Undefined if the ledger has no such account. The record is built all the same, as Offline and
  // without 'auth-addr'.
  const account = ledger.accounts.get(address);
  const amount = ledger.balance(address);
  const holdings = ledger.holdings.of(address);
  const optIns = ledger.optIns.of(address);
  const createdAssets = ledger.createdAssets.of(address);
  const createdApps = ledger.createdApps.of(address);
  const keys = account?.participation;
  const app = ledger.appOf(address);
  return {
    address,
    amount,
    'amount-without-pending-rewards': amount,
    'min-balance': ledger.minBalance(address),
    'pending-rewards': 0,
    rewards: 0,
    'reward-base': 0,
    round: chain.lastRound,
    status: keys ? 'Online' : 'Offline',
    'auth-addr': account?.authAddress,
    'total-apps-opted-in': optIns.size,
    'total-assets-opted-in': holdings.size,
    'total-created-apps': createdApps.size,
    'total-created-assets': createdAssets.size,
    'total-boxes': app ? ledger.boxes.of(app.id).size : 0,
    'total-box-bytes': ledger.boxBytes(address),
    participation: keys && {
      'vote-participation-key': base64(keys.voteKey),
      'selection-participation-key': base64(keys.selectionKey),
      'state-proof-key': keys.stateProofKey && base64(keys.stateProofKey),
      'vote-first-valid': keys.voteFirst,
      'vote-last-valid': keys.voteLast,
      'vote-key-dilution': keys.voteKeyDilution,
    },
    assets: parts.assets
      ? holdings
          .entries()
          .sort(([a], [b]) => a - b)
          .map(([id, holding]) => holdingRecord(id, holding))
      : undefined,
    'created-assets': parts.createdAssets
      ? createdAssets.keys().map((id) => assetRecord(ledger.assets.get(id)!))
      : undefined,
    'apps-local-state': parts.apps
      ? optIns.keys().map((id) => ({ id, schema: { 'num-uint': 0, 'num-byte-slice': 0 } }))
      : undefined,
    'created-apps': parts.createdApps
      ? createdApps.keys().map((id) => appRecord(chain, ledger.apps.get(id)!))
      : undefined,
  };
}
