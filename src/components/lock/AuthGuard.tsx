import { type ReactNode, useEffect } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { useTouchlessInput } from '@/platform/input/touchlessInput';
import { TopLayer } from '@/platform/views/TopLayer';
import { useAuth } from '@/stores/auth/AuthProvider';
import { IsCovered } from '@/components/hooks/IsCovered';
import { LockScreen } from './LockScreen';
import { StorageUnreadable } from './StorageUnreadable';

/**
 * Contains all screens and shows the lock screen above them. While the app is locked, they stay mounted but are hidden
 * and can't be reached by touch, keyboard or screen reader.
 */
export function AuthGuard({ children }: { children: ReactNode }) {
  const { authState, updateActivity } = useAuth();
  const { isLocked, startCheck } = authState;

  /** All input counts as activity. `onTouch` returns false so that the touched element gets the touch. */
  const touchlessInput = useTouchlessInput(updateActivity);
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
        {...touchlessInput}
        // Otherwise the native view is created again at each lock, and an open modal appears above the lock screen
        collapsable={false}
        style={[styles.fill, isLocked && styles.hidden]}
        onStartShouldSetResponderCapture={onTouch}
        aria-hidden={isLocked}
        importantForAccessibility={isLocked ? 'no-hide-descendants' : 'auto'}
      >
        <IsCovered value={isLocked}>{children}</IsCovered>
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
