import { type ReactNode, useEffect } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useTyping } from '@/platform/input/typing';
import { TopLayer } from '@/platform/views/TopLayer';
import { useAuth } from '@/stores/auth/AuthProvider';
import { LockScreen } from './LockScreen';
import { StorageUnreadable } from './StorageUnreadable';

/**
 * Stands around everything that can be opened. While the app is locked its screens stay as they are, but
 * can't be seen, touched or reached by keyboard or screen reader.
 */
export function AuthGuard({ children }: { children: ReactNode }) {
  const { authState, updateActivity } = useAuth();
  const { isLocked, startCheck } = authState;

  /** Whatever is touched or typed, the app is in use. The touch goes on to where it was meant. */
  const typing = useTyping(updateActivity);
  const onTouch = () => {
    updateActivity();
    return false;
  };

  useEffect(() => {
    if (isLocked) Keyboard.dismiss();
  }, [isLocked]);

  return (
    <>
      <View
        {...typing}
        // Flattened while unlocked, it would be made anew at each lock, and an open modal above the lock
        collapsable={false}
        style={[styles.fill, isLocked && styles.hidden]}
        onStartShouldSetResponderCapture={onTouch}
        aria-hidden={isLocked}
        importantForAccessibility={isLocked ? 'no-hide-descendants' : 'auto'}
      >
        {children}
      </View>
      {isLocked && startCheck !== 'running' && (
        <TopLayer>{startCheck === 'done' ? <LockScreen /> : <StorageUnreadable />}</TopLayer>
      )}
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  hidden: { opacity: 0, pointerEvents: 'none' },
});
