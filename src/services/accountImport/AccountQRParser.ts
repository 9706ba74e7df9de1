/*
 * Turns a scanned text into a list of accounts by trying one reader per format until one
 * recognises it. A reader first decides whether the format fits and then passes its entries to
 * `processAccountData`, which validates them and stores their secrets. Recognising a format and
 * having valid accounts are separate: a matching text can give invalid entries, or none, and ends
 * the search either way.
 */
import { cleanMnemonic, validateMnemonic } from '@/services/accounts/record/keyConversions';
import { isValidAddress } from '@/utils/codecs/address';
import { errorMessage } from '@/utils/errors/errorMessage';
import { parseJson } from '@/utils/json/parseJson';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import { normalizeBase64ToHex, parseArc0300AccountImportUri } from '@/utils/uris/arc0300';
import {
  generateAccountId,
  generateDefaultName,
  invalidAccount,
  type KnownAccount,
  processAccountData,
} from './scannedAccounts';
import type { ScannedAccount } from './types';

export interface AccountQRParseResult {
  /** Whether the text has a supported format, even if it contains no accounts. */
  isAccountData: boolean;
  accounts: ScannedAccount[];
  errorMessage?: string;
}

type Reader = (text: string, known?: KnownAccount[]) => AccountQRParseResult;

const noMatch = (errorMessage?: string) => ({ isAccountData: false, accounts: [], errorMessage });
const match = (entries: unknown[], known?: KnownAccount[]) => ({
  isAccountData: true,
  accounts: entries.map((entry) => processAccountData(entry, known)),
});

const parseARC0300Format: Reader = (text, known) => {
  const uri = parseArc0300AccountImportUri(text);
  if (!uri) return noMatch();
  if (uri.kind === 'watch') {
    // An empty `address=` parameter is dropped, while a wrong one stays and is shown as invalid.
    const entries = uri.entries.filter(({ address }) => address);
    return match(entries, known);
  }
  // An empty array drops an entry, and a single account is added as it is.
  const accounts = uri.entries.flatMap(({ privateKeyBase64, name }) => {
    if (!privateKeyBase64) return [];
    try {
      // Throws for unsupported key lengths. Catching that per entry keeps the other accounts of
      // the same URI.
      const privateKey = normalizeBase64ToHex(privateKeyBase64);
      return processAccountData({ privateKey, name }, known);
    } catch (error) {
      console.error('Failed to process ARC-0300 entry:', error);
      return invalidAccount('standard', name || 'Invalid Entry', errorMessage(error));
    }
  });
  return { isAccountData: true, accounts };
};

const parseJSONFormat: Reader = (text, known) => {
  const list = parseJson<{ type?: unknown; accounts?: unknown } | null>(text);
  // An empty array still matches, so the result is a recognised list without accounts.
  const entries = list?.type === 'zun-accounts' && list.accounts;
  return Array.isArray(entries) ? match(entries, known) : noMatch();
};

/** Accepts capital letters and line breaks, as QR code generators and printed backups may add them. */
const parseMnemonicFormat: Reader = (text, known) =>
  validateMnemonic(cleanMnemonic(text)) ? match([{ mnemonic: text }], known) : noMatch();

/**
 * 64 bytes as hexadecimal digits, with or without 0x. A seed of 64 digits alone doesn't match.
 */
const parsePrivateKeyFormat: Reader = (text, known) =>
  /^(0x)?[0-9a-f]{128}$/i.test(text.trim()) ? match([{ privateKey: text }], known) : noMatch();

const parseAddressListFormat: Reader = (text, known) => {
  const lines = text.split('\n').map((line) => stripUnsafeCharacters(line).trim());
  const entries = lines.flatMap((address) => (address ? { address } : []));
  // One line that isn't an address rejects the whole text, so that prose containing an address
  // isn't taken for a list. Blank lines don't count.
  const isList = entries.length > 0 && entries.every(({ address }) => isValidAddress(address));
  return isList ? match(entries, known) : noMatch();
};

/** Tried in this order. */
const readers = {
  parseARC0300Format,
  parseJSONFormat,
  parseMnemonicFormat,
  parsePrivateKeyFormat,
  parseAddressListFormat,
};

const parseQRContent: Reader = (text, known) => {
  try {
    for (const read of Object.values(readers)) {
      const result = read(text, known);
      if (result.isAccountData) return result;
    }
    // Reached only if no reader matched; their own `noMatch` results are discarded.
    return noMatch('QR code does not contain valid account data');
  } catch (error) {
    return noMatch(errorMessage(error, 'Failed to parse QR content'));
  }
};

/** Parses a scanned text into accounts, which the user can review before they are imported. */
export const AccountQRParser = {
  parseQRContent,
  ...readers,
  processAccountData,
  generateAccountId,
  generateDefaultName,
  isPaymentQR: (text: string) => /^(algorand|zun|doveroredu):\/\//i.test(text),
  isWalletConnectQR: (text: string) => text.startsWith('wc:'),
};
