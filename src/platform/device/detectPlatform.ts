export type PlatformKind = 'extension' | 'mobile' | 'web';

interface Host {
  chrome?: { runtime?: { id?: string } };
  browser?: { runtime?: { id?: string } };
  navigator?: { product?: string };
}

export function detectPlatform(): PlatformKind {
  const host = globalThis as Host;
  if (host.chrome?.runtime?.id || host.browser?.runtime?.id) return 'extension';
  // React Native's modules also load in browsers, but only its native runtime sets this
  if (host.navigator?.product === 'ReactNative') return 'mobile';
  return 'web';
}

export const isMobile = (): boolean => detectPlatform() === 'mobile';
