import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';
import { sanitizeText } from '@/utils/sanitizeText';
import { NFT_CONSTANTS, NFT_ERROR_MESSAGES } from './constants';
import type { NFTMetadata } from './types';

const text = (value: unknown): string | undefined =>
  typeof value === 'string' ? value : undefined;

export const MAX_NAME_LENGTH = 100;

export const defaultTokenName = (tokenId: string): string => `Token #${tokenId}`;

/** Invalid fields are left out. When the metadata can't be parsed, the result has only the default name. */
export function parseMetadata(json: string, tokenId: string): NFTMetadata {
  const name = defaultTokenName(tokenId);
  if (json.length > NFT_CONSTANTS.MAX_METADATA_SIZE) {
    console.warn(`Metadata too large for token ${tokenId}`);
    return { name };
  }
  try {
    const parsed: unknown = JSON.parse(json);
    if (typeof parsed !== 'object' || parsed === null) {
      throw new Error(NFT_ERROR_MESSAGES.INVALID_METADATA_STRUCTURE);
    }
    const fields = parsed as Record<string, unknown>;
    return {
      name: sanitizeText(fields.name, MAX_NAME_LENGTH) || name,
      description: text(fields.description),
      image: text(fields.image),
      image_integrity: text(fields.image_integrity),
      image_mimetype: text(fields.image_mimetype),
      royalties: text(fields.royalties),
      // Parsed again, as they may take up twenty times as much memory as the text, and strangers can send hundreds of NFTs
      get properties() {
        const { properties } = JSON.parse(json);
        return typeof properties === 'object' && properties ? properties : undefined;
      },
    };
  } catch (error) {
    console.warn(`Failed to parse metadata for token ${tokenId}:`, error);
    return { name };
  }
}

/** To parse a longer text takes a phone too long, and a stranger can send any number of NFTs with one. */
const MAX_ADDRESS_LENGTH = 2_000;

/** The address, with HTTPS, if it is a web address. Otherwise undefined. */
export function validateImageUrl(address: unknown): string | undefined {
  if (typeof address !== 'string' || address.length > MAX_ADDRESS_LENGTH) return undefined;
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

/** Deeper levels are shown as "…". */
const MAX_DEPTH = 4;

function formatValue(value: unknown, depth = 0): string {
  if (typeof value !== 'object' || value === null) return String(value);
  if (depth === MAX_DEPTH) return '…';
  const parts = Array.isArray(value)
    ? value.map((item) => formatValue(item, depth + 1))
    : Object.entries(value).map(([key, item]) => `${key}: ${formatValue(item, depth + 1)}`);
  return parts.join(', ');
}
