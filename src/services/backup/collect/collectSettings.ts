import { type BackupPayload, setValueAt } from '@/services/backup/format/payload';
import { withBackupError } from '@/services/backup/format/BackupError';
import { lockSettings, settings } from '@/services/preferences/settings';

type Part = 'settings' | 'friends' | 'experimental';

/**
 * Collects one part of the payload. Invalid stored values are replaced by defaults, but if the store can't be read, the
 * backup fails.
 */
function collect<P extends Part>(part: P, name: string = part): Promise<BackupPayload[P]> {
  return withBackupError(`Failed to collect ${name}`, 'COLLECTION_FAILED', async () => {
    const payload: Partial<BackupPayload> = {};
    for (const { backupPath, backupDefault = null, load } of Object.values({
      ...settings,
      ...lockSettings,
    })) {
      if (backupPath?.split('.')[0] === part)
        setValueAt(payload, backupPath, (await load()) ?? backupDefault);
    }
    return payload[part]!;
  });
}

export const collectSettings = () => collect('settings');
export const collectFriends = () => collect('friends');
export const collectExperimental = () => collect('experimental', 'preferences');
