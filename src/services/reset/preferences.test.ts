import { readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { storedKeys } from '@/services/backup/format/storedKeys';
import { isPreference } from './preferences';

/** Of the wallet, so a reset forgets it. A backup has it from the accounts, or does without. */
const walletData = [
  /^@(friends|messages|walletconnect\w*)\b/,
  /^@zun_(paired_signers|processed_requests)$/,
  /^@zun_wallet(_|\/).*(cache|token_mappings|notification)/,
  /^zun_wallet_ledger_devices/,
  /^zun_wc_key_/, // in the secure store
];

/** Survives a reset, but no backup carries it to another phone. */
const staysHere = [
  /^@update\//, // of this installation
  /^@zun_wallet\/has_push_rows$/,
  /^@zun_wallet_nft_theme_(colors|mode)$/, // of an earlier version
  /^zun_custom_pin_timeout$/,
  /^@wallet-asset-network-filter$/,
  /^@zun_wallet_slippage_tolerance$/,
];

const matches = (patterns: RegExp[], key: string) => patterns.some((pattern) => pattern.test(key));

function keysInGeneralStore(): string[] {
  const src = join(__dirname, '../..');
  const sources = readdirSync(src, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
    .map((file) => readFileSync(join(src, file), 'utf8'))
    .filter((text) => /import .*\bappStorage\b/.test(text))
    .map((text) => text.replace(/^(import|export|\} from) .*$/gm, ''));
  const found = sources.flatMap((text) => [
    ...text.matchAll(/'([@]\w[\w/-]+|zun_\w+)'/g),
    ...text.matchAll(/appStorage\.\w+\(\s*'([^']+)'/g),
  ]);
  return [...new Set(found.map(([, key]) => key!))];
}

test('of every key in the general store, reset and backup know whether it is a preference', () => {
  const inBackup = new Set<string>(Object.values(storedKeys));
  const keys = keysInGeneralStore();
  expect(keys).toContain('@zun_wallet_theme_mode');
  const undecided = keys.filter((key) =>
    isPreference(key) ? !inBackup.has(key) && !matches(staysHere, key) : !matches(walletData, key),
  );
  // A new one belongs in `preferences.ts` and the backup's `storedKeys.ts`, or in a list above
  expect(undecided).toEqual([]);
});
