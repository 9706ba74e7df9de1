/*
 * Edits the private notes of one friend and writes them to the friends store without a save
 * button. The typed text lives in local state, and a pause in typing, leaving the field and
 * unmounting each trigger the same save. That function compares with the store first, so
 * overlapping triggers do not repeat a write that has already been stored.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { StyleSheet } from 'react-native';

import { GlassInput } from '@/components/ui/inputs/GlassInput';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import type { Friend } from '@/services/friends/friend';
import { useFriendsStore } from '@/stores/friendsStore';
import { Remark } from './ProfilePage';

/**
 * In milliseconds, counted from the last change of the text.
 */
const SAVE_DELAY = 600;

/** Notes are saved while they are typed, because the app can be closed at any time. */
export function PrivateNotes({ friend: { ilumoName, notes = '' } }: { friend: Friend }) {
  // The stored notes only seed the state. A later change of the prop does not replace what the
  // user is typing.
  const [text, setText] = useState(notes);

  function save() {
    // The store is read at the moment of saving, not at render, so the comparison uses the current
    // record.
    const { getFriend, updateFriendNotes } = useFriendsStore.getState();
    const stored = getFriend(ilumoName);
    // A friend who has been removed meanwhile is not written to. Missing notes count as an empty
    // text, so an untouched empty field saves nothing.
    if (!stored || (stored.notes ?? '') === text.trim()) return;
    updateFriendNotes(ilumoName, text).catch((error) =>
      console.error('Failed to save notes:', error),
    );
  }
  // The effects below can call this without listing it as a dependency, and it still sees the text
  // of the latest render.
  const saveLatest = useEffectEvent(save);
  useEffect(() => {
    const timer = setTimeout(saveLatest, SAVE_DELAY);
    // Each new text cancels the timer of the one before, so steady typing leads to one save after
    // the last key.
    return () => clearTimeout(timer);
  }, [text]);
  // The timer's cleanup would drop a change made within the last 600 ms before unmounting, so the
  // text is saved here once more. A plain closure in an effect with no dependencies would hold the
  // text of the first render.
  useEffect(() => () => saveLatest(), []);

  return (
    <DetailCard title="Private Notes">
      <Remark>Only you can see these notes. They stay on your device.</Remark>
      <GlassInput
        multiline
        placeholder="Add details about this friend"
        accessibilityLabel="Private Notes"
        textAlignVertical="top"
        inputStyle={styles.field}
        value={text}
        onChangeText={setText}
        onBlur={save}
      />
    </DetailCard>
  );
}

const styles = StyleSheet.create({ field: { minHeight: 100, paddingVertical: 12 } });
