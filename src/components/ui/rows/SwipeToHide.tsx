import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text } from 'react-native';
import Swipeable from 'react-native-gesture-handler/ReanimatedSwipeable';

import { Icon } from '@/components/ui/Icon';
import { typography } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';

interface SwipeToHideProps {
  isHidden: boolean;
  onToggle: () => void;
  /** While the row is swiped open, it must ignore presses. */
  children: (isSwipedOpen: boolean) => ReactNode;
}

/** A row that reveals a button to hide or unhide it when swiped to the left. */
export function SwipeToHide({ isHidden, onToggle, children }: SwipeToHideProps) {
  const { colors, gradients } = useTheme().theme;
  const [isSwipedOpen, setIsSwipedOpen] = useState(false);
  const color = isHidden ? colors.buttonText : '#FFFFFF';
  const backgroundColor = isHidden ? colors.buttonBackground : gradients.danger[1];
  return (
    <Swipeable
      overshootRight={false}
      onSwipeableOpenStartDrag={() => setIsSwipedOpen(true)}
      onSwipeableClose={() => setIsSwipedOpen(false)}
      renderRightActions={(_progress, _translation, row) => (
        <Pressable
          accessibilityRole="button"
          aria-hidden={!isSwipedOpen}
          disabled={!isSwipedOpen}
          style={[styles.action, { backgroundColor, opacity: isSwipedOpen ? 1 : 0 }]}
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
      {children(isSwipedOpen)}
    </Swipeable>
  );
}

const styles = StyleSheet.create({
  action: { width: 80, alignItems: 'center', justifyContent: 'center', gap: 2 },
});
