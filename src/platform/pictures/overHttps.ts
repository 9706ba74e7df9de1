import { endpoints } from '@/platform/environment';

/** A released app loads no picture by plain http, so every server is asked by https. The devnet has none. */
export function overHttps(address: string): string {
  const ours = new URL(endpoints.ipfsGateways[0]!).origin;
  return address.startsWith(ours) ? address : address.replace(/^http:/i, 'https:');
}
