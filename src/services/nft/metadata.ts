import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';
import { stripUnsafeCharacters } from '@/utils/sanitizeText';
import { NFT_CONSTANTS, NFT_ERROR_MESSAGES } from './constants';
import type { NFTMetadata } from './types';

const text = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

const MAX_NAME_LENGTH = 100;

/** A name stands in the middle of other texts, and must not bury them either. */
function sanitizeTokenName(name: string): string {
  const letters = [...stripUnsafeCharacters(name)];
  const isLong = letters.length > MAX_NAME_LENGTH;
  return isLong ? `${letters.slice(0, MAX_NAME_LENGTH).join('')}…` : letters.join('');
}

export const defaultTokenName = (tokenId: string): string => `Token #${tokenId}`;

/** Reads what it can of an NFT's metadata; of the rest, only the token's number is left. */
export function parseMetadata(json: string, tokenId: string): NFTMetadata {
  const name = defaultTokenName(tokenId);
  if (json.length > NFT_CONSTANTS.MAX_METADATA_SIZE) {
    console.warn(`Metadata too large for token ${tokenId}`);
    return { name };
  }
  try {
    const read: unknown = JSON.parse(json);
    if (typeof read !== 'object' || read === null) {
      throw new Error(NFT_ERROR_MESSAGES.INVALID_METADATA_STRUCTURE);
    }
    const fields = read as Record<string, unknown>;
    const { properties } = fields;
    return {
      name: typeof fields.name === 'string' ? sanitizeTokenName(fields.name) : name,
      description: text(fields.description),
      image: text(fields.image),
      image_integrity: text(fields.image_integrity),
      image_mimetype: text(fields.image_mimetype),
      royalties: text(fields.royalties),
      properties: typeof properties === 'object' && properties ? properties : undefined,
    };
  } catch (error) {
    console.warn(`Failed to parse metadata for token ${tokenId}:`, error);
    return { name };
  }
}

/** The address when a picture may be loaded from it. */
export function validateImageUrl(address: unknown): string | undefined {
  if (typeof address !== 'string') return undefined;
  try {
    const { protocol, hostname } = new URL(address);
    const isWeb = protocol === 'https:' || protocol === 'http:';
    return isWeb && hostname !== '' ? upgradeToHttps(address) : undefined;
  } catch {
    return undefined;
  }
}

export interface NFTProperty {
  key: string;
  value: string;
}

export const listProperties = (properties: object = {}): NFTProperty[] =>
  Object.entries(properties).map(([key, value]) => ({
    key: key.charAt(0).toUpperCase() + key.slice(1),
    value: formatValue(value),
  }));

/** Lists nested deeper than this were made to overwhelm who reads them. */
const MAX_DEPTH = 4;

function formatValue(value: unknown, depth = 0): string {
  if (typeof value !== 'object' || value === null) return String(value);
  if (depth === MAX_DEPTH) return '…';
  const parts = Array.isArray(value)
    ? value.map((item) => formatValue(item, depth + 1))
    : Object.entries(value).map(([key, item]) => `${key}: ${formatValue(item, depth + 1)}`);
  return parts.join(', ');
}
