import { Note } from '@/components/ui/content/Note';
import type { CheckedFile } from '@/services/backup/BackupService';
import type { LostKeys } from '@/services/backup/restore/keysHere';
import { describeSilence } from '@/services/keyLoss/dependents';

const NAMED = 5;

/** What a restore takes from this phone for good. Nothing when it takes nothing. */
export function RestoreLosses({ lostKeys, lostMail, lostFriends }: CheckedFile) {
  const others = [
    lostMail.length > 0 &&
      `Messages of ${listOf(lostMail)}, also those that were sent and are nowhere else`,
    lostFriends.length > 0 && `Friends: ${listOf(lostFriends)}`,
  ].filter(Boolean);
  return (
    <>
      {lostKeys && (
        <Note icon="key-outline" color="error">
          {describeLostKeys(lostKeys)}
        </Note>
      )}
      {others.length > 0 && (
        <Note icon="trash-outline" color="error">
          {['Not in this backup, and deleted from this phone too:', ...others].join('\n\n')}
        </Note>
      )}
    </>
  );
}

function describeLostKeys({ names, dependents }: LostKeys): string {
  const needing = dependents.names.join(', ');
  return [
    `Not in this backup, and their keys are deleted from this phone: ${names.join(', ')}. Only their recovery phrases bring them back.`,
    ...(needing ? [`Without these keys nobody can sign for ${needing} any more.`] : []),
    ...describeSilence(dependents.silent, dependents.isOffline),
  ].join('\n\n');
}

function listOf(names: string[]): string {
  const left = names.length - NAMED;
  return left > 1 ? `${names.slice(0, NAMED).join(', ')} and ${left} more` : names.join(', ');
}
