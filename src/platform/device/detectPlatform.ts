export type PlatformKind = 'extension' | 'mobile' | 'web';

interface Host {
  chrome?: { runtime?: { id?: string } };
  browser?: { runtime?: { id?: string } };
  navigator?: { product?: string };
}

export function detectPlatform(): PlatformKind {
  const host = globalThis as Host;
  if (host.chrome?.runtime?.id || host.browser?.runtime?.id) return 'extension';
  // The toolkit's modules load in a browser too and prove nothing; only its native runtime says this
  if (host.navigator?.product === 'ReactNative') return 'mobile';
  return 'web';
}

export const isMobile = (): boolean => detectPlatform() === 'mobile';
