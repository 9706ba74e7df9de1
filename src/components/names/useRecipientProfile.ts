import { useDebouncedQuery } from '@/components/hooks/useDebouncedQuery';
import { findProfile } from '@/services/friends/people';
import { IlumoService } from '@/services/network/names/ilumo';
import type { NameInfo } from '@/services/network/types';

/** The profile of another person's address. Null while it is loading, if there is none, or if the lookup failed. */
export function useRecipientProfile(recipient: string) {
  const { data } = useDebouncedQuery(recipient || undefined, async () => ({
    profile: await loadProfile(recipient),
  }));
  return { profile: data?.profile ?? null, isLoading: !data };
}

async function loadProfile(recipient: string): Promise<NameInfo | null> {
  const ilumo = IlumoService.getInstance();
  try {
    return await ilumo.withServiceEnabled(() => findProfile(recipient));
  } catch (error) {
    console.error('Failed to load Ilumo profile:', error);
    return null;
  }
}
