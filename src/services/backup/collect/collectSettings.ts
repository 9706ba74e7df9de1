import { type BackupPayload, putAt } from '@/services/backup/format/payload';
import { failingAs } from '@/services/backup/format/BackupError';
import { lockSettings, settings } from '@/services/preferences/settings';

type Part = 'settings' | 'friends' | 'experimental';

/**
 * A stored text that makes no sense counts as none, as it does for its owner. A store that can't be read fails the
 * backup.
 */
function collect<P extends Part>(part: P, name: string = part): Promise<BackupPayload[P]> {
  return failingAs(`Failed to collect ${name}`, 'COLLECTION_FAILED', async () => {
    const payload: Partial<BackupPayload> = {};
    for (const { backupPath, backupDefault = null, load } of Object.values({
      ...settings,
      ...lockSettings,
    })) {
      if (backupPath?.split('.')[0] === part)
        putAt(payload, backupPath, (await load()) ?? backupDefault);
    }
    return payload[part]!;
  });
}

export const collectSettings = () => collect('settings');
export const collectFriends = () => collect('friends');
export const collectExperimental = () => collect('experimental', 'preferences');
