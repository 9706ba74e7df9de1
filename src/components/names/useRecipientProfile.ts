import { useEffect, useState } from 'react';

import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';

/** The recipient as the name service knows it. It is for showing only, and may be missing. */
export function useRecipientProfile(recipient: string) {
  const [found, setFound] = useState<{ recipient: string; profile: NameInfo | null }>();
  useEffect(() => {
    let isCurrent = true;
    const ilumo = IlumoService.getInstance();
    ilumo
      .whileEnabled(() => ilumo.getName(recipient))
      .catch((error) => {
        console.error('Failed to load Ilumo profile:', error);
        return null;
      })
      .then((profile) => isCurrent && setFound({ recipient, profile }));
    return () => {
      isCurrent = false;
    };
  }, [recipient]);

  const isLoading = found?.recipient !== recipient;
  return { profile: isLoading ? null : found.profile, isLoading };
}
