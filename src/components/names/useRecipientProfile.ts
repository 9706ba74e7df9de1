import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';

/** The recipient's profile in the name service. Null while it is loading, if there is none, or if the lookup failed. */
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
