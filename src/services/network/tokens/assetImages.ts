import { endpoints } from '@/platform/environment';
import { upgradeToHttps } from '@/platform/pictures/upgradeToHttps';

/** The URL from which the picture can be loaded, or undefined when the value is not a valid address. */
export function normalizeAssetImageUrl(value: unknown): string | undefined {
  if (typeof value !== 'string') return undefined;
  const text = value.trim();
  if (text.startsWith('ipfs://')) return normalizeIpfsPath(text);
  try {
    const url = new URL(upgradeToHttps(text));
    if (url.protocol !== 'https:' && url.protocol !== 'http:') return undefined;
    url.hash = '';
    return url.href;
  } catch {
    return undefined;
  }
}

/** Of several addresses of the same picture, the one that is most likely to load. */
export function selectBestAssetImageUrl(
  candidates: readonly (string | null | undefined)[],
): string | undefined {
  let best: string | undefined;
  let bestPriority = 0;
  for (const candidate of candidates) {
    const url = normalizeAssetImageUrl(candidate);
    if (!candidate || !url) continue;
    const priority = computeImagePriority(candidate, url);
    if (priority > bestPriority) {
      best = url;
      bestPriority = priority;
    }
  }
  return best;
}

function normalizeIpfsPath(reference: string): string {
  const path = reference.replace(/^ipfs:\/\/\/*(ipfs\/)?/i, '').replace(/#.*$/s, '');
  return endpoints.ipfsGateways[0] + path;
}

function computeImagePriority(candidate: string, url: string): number {
  const scheme = candidate.trim().toLowerCase();
  if (scheme.startsWith('https://')) return isIpfsGatewayUrl(url) ? 3 : 4;
  return scheme.startsWith('http://') ? 3 : 2;
}

function isIpfsGatewayUrl(url: string): boolean {
  return endpoints.ipfsGateways.some((gateway) => url.toLowerCase().startsWith(gateway));
}
