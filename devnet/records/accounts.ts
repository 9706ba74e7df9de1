import { isValidAddress } from 'algosdk';
import type { Chain } from '../chain/Chain.ts';
import { base64 } from '../http/json.ts';
import { HttpError } from '../http/routes.ts';
import type { Request } from '../http/routes.ts';
import { appRecord, localStateRecord } from './applications.ts';
import { assetRecord, holdingRecord } from './assets.ts';

export function addressOf({ params }: Request): string {
  const address = params.address!;
  if (!isValidAddress(address)) throw new HttpError(400, 'failed to parse the address');
  return address;
}

export interface AccountParts {
  assets?: boolean;
  createdAssets?: boolean;
  apps?: boolean;
  createdApps?: boolean;
}

const ALL: AccountParts = { assets: true, createdAssets: true, apps: true, createdApps: true };

export function accountRecord(chain: Chain, address: string, parts: AccountParts = ALL) {
  const { ledger } = chain;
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
    'incentive-eligible': account?.isIncentiveEligible,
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
      ? optIns.entries().map(([id, state]) => localStateRecord(id, state))
      : undefined,
    'created-apps': parts.createdApps
      ? createdApps.keys().map((id) => appRecord(chain, ledger.apps.get(id)!))
      : undefined,
  };
}
