import { useEffect, useEffectEvent } from 'react';

import { useCameraPermissions } from '@/platform/device/scanner';

/** Brings up the system's question at once, for a screen that is good for nothing without a camera. */
export function useCameraRequest(): void {
  const [permission, request] = useCameraPermissions();
  const isOpen = permission !== null && !permission.granted && permission.canAskAgain;
  const ask = useEffectEvent(() =>
    request().catch((error) => console.warn('Camera permission error:', error)),
  );
  useEffect(() => {
    if (isOpen) void ask();
  }, [isOpen]);
}
