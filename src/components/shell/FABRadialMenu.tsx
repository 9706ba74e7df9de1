import { type NavigationProp, useNavigation } from '@react-navigation/native';
import { type ReactNode, useState } from 'react';
import { Pressable, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, {
  type SharedValue,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
} from 'react-native-reanimated';
import { useBackToClose } from '@/platform/input/backToClose';
import { useIgnoreFirstTouches } from '@/platform/input/useIgnoreFirstTouches';
import { useExperimentalStore } from '@/stores/experimentalStore';
import { useTotalUnreadCount } from '@/stores/messages/unreadCount';
import { springConfigs } from '@/theme/animations';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useTheme } from '@/theme/useTheme';
import { nextFrame } from '@/utils/async/nextFrame';
import { useFontScale } from '@/components/hooks/useFontScale';
import { CountBadge } from '@/components/ui/content/CountBadge';
import { InertView } from '@/components/ui/overlays/InertView';
import { GlassCard } from '@/components/ui/surfaces/GlassCard';
import { Icon } from '@/components/ui/Icon';
import { DarkTop } from './DarkTop';
import { type FabEntry, entryMotion, menuEntries } from './fabMenu';
import { MENU_BUTTON_SIZE, useMenuButtonBottom } from './menuButton';
import { openOnTabRoot } from './openOnTabRoot';

interface FABRadialMenuProps {
  /** Shown below the menu, and inert while it is open. */
  children?: ReactNode;
  bottomOffset?: number;
}

/** The round button above the tab bar, and the menu of main actions that it opens. */
export function FABRadialMenu({ children, bottomOffset }: FABRadialMenuProps) {
  const { colors, shadows } = useTheme().theme;
  const navigation = useNavigation<NavigationProp<Record<string, object | undefined>>>();
  const [open, setOpen] = useState(false);
  const menuProgress = useSharedValue(0);
  const rotation = useSharedValue(0);
  const flags = useExperimentalStore();
  const entries = menuEntries.filter(({ needs }) => !needs || flags[needs]);
  const unread = useTotalUnreadCount();
  const bottom = useMenuButtonBottom(bottomOffset);

  const openMenu = () => {
    setOpen(true);
    menuProgress.set(withSpring(1, springConfigs.bouncy));
    rotation.set(withSpring(180, springConfigs.snappy));
  };

  const closeMenu = () => {
    setOpen(false);
    rotation.set(withSpring(0, springConfigs.snappy));
    menuProgress.set(withSpring(0, springConfigs.snappy));
  };

  useBackToClose(open, closeMenu);
  useIgnoreFirstTouches(open ? 'menu' : undefined);

  const navigateToScreen = async ({ tab, screen }: FabEntry) => {
    closeMenu();
    await nextFrame();
    if (screen) openOnTabRoot(navigation, tab, screen);
    else navigation.navigate('Main', { screen: tab });
  };

  const backdrop = useAnimatedStyle(() => ({
    opacity: interpolate(menuProgress.get(), [0, 1], [0, 0.65], 'clamp'),
  }));
  const turn = useAnimatedStyle(() => ({ transform: [{ rotate: `${rotation.get()}deg` }] }));
  const compass = useAnimatedStyle(() => ({
    opacity: interpolate(menuProgress.get(), [0, 0.4], [1, 0], 'clamp'),
  }));
  const cross = useAnimatedStyle(() => ({
    opacity: interpolate(menuProgress.get(), [0.4, 0.8], [0, 1], 'clamp'),
  }));

  return (
    <>
      <InertView isCovered={open}>{children}</InertView>
      {open && <DarkTop />}
      <View style={StyleSheet.absoluteFill} pointerEvents="box-none">
        <Animated.View
          style={[StyleSheet.absoluteFill, styles.backdrop, backdrop]}
          pointerEvents={open ? 'auto' : 'none'}
        >
          <Pressable
            style={styles.fill}
            accessible={false} // screen readers use the round button: they would touch an entry in the middle
            tabIndex={-1}
            onPress={closeMenu}
          />
        </Animated.View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={
            open ? 'Close menu' : `Open menu${unread ? `, ${unread} unread` : ''}`
          }
          accessibilityState={{ expanded: open }}
          onPress={open ? closeMenu : openMenu}
          style={({ pressed }) => [
            styles.button,
            shadows.md,
            {
              bottom,
              backgroundColor: colors.buttonBackground,
              opacity: pressed ? 0.8 : 1,
            },
          ]}
        >
          <Animated.View style={[styles.icon, turn]}>
            <Animated.View style={[styles.icon, compass]}>
              <Icon name="compass" size={28} color={colors.buttonText} />
            </Animated.View>
            <Animated.View style={[styles.icon, cross]}>
              <Icon name="close" size={28} color={colors.buttonText} />
            </Animated.View>
          </Animated.View>
          <CountBadge count={unread} isUrgent style={styles.unread} />
        </Pressable>
        {/* While the menu is closed, it must not block touches on the tabs */}
        <View
          style={[styles.column, { bottom }]}
          pointerEvents={open ? 'box-none' : 'none'}
          accessibilityElementsHidden={!open}
          importantForAccessibility={open ? 'auto' : 'no-hide-descendants'}
          aria-hidden={!open}
        >
          {entries.map((entry, index) => (
            <FABMenuItem
              key={entry.id}
              entry={entry}
              index={index}
              count={entries.length}
              menuProgress={menuProgress}
              isOpen={open}
              onPress={() => navigateToScreen(entry)}
            />
          ))}
        </View>
      </View>
    </>
  );
}

interface ItemProps {
  entry: FabEntry;
  index: number;
  count: number;
  menuProgress: SharedValue<number>;
  isOpen: boolean;
  onPress: () => void;
}

function FABMenuItem({ entry, index, count, menuProgress, isOpen, onPress }: ItemProps) {
  const { colors, spacing, typography } = useTheme().theme;
  const maxWidth = 0.8 * useWindowDimensions().width;
  const minWidth = Math.min(170 * useFontScale(MAX_LABEL_SCALE), maxWidth); // the longest label fits, so all entries are equally wide
  const motion = useAnimatedStyle(() => {
    const { rise, scale, opacity } = entryMotion(menuProgress.get(), index, count);
    return { opacity, transform: [{ translateY: -rise }, { scale }] };
  });
  return (
    <Animated.View style={[styles.entry, { minWidth, maxWidth }, motion]}>
      {isOpen && (
        <GlassCard
          variant="medium"
          padding="sm"
          borderRadius={16}
          borderColor={colors.border}
          style={{ backgroundColor: colors.card }}
          accessibilityLabel={entry.label}
          onPress={onPress}
        >
          <View style={[styles.row, { gap: spacing.sm }]}>
            <View style={[styles.badge, { backgroundColor: colors.glassBackground }]}>
              <Icon name={entry.icon} size={20} color={colors.primary} />
            </View>
            <Text
              numberOfLines={1}
              maxFontSizeMultiplier={MAX_LABEL_SCALE}
              style={[typography.caption as object, styles.label, { color: colors.text }]}
            >
              {entry.label}
            </Text>
          </View>
        </GlassCard>
      )}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  backdrop: { backgroundColor: '#000000' },
  column: {
    position: 'absolute',
    left: 0,
    right: 0,
    height: MENU_BUTTON_SIZE,
    alignItems: 'center',
  },
  entry: { position: 'absolute', bottom: 0 },
  row: { flexDirection: 'row', alignItems: 'center' },
  badge: {
    width: 32,
    height: 32,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  unread: { position: 'absolute', top: -8, right: -8 },
  label: { flexShrink: 1, fontWeight: '600' },
  button: {
    position: 'absolute',
    zIndex: 1, // above the entries, which appear from behind it
    alignSelf: 'center',
    width: MENU_BUTTON_SIZE,
    height: MENU_BUTTON_SIZE,
    borderRadius: MENU_BUTTON_SIZE / 2,
  },
  icon: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
