/*
 * Draws a sheet with a header, an optional subtitle and one pressable row for each entry in
 * `options`. The component knows nothing about accounts: callers build the entries, usually with
 * `accountOptions`, and each carries its own `onPress`. A press goes from `OptionRow` to `choose`,
 * which calls the caller's `onClose` and then the entry's action. Visibility also belongs to the
 * caller, so the sheet goes away only once `onClose` has changed `isVisible`.
 */
import { BottomSheetScrollView } from '@gorhom/bottom-sheet';
import { Pressable, StyleSheet, Text, View, useWindowDimensions } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { withAlpha } from '@/theme/colorMath';
import type { Theme } from '@/theme/theme';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';
import { Icon } from '@/components/ui/Icon';
import { Sheet } from '@/components/ui/overlays/Sheet';
import { SheetHeader } from '@/components/ui/overlays/SheetHeader';
import type { AccountOption } from './accountOptions';

interface AccountOptionsSheetProps {
  isVisible: boolean;
  onClose: () => void;
  title: string;
  subtitle?: string;
  options: AccountOption[];
  /** Relative to the height of the window. */
  heights?: { min: number; max: number };
}

/** Lets the user choose how to add an account. The sheet closes before the chosen option opens. */
export function AccountOptionsSheet({
  isVisible,
  onClose,
  title,
  subtitle,
  options,
  heights = { min: 0, max: 0.9 },
}: AccountOptionsSheetProps) {
  const styles = useThemedStyles(createStyles);
  // Both limits in `heights` are fractions of this height, which follows rotation and window
  // resizing. In a window 800 points high, `{ min: 0.5, max: 0.7 }` makes the content at least 400
  // points high and caps the sheet's content size at 560. The defaults give no minimum and a cap
  // of 720.
  const window = useWindowDimensions();
  const { bottom } = useSafeAreaInsets();

  const choose = (option: AccountOption) => {
    // Must come before the action, which may navigate to another screen. In the other order,
    // navigation would start while this sheet is still marked as visible.
    onClose();
    option.onPress();
  };

  return (
    <Sheet
      isVisible={isVisible}
      onClose={onClose}
      maxDynamicContentSize={window.height * heights.max}
    >
      <BottomSheetScrollView
        contentContainerStyle={[
          styles.content,
          { minHeight: window.height * heights.min, paddingBottom: bottom + styles.content.gap },
        ]}
      >
        <SheetHeader title={title} onClose={onClose} />
        {subtitle && <Text style={styles.subtitle}>{subtitle}</Text>}
        <View>
          {options.map((option, index) => (
            <OptionRow
              key={option.title}
              option={option}
              isFirst={index === 0}
              onPress={() => choose(option)}
            />
          ))}
        </View>
      </BottomSheetScrollView>
    </Sheet>
  );
}

interface OptionRowProps {
  option: AccountOption;
  isFirst: boolean;
  onPress: () => void;
}

/**
 * The divider belongs to the part right of the badge, so it starts at the text and not at the
 * sheet's edge. `isFirst` leaves it out above the first row, so that dividers only appear between
 * rows.
 */
function OptionRow({ option, isFirst, onPress }: OptionRowProps) {
  const styles = useThemedStyles(createStyles);
  const colors = useThemeColors();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={option.title}
      accessibilityHint={option.subtitle}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.badge}>
        <Icon name={option.icon} size={24} color={colors.primary} />
      </View>
      <View style={[styles.line, !isFirst && styles.separated]}>
        <View style={styles.texts}>
          <Text style={styles.title}>{option.title}</Text>
          <Text style={styles.description}>{option.subtitle}</Text>
        </View>
        <Icon name="chevron-forward" size={20} color={colors.textMuted} />
      </View>
    </Pressable>
  );
}

/**
 * Diameter in points. Half of it is the corner radius, which makes the badge a circle around its
 * icon of 24 points.
 */
const BADGE = 44;

const createStyles = ({ colors, spacing, typography }: Theme) =>
  StyleSheet.create({
    content: { gap: spacing.sm },
    subtitle: {
      ...typography.body,
      paddingHorizontal: spacing.lg,
      textAlign: 'center',
      color: colors.textSecondary,
    },
    row: { flexDirection: 'row', alignItems: 'center', gap: spacing.md, paddingLeft: spacing.md },
    pressed: { backgroundColor: colors.surfacePressed },
    badge: {
      width: BADGE,
      height: BADGE,
      alignItems: 'center',
      justifyContent: 'center',
      borderRadius: BADGE / 2,
      backgroundColor: withAlpha(colors.primary, 0.12),
    },
    line: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      gap: spacing.sm,
      paddingVertical: spacing.md,
      paddingRight: spacing.md,
    },
    separated: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.border },
    texts: { flex: 1 },
    title: { ...typography.body, fontWeight: '600', color: colors.text },
    description: { ...typography.bodySmall, color: colors.textSecondary },
  });
