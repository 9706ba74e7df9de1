import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import Swipeable from 'react-native-gesture-handler/ReanimatedSwipeable';

import { Icon } from '@/components/ui/Icon';
import { typography } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';

interface SwipeToHideProps {
  isHidden: boolean;
  onToggle: () => void;
  /** True while swiped open; ignore presses then. */
  children: (isAside: boolean) => ReactNode;
}

/** A row that, pulled to the left, shows the button that hides or unhides it. */
export function SwipeToHide({ isHidden, onToggle, children }: SwipeToHideProps) {
  const { colors, gradients } = useTheme().theme;
  const [isAside, setIsAside] = useState(false);
  const color = isHidden ? colors.buttonText : '#FFFFFF';
  const backgroundColor = isHidden ? colors.buttonBackground : gradients.danger[1];
  return (
    <Swipeable
      overshootRight={false}
      onSwipeableOpenStartDrag={() => setIsAside(true)}
      onSwipeableClose={() => setIsAside(false)}
      renderRightActions={(_progress, _translation, row) => (
        <Pressable
          accessibilityRole="button"
          aria-hidden={!isAside}
          disabled={!isAside}
          style={[styles.action, { backgroundColor, opacity: isAside ? 1 : 0 }]}
          onPress={() => {
            row.close();
            onToggle();
          }}
        >
          <Icon name={isHidden ? 'eye' : 'eye-off'} size={22} color={color} />
          <Text style={[typography.caption, { color }]}>{isHidden ? 'Unhide' : 'Hide'}</Text>
        </Pressable>
      )}
    >
      {children(isAside)}
    </Swipeable>
  );
}

const styles = StyleSheet.create({
  action: { width: 80, alignItems: 'center', justifyContent: 'center', gap: 2 },
});
