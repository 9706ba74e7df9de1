import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';

import { Icon, type IconName } from '@/components/ui/Icon';
import { springConfigs } from '@/theme/animations';
import { withAlpha } from '@/theme/colorMath';

const ICON_SIZE = 56;
const SIZE = 88;

/** An icon in a circle that appears with a bounce, to draw attention to the result. */
export function ResultBadge({ icon, color }: { icon: IconName; color: string }) {
  const scale = useSharedValue(0.4);
  useEffect(() => scale.set(withSpring(1, springConfigs.bouncy)), [scale]);
  const style = useAnimatedStyle(() => ({ transform: [{ scale: scale.get() }] }));
  return (
    <Animated.View style={[styles.badge, { backgroundColor: withAlpha(color, 0.15) }, style]}>
      <Icon name={icon} size={ICON_SIZE} color={color} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  badge: {
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
