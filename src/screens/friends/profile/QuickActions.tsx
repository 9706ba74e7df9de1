/*
 * Renders a card of icon buttons from a list of actions and supplies one ready-made action, which
 * opens an account in a block explorer. Callers build the list and the card only lays it out, so
 * the work of a tap stays in each action's onPress. The layout adapts to the scaled screen width.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

import { NARROW, useScaledWidth } from '@/components/hooks/useScaledWidth';
import { Icon, type IconName } from '@/components/ui/Icon';
import { DetailCard } from '@/components/ui/rows/DetailRow';
import { openExplorer } from '@/components/web/openExplorer';
import { showDialog } from '@/platform/dialogs/dialogs';
import { getAccountUrl } from '@/services/network/explorer';
import { useCurrentNetworkConfig } from '@/stores/networkStore';
import type { Theme } from '@/theme/theme';
import { MAX_LABEL_SCALE } from '@/theme/tokens';
import { useThemeColors, useThemedStyles } from '@/theme/useTheme';

export interface QuickAction {
  /**
   * Also serves as the React key and the accessibility label, so it must be unique within one
   * list.
   */
  label: string;
  icon: IconName;
  /** Shown in red, in a row of its own. */
  isDestructive?: boolean;
  onPress: () => void;
}

export function QuickActions({ actions }: { actions: QuickAction[] }) {
  const styles = useThemedStyles(createStyles);
  const { primary, error } = useThemeColors();
  // Normally a button's basis is 30%, so three fit in a row and leave 10% for the gaps. On a
  // narrow screen the basis is 40%: two take 80% and a third wraps. Growing then fills what is
  // left of the row.
  const isNarrow = useScaledWidth() < NARROW;
  // The order of the styles matters: ownRow follows halfWidth, so its 100% basis also wins on a
  // narrow screen.
  return (
    <DetailCard title="Quick Actions">
      <View style={styles.actions}>
        {actions.map(({ label, icon, isDestructive, onPress }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            accessibilityLabel={label}
            onPress={onPress}
            style={({ pressed }) => [
              styles.action,
              isNarrow && styles.halfWidth,
              isDestructive && styles.ownRow,
              pressed && styles.pressed,
            ]}
          >
            <Icon name={icon} size={22} color={isDestructive ? error : primary} />
            <Text maxFontSizeMultiplier={MAX_LABEL_SCALE} style={styles.label}>
              {label}
            </Text>
          </Pressable>
        ))}
      </View>
    </DetailCard>
  );
}

/** Opens the account in the active network's explorer. */
export function useExplorerAction(address: string): QuickAction {
  // This is a hook, so the action must be created during render, on each render and in the same
  // order. The press handler then uses the network of the latest render.
  const { id, blockExplorerUrl } = useCurrentNetworkConfig();
  function onPress() {
    // Without an explorer the button stays visible and explains itself in a dialog instead of
    // doing nothing. The configured address is only checked for presence; the link itself is built
    // from the account address and the network id.
    if (!blockExplorerUrl)
      return showDialog('Unavailable', 'No explorer configured for this network.');
    void openExplorer(getAccountUrl(address, id));
  }
  return { label: 'Explorer', icon: 'open-outline', onPress };
}

/**
 * Buttons share the free width through flexGrow, so an incomplete last row is stretched to the
 * full width.
 */
const createStyles = ({ colors, spacing, borderRadius, typography }: Theme) =>
  StyleSheet.create({
    actions: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
    action: {
      flexGrow: 1,
      flexBasis: '30%',
      alignItems: 'center',
      justifyContent: 'center',
      gap: spacing.xs,
      paddingVertical: 12,
      borderRadius: borderRadius.md,
      backgroundColor: colors.surfacePressed,
    },
    halfWidth: { flexBasis: '40%' },
    ownRow: { flexBasis: '100%', flexDirection: 'row' },
    pressed: { opacity: 0.6 },
    label: { ...typography.bodySmall, fontWeight: '600', color: colors.text },
  });
