import { bytesToHex } from '@noble/hashes/utils.js';

import { cleanMnemonic, validateMnemonic } from '@/services/accounts/record/keyConversions';
import { generateAccountColor, generateAccountId } from '@/services/accounts/record/newRecords';
import { BackupError } from '@/services/backup/format/BackupError';
import { accountOf, secretKeyFromPhrase } from '@/services/keyStore/keyMaterial';
import { type OwnAccount, ownAccount, rekeyedAccount } from '@/services/model/ownAccount';
import { type AccountRecord, AccountType, type OwnKind } from '@/services/model/types';
import { processInChunks } from '@/utils/async/processInChunks';
import { addressToPublicKey, isValidAddress } from '@/utils/codecs/address';
import { sanitizeAccountLabel, sanitizeName } from '@/utils/sanitizeText';
import { type JsonObject, asIndex, isObject, asText, asIsoTime } from '@/utils/json/untrustedJson';

/** An account of a backup, ready to be stored. Callers must wipe its key. */
export interface RestoredAccount {
  account: AccountRecord;
  secretKey?: Uint8Array;
}

/** Ids become part of storage keys, so other ids could overwrite other data. For example, "kek" is an existing key. */
const VALID_ID = /^account_\d{1,16}_[0-9a-z]{0,9}$/;

/**
 * Reads the accounts of a payload and derives their keys. Incomplete entries are skipped, but an invalid recovery
 * phrase or address invalidates the whole backup.
 */
export async function readAccounts(entries: unknown[]): Promise<RestoredAccount[]> {
  const byAddress = new Map<string, RestoredAccount>();
  const ids = new Set<string>();
  try {
    await processInChunks(entries, (entry, place) => {
      const restored = readEntry(entry, place + 1);
      if (!restored) return;
      const { account } = restored;
      if (ids.has(account.id)) account.id = generateAccountId();
      ids.add(account.id);
      // If an address occurs several times, keep the entry that can sign
      const earlier = byAddress.get(account.address);
      const isBetter = !earlier || signingRankOf(restored) > signingRankOf(earlier);
      if (isBetter) byAddress.set(account.address, restored);
      else restored.secretKey?.fill(0);
    });
  } catch (error) {
    wipeKeys([...byAddress.values()]);
    throw error;
  }
  return [...byAddress.values()];
}

export function wipeKeys(accounts: RestoredAccount[]): void {
  for (const { secretKey } of accounts) secretKey?.fill(0);
}

const signingRankOf = ({ account, secretKey }: RestoredAccount) =>
  secretKey ? 2 : Number(ownAccount(account).type !== AccountType.WATCH);

function readEntry(entry: unknown, number: number): RestoredAccount | undefined {
  const invalidEntry = (problem: string) =>
    new BackupError(`Account ${number} of this backup ${problem}`, 'INVALID_FILE_FORMAT');
  if (!isObject(entry)) throw invalidEntry('is damaged');

  const isRekeyed = entry.type === AccountType.REKEYED;
  const kind = isRekeyed ? ownKindOf(entry) : kindOf(entry, entry.type);
  if (!kind) {
    console.warn(
      `Skipping account ${number} of the backup: it is incomplete or of an unknown type`,
    );
    return undefined;
  }
  const authAddress = (isRekeyed && entry.authAddress) || '';
  if (authAddress !== '' && !isValidAddress(authAddress as string)) {
    throw invalidEntry('has an invalid auth address');
  }

  let secretKey: Uint8Array | undefined;
  if (kind.type === AccountType.STANDARD) {
    const phrase = cleanMnemonic(asText(entry.mnemonic) ?? '');
    if (!validateMnemonic(phrase)) throw invalidEntry('has an invalid recovery phrase');
    secretKey = secretKeyFromPhrase(phrase);
  }
  const address = secretKey ? accountOf(secretKey).address : (asText(entry.address) ?? '');
  if (!isValidAddress(address)) throw invalidEntry('has an invalid address');

  const own: OwnAccount = { ...commonFieldsOf(entry, address), ...kind };
  if (!isRekeyed) return { account: own, secretKey };
  const account = rekeyedAccount(own, {
    authAddress: authAddress as string,
    canSign: entry.canSign === true,
    rekeyedAt: asIsoTime(entry.rekeyedAt),
    rekeyedFrom: asText(entry.rekeyedFrom),
  });
  return { account, secretKey };
}

function commonFieldsOf(entry: JsonObject, address: string) {
  const now = new Date().toISOString();
  return {
    id: asText(entry.id)?.match(VALID_ID)?.[0] ?? generateAccountId(),
    address,
    publicKey: bytesToHex(addressToPublicKey(address)!),
    label: sanitizeAccountLabel(entry.label),
    color: asText(entry.color)?.match(/^#[0-9a-f]{6}$/i)?.[0] ?? generateAccountColor(),
    isHidden: entry.isHidden === true,
    createdAt: asIsoTime(entry.createdAt) ?? now,
    importedAt: asIsoTime(entry.importedAt),
    lastUsed: now,
    avatarUrl: asText(entry.avatarUrl),
  };
}

/** The own type of a rekeyed account depends on which fields the entry has. */
const ownKindOf = (entry: JsonObject): OwnKind | undefined =>
  kindOf(entry, AccountType.STANDARD) ??
  (entry.deviceId ? kindOf(entry, AccountType.LEDGER) : undefined) ??
  kindOf(entry, AccountType.REMOTE_SIGNER) ??
  kindOf(entry, AccountType.WATCH);

function kindOf(entry: JsonObject, type: unknown): OwnKind | undefined {
  switch (type) {
    case AccountType.STANDARD:
      if (!entry.mnemonic) return undefined;
      return { type, mnemonic: '', hasBackup: true, derivationPath: asText(entry.derivationPath) };
    case AccountType.WATCH:
      return { type, source: asText(entry.source) ?? 'manual_import', notes: asText(entry.notes) };
    case AccountType.LEDGER: {
      const derivationIndex = asIndex(entry.derivationIndex) ?? 0;
      return {
        type,
        deviceId: asText(entry.deviceId) ?? '',
        deviceName: sanitizeName(entry.deviceName),
        derivationIndex,
        derivationPath: asText(entry.ledgerDerivationPath) ?? `44'/283'/${derivationIndex}'/0/0`,
      };
    }
    case AccountType.REMOTE_SIGNER: {
      const signerDeviceId = asText(entry.signerDeviceId);
      const pairedAt = asIsoTime(entry.pairedAt);
      if (!signerDeviceId || !pairedAt) return undefined;
      return {
        type,
        signerDeviceId,
        signerDeviceName: sanitizeName(entry.signerDeviceName),
        pairedAt,
        lastSigningActivity: asIsoTime(entry.lastSigningActivity),
      };
    }
    default:
      return undefined;
  }
}
