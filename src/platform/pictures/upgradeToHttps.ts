import { endpoints } from '@/platform/environment';

/** Released apps can't load pictures by plain http. Only the devnet's pictures keep it, as the devnet has no https. */
export function upgradeToHttps(address: string): string {
  const devnet = new URL(endpoints.ipfsGateways[0]!).origin;
  return address.startsWith(devnet) ? address : address.replace(/^http:/i, 'https:');
}
