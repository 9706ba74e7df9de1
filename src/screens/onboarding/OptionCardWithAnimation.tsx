/*
 * Renders an option as a pressable card that moves in when it mounts and shrinks a little under
 * the finger. The two motions sit on separate views, the entrance on the outer and the press on
 * the inner, so that neither style overrides the other.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { ListRow } from '@/components/ui/rows/ListRow';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon, type IconName } from '@/components/ui/Icon';
import { AnimatedPressable, usePressMotion } from '@/components/ui/motion/usePressMotion';
import { getStaggerDelay } from '@/theme/animations';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { useEntrance } from '@/components/ui/motion/useEntrance';

interface OptionCardProps {
  icon: IconName;
  title: string;
  /**
   * Shown under the title and also given to screen readers as the hint, while the title is the
   * label.
   */
  subtitle: string;
  onPress: () => void;
  /** Position in the list, from 0. The cards appear one after another. */
  index: number;
}

export function OptionCardWithAnimation({
  icon,
  title,
  subtitle,
  onPress,
  index,
}: OptionCardProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  // The delay is worked out from the index, so each card needs its own position for the staggered
  // start.
  const entrance = useEntrance({
    from: 20,
    duration: 400,
    delay: getStaggerDelay(index, 80, 400),
  });
  // An opacity of 1 leaves the card fully opaque when pressed, so the scale is the only feedback.
  const motion = usePressMotion({ scale: 0.97, opacity: 1 });

  return (
    <Animated.View style={entrance}>
      <AnimatedPressable
        accessibilityRole="button"
        accessibilityLabel={title}
        accessibilityHint={subtitle}
        onPress={onPress}
        onPressIn={motion.onPressIn}
        onPressOut={motion.onPressOut}
        style={motion.style}
      >
        <GlassCard variant="medium">
          <ListRow
            picture={
              <View style={styles.badge}>
                <Icon name={icon} size={24} color={colors.primary} />
              </View>
            }
            title={title}
            subtitle={subtitle}
            wraps
            right={<Icon name="chevron-forward" size={20} color={colors.textMuted} />}
          />
        </GlassCard>
      </AnimatedPressable>
    </Animated.View>
  );
}

/**
 * Twice the size of the icon, which leaves 12 points around it on every side.
 */
const BADGE = 48;

const createStyles = ({ colors, borderRadius }: Theme) =>
  StyleSheet.create({
    badge: {
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: borderRadius.md,
      backgroundColor: withAlpha(colors.primary, 0.12),
    },
  });
