/*
 * Builds the records of new accounts and wallets, with ids, times and defaults filled in. Nothing
 * is stored here.
 */
import { bytesToHex } from '@noble/hashes/utils.js';

import { addressToPublicKey } from '@/utils/codecs/address';
import type { AccountRecord, CommonAccountFields, WalletRecord } from '@/services/model/types';
import { getDefaultWalletSettings } from './walletSettings';

const ACCOUNT_COLORS = [
  '#FF6B6B',
  '#4ECDC4',
  '#45B7D1',
  '#96CEB4',
  '#FFEAA7',
  '#DDA0DD',
  '#98D8C8',
  '#F7DC6F',
] as const;

export function generateAccountColor(): string {
  // `Math.random()` is below 1, so with eight colours the index is 0 to 7 and the entry exists.
  return ACCOUNT_COLORS[Math.floor(Math.random() * ACCOUNT_COLORS.length)]!;
}

export const generateAccountId = () => generateId('account');

/** The common fields of a new account. */
export function newAccountFields(
  address: string,
  label: string,
  color?: string,
): CommonAccountFields {
  // Read once, so that the three times of a new account are equal.
  const now = new Date().toISOString();
  return {
    id: generateAccountId(),
    address,
    publicKey: bytesToHex(addressToPublicKey(address)!),
    label,
    color: color || generateAccountColor(),
    isHidden: false,
    createdAt: now,
    importedAt: now,
    lastUsed: now,
  };
}

/** Creates a wallet. Its first account is the active one. */
export function newWallet(accounts: [AccountRecord, ...AccountRecord[]]): WalletRecord {
  // The parameter type demands at least one account, so `accounts[0]` exists.
  return {
    id: generateId('wallet'),
    version: '1.0',
    createdAt: new Date().toISOString(),
    accounts,
    activeAccountId: accounts[0].id,
    settings: getDefaultWalletSettings(),
  };
}

export function generateId(kind: string): string {
  // The slice drops the leading "0." and keeps up to nine base-36 digits, which tell apart ids
  // made in the same millisecond.
  return `${kind}_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`;
}
