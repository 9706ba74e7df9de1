import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';
import { looksLikeAddress } from '@/utils/sanitizeText';
import type { NameInfo, NameSearchResult } from '@/services/network/types';

/** A row of the name service's response. Any field may be missing or invalid. */
export interface NameRow {
  name?: unknown;
  address?: unknown;
  avatar?: unknown;
  metadata?: Record<string, string>;
}

/**
 * The row for exactly this name, or else for this name with an ending ("alice.zun" for "alice"), provided that only one
 * account has such a name. Taking any other row could send money to a stranger.
 */
export function findMatchingRow(rows: NameRow[], name: string): NameRow | undefined {
  const exact = rows.find((row) => normalizeName(row.name) === name);
  if (exact || name.includes('.')) return exact;
  const withEnding = rows.filter(
    (row) => normalizeName(row.name).replace(/\.[a-z]+$/, '') === name,
  );
  const owners = new Set(withEnding.map((row) => row.address));
  return owners.size === 1 ? withEnding[0] : undefined;
}

export function toNameInfo(row: NameRow): NameInfo {
  const { metadata } = row;
  return {
    name: nameOf(row),
    address: textOf(row.address) ?? '',
    avatar: pictureOf(metadata?.avatar),
    bio: textOf(metadata?.bio),
    socialLinks:
      metadata && Object.fromEntries(Object.entries(metadata).filter(([, text]) => textOf(text))),
  };
}

export function toSearchResult(row: NameRow): NameSearchResult {
  const { name, address, avatar } = toNameInfo(row);
  return { name, address, avatar: avatar ?? pictureOf(row.avatar) };
}

/** Keeps the first row for each name or address. */
export function uniqueBy<Row extends NameSearchResult>(
  rows: readonly Row[],
  by: 'name' | 'address',
): Row[] {
  const seen = new Set<string>();
  return rows.filter((row) => !seen.has(row[by]) && seen.add(row[by]));
}

/**
 * All names that come from outside are read with this function. They are compared without regard to case, so they must
 * not be shown in capitals: in "aIice.zun" a capital I passes for an l.
 */
export const readName = (value: unknown): string => textOf(value)?.toLowerCase() ?? '';

export const normalizeName = (name: unknown): string => readName(name).trim();

const pictureOf = (value: unknown) => upgradeToHttps(textOf(value) ?? '') || undefined;

const MAX_NAME_LENGTH = 100;

/**
 * Whether a name has only ASCII letters, digits, "-", "_" and single dots. Other characters may be invisible or look
 * like these, so that the name could imitate another name or an address.
 */
export const canBeRegistered = (name: string): boolean =>
  name.length <= MAX_NAME_LENGTH && /^[\w-]+(\.[\w-]+)*$/.test(name) && !looksLikeAddress(name);

function nameOf(row: NameRow): string {
  const name = readName(row.name);
  return canBeRegistered(name) ? name : '';
}

/** Longer texts are dropped, as profiles are stored with friends and accounts. */
const MAX_TEXT_LENGTH = 2_000;

function textOf(value: unknown): string | undefined {
  return typeof value === 'string' && value && value.length <= MAX_TEXT_LENGTH ? value : undefined;
}
