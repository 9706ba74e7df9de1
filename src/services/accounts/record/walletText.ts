import { hexToBytes } from '@noble/hashes/utils.js';

import { encodeAddress, isValidAddress } from '@/utils/codecs/address';
import type { AccountRecord, WalletRecord } from '@/services/model/types';
import { parseJson } from '@/utils/json/parseJson';
import { getDefaultWalletSettings } from './walletSettings';

export interface ParsedWallet {
  wallet: WalletRecord;
  /** Whether the stored text contains a recovery phrase or an invalid address, so that it must be replaced. */
  needsRepair: boolean;
}

/** The stored form of a wallet, without any recovery phrases. */
export function walletToText(wallet: WalletRecord): string {
  return JSON.stringify(wallet, (key, value) => (key === 'mnemonic' ? '' : value));
}

/** Returns undefined if the text is not a valid wallet. */
export function parseWallet(text: string): ParsedWallet | undefined {
  let needsRepair = false;
  const withoutPhrases = (key: string, value: unknown) => {
    if (key !== 'mnemonic') return value;
    needsRepair ||= value !== '';
    return '';
  };
  const stored = parseJson(text, (record: WalletRecord | null) => record, withoutPhrases);
  if (!Array.isArray(stored?.accounts) || !stored.accounts.every((account) => account?.id)) {
    return undefined;
  }

  const accounts = stored.accounts.map((account) => {
    const repaired = withValidAddress(account);
    needsRepair ||= repaired !== account;
    return repaired;
  });
  const settings = { ...getDefaultWalletSettings(), ...stored.settings };
  // Without an active account, the screens would show no wallet
  const active = accounts.find(({ id }) => id === stored.activeAccountId) ?? accounts[0];
  const activeAccountId = active?.id ?? stored.activeAccountId;
  return { wallet: { ...stored, accounts, activeAccountId, settings }, needsRepair };
}

function withValidAddress(account: AccountRecord): AccountRecord {
  if (isValidAddress(account.address)) return account;
  try {
    return { ...account, address: encodeAddress(hexToBytes(account.publicKey)) };
  } catch {
    return account;
  }
}
