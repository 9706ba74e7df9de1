import { isValidAddress } from '@/utils/codecs/address';
import { IlumoService } from './ilumo';
import { getNetworkConfig, type NetworkId } from '@/services/network/networks';
import { NetworkService } from '@/services/network/NetworkService';
import type { NameInfo } from '@/services/network/types';
import { readEntered } from '@/utils/readEntered';

export interface AddressDisplay {
  displayText: string;
  fullAddress: string;
  ilumoName?: string;
  hasName: boolean;
}

export interface AddressDisplayOptions {
  showFullAddress?: boolean;
  prefixLength?: number;
  suffixLength?: number;
}

export function formatAddress(
  address: string | null | undefined,
  prefixLength = 6,
  suffixLength = 4,
): string {
  if (!address) return 'Invalid Address';
  if (!isValidAddress(address)) return address;
  return `${address.slice(0, prefixLength)}...${address.slice(address.length - suffixLength)}`;
}

export function formatAddressSync(
  address: string | null | undefined,
  nameInfo?: NameInfo | null,
  options: AddressDisplayOptions = {},
): AddressDisplay {
  if (!address || !isValidAddress(address)) {
    return {
      displayText: address || 'Invalid Address',
      fullAddress: address ?? '',
      hasName: false,
    };
  }
  const { showFullAddress = false, prefixLength, suffixLength } = options;
  const text = showFullAddress ? address : formatAddress(address, prefixLength, suffixLength);
  return {
    displayText: nameInfo?.name || text,
    fullAddress: address,
    ilumoName: nameInfo?.name,
    hasName: !!nameInfo?.name,
  };
}

/**
 * Resolves an entered address or name to an address, or to null. To find the recipient of a payment, use
 * `components/recipient`, which distinguishes an unknown name from a failed lookup.
 */
export async function resolveAddressOrName(
  input: string | null | undefined,
): Promise<string | null> {
  const text = readEntered(input ?? '');
  if (isValidAddress(text)) return text;
  if (!isLikelyIlumoName(text)) return null;
  return (await IlumoService.getInstance().getAddress(text))?.address ?? null;
}

export function isLikelyIlumoName(
  input: string | null | undefined,
  networkId?: NetworkId,
): boolean {
  const text = input?.trim() ?? '';
  return (
    IlumoService.isValidNameFormat(text) && !looksLikeAddress(text) && hasNameService(networkId)
  );
}

/**
 * Also true for a mistyped address: with a letter missing, in lower case, or with 0 instead of O. It must not be looked
 * up as a name, because anybody could have registered it.
 */
function looksLikeAddress(text: string): boolean {
  return /^[\w-]{50,}$/.test(text);
}

function hasNameService(networkId: NetworkId | undefined): boolean {
  return networkId
    ? getNetworkConfig(networkId).features.ilumo
    : NetworkService.getInstance().isFeatureAvailable('ilumo');
}
