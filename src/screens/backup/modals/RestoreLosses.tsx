import { Note } from '@/components/ui/content/Note';
import type { CheckedFile } from '@/services/backup/BackupService';
import type { LostKeys } from '@/services/backup/restore/keysHere';
import { describeSilence } from '@/services/keyLoss/dependents';

const NAMED = 5;

/** What a restore takes from this phone for good. Nothing when it takes nothing. */
export function RestoreLosses({ lostKeys, lostMail, lostFriends }: CheckedFile) {
  const others = [
    ...(lostMail.length > 0 ? [`the messages of ${listOf(lostMail)}`] : []),
    ...(lostFriends.length > 0 ? [`your friends ${listOf(lostFriends)}`] : []),
  ];
  const losses = [
    ...(lostKeys ? describeLostKeys(lostKeys) : []),
    ...(others.length > 0
      ? [`This phone ${lostKeys ? 'also ' : ''}loses ${others.join(', and ')}.`]
      : []),
  ];
  if (losses.length === 0) return null;
  return (
    <Note icon={lostKeys ? 'key-outline' : 'trash-outline'} color="error">
      {losses.join('\n\n')}
    </Note>
  );
}

function describeLostKeys({ names, dependents }: LostKeys): string[] {
  const needing = dependents.names.join(', ');
  return [
    `Not in this backup, and their keys are deleted from this phone: ${names.join(', ')}. Only their recovery phrases bring them back.`,
    ...(needing ? [`Without these keys nobody can sign for ${needing} any more.`] : []),
    ...describeSilence(dependents.silent, dependents.isOffline),
  ];
}

function listOf(names: string[]): string {
  const left = names.length - NAMED;
  return left > 1 ? `${names.slice(0, NAMED).join(', ')} and ${left} more` : names.join(', ');
}
