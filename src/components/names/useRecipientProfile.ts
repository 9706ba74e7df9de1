import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';

/** The recipient as the name service knows it. It is for showing only, and may be missing. */
export function useRecipientProfile(recipient: string) {
  const { data } = useDebouncedQuery(recipient || undefined, async () => ({
    profile: await findProfile(recipient),
  }));
  return { profile: data?.profile ?? null, isLoading: !data };
}

async function findProfile(recipient: string): Promise<NameInfo | null> {
  const ilumo = IlumoService.getInstance();
  try {
    return await ilumo.withServiceEnabled(() => ilumo.getName(recipient));
  } catch (error) {
    console.error('Failed to load Ilumo profile:', error);
    return null;
  }
}
