import { Note } from '@/components/ui/content/Note';
import type { CheckedFile } from '@/services/backup/BackupService';
import type { LostKeys } from '@/services/backup/restore/existingKeys';
import { describeUnansweredNetworks } from '@/services/keyLoss/dependents';

const MAX_NAMES = 5;

/** Lists what a restore deletes from this phone for good. Renders nothing if nothing is lost. */
export function RestoreLosses({ lostKeys, lostMessages, lostFriends }: CheckedFile) {
  const friends = lostFriends.length === 1 ? 'friend' : 'friends';
  const others = [
    ...(lostMessages.length > 0 ? [`the messages of ${joinNames(lostMessages)}`] : []),
    ...(lostFriends.length > 0 ? [`your ${friends} ${joinNames(lostFriends)}`] : []),
  ];
  const losses = [
    ...(lostKeys ? describeLostKeys(lostKeys) : []),
    ...(others.length > 0
      ? [`${lostKeys ? 'Also deleted' : 'Deleted from this phone'}: ${others.join(', and ')}.`]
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
  return [
    names.length === 1
      ? `This account is not in the backup and will be deleted from this phone: ${names[0]}. Only its recovery phrase brings it back.`
      : `These accounts are not in the backup and will be deleted from this phone: ${names.join(', ')}. Only their recovery phrases bring them back.`,
    ...names.flatMap((name, i) => {
      const dependentNames = dependents.names[i]!.join(', ');
      return dependentNames
        ? `Without the key of ${name} nobody can spend what is in ${dependentNames} any more.`
        : [];
    }),
    ...dependents.possible,
    ...describeUnansweredNetworks(dependents.unansweredNetworks, dependents.isOffline),
  ];
}

function joinNames(names: string[]): string {
  const hiddenCount = names.length - MAX_NAMES;
  return hiddenCount > 1
    ? `${names.slice(0, MAX_NAMES).join(', ')} and ${hiddenCount} more`
    : names.join(', ');
}
